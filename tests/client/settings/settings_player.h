#pragma once

#include "client/main_window.h"
#include "client/player.h"
#include "client/settings/card_picker.h"
#include "client/settings/settings_page.h"
#include "client/settings/settings_window.h"
#include "client/test_server.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/tab_list.h"

// A player who knows his way around the settings.
class SettingsPlayer : public Player {
public:
    using Player::Player;

    static GlobalPreferencesWindow* Window() { return MainWindow->PrefsWindow; }

    void Open(SettingsPage page)
    {
        OpenSettings(page);
        Settle();
    }

    void TurnTo(SettingsPage page)
    {
        constexpr int tab_width = 71;
        const auto& tabs = Window()->Tabs->SubWindows();
        const auto place = std::ranges::find(tabs, Window()->Page(page)) - tabs.begin();
        Click({Window()->Tabs, int(place) * tab_width + 30, 10});
    }

    // The box in front of a label.
    GUIButton* BoxOf(const Spot& label)
    {
        const ScreenPoint point = *label.Find(nullptr);
        for (GUIButton* button : All<GUIButton>(Window()))
            if (std::abs(button->AbsoluteY() + button->Height / 2 - point.Y) < 9 &&
                button->Width == button->Height && button->Width < 20)
                return button;
        GiveUp("it has no box", label.From);
    }

    // The first button that has this picture.
    void ClickPicture(const char* name, Caller caller = Caller::current())
    {
        for (GUIButton* button : All<GUIButton>(Window()))
            if (button->Textures[0] == FindTexture(name))
                return Click(button);
        GiveUp("no button has that picture", caller);
    }

    // Clicks at x among the little cards that choose this preference.
    void Pick(const int32_t& field, int x, Caller caller = Caller::current())
    {
        for (CardSizeSelectionWindow* picker : All<CardSizeSelectionWindow>())
            if (&picker->Selection == &field)
                return Click({picker, x, picker->Height - 8});
        GiveUp("no picker has that preference", caller);
    }

    void LogOut()
    {
        Click(WithHelp("Log Out"));
        Click("Yes");
    }

    // The types of the packets that the server gets during some steps.
    std::vector<int> SentDuring(const Steps& steps)
    {
        const auto& arrivals = TheServer().Arrivals;
        size_t next = arrivals.size();
        steps();
        std::vector<int> types;
        for (; next < arrivals.size(); ++next)
            types.push_back(PacketType(arrivals[next].Packet));
        return types;
    }

    // Of the last packet of a type, without its header.
    Bytes LastSent(int type) const
    {
        const std::vector<Bytes> packets = ServerGot(type);
        return packets.empty() ? Bytes() : Bytes(packets.back().begin() + 12, packets.back().end());
    }
};
