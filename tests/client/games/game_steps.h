#pragma once

#include "client/games/avatar_room.h"
#include "client/games/deck_selection.h"
#include "client/lobby/lobby_steps.h"
#include "client/player.h"
#include "gui/buttons.h"
#include "gui/drop_down_box.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"
#include "session/game_types.h"
#include "session/login_session.h"

// What tests and the tour do on the way into a game.

constexpr char LegalDeck[] = "decks/Red Tape.dec";

inline void EnterGamesRoom(Player& player)
{
    player.SignIn();
    ClickInRoom(player, "Games");
}

// In the menu that now shows the first text.
inline void ChooseInMenu(Player& player, const char* shown, const char* wanted)
{
    for (const GUIDropDownBox* menu : player.All<GUIDropDownBox>()) {
        if (menu->GetSelectedText() == shown) {
            player.Click(menu->Button);
            return player.Click(Spot(wanted).In(player.The<GUIMenuObject>()));
        }
    }
    player.GiveUp(std::string("no menu shows ") + shown);
}

inline GUIStringGadget* DeckField(Player& player)
{
    return player.The<GUIStringGadget>(player.The<DeckSelectionWindow>());
}

// A point on the player in a seat.
inline Spot OnSeat(const AvatarRoom* table, size_t seat)
{
    const PlayerEntry& entry = table->Seats()[seat];
    return Spot::OnScreen(table->AbsoluteX() + entry.X + 135, table->AbsoluteY() + entry.Y + 105);
}

// The status of a table, with the player as its host unless another is named.
struct TestTable {
    uint32_t ID = 800;
    int Seats = 2, Least = 2;
    std::vector<std::string> Names = {"tester", "Torvald"}; // by seat
    uint32_t Type = GameTypeConstructed;
    uint32_t Host = Session.MyUserID;
    bool IsQueue = false;
    uint16_t Marks = 0;

    ByteWriter Status() const
    {
        ByteWriter packet = Packet(PacketGameTableStatus);
        packet.U32(ID).U32(Host).U32(Type).U16(uint16_t(Names.size()));
        packet.U8(uint8_t((Seats - 1) << 3 | (Least - 1))).U8(IsQueue).U8(0);
        for (size_t seat = 0; seat < Names.size(); ++seat)
            packet.Text(Names[seat]).U8(uint8_t(seat)).U16(uint16_t((seat + 1) | Marks));
        return packet;
    }
};
