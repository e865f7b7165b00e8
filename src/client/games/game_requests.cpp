#include "client/games/game_requests.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "card_views/card_collection.h"
#include "client/decks/deck_file.h"
#include "client/decks/deck_requester.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "gfx/text_markup.h"
#include "preferences/preferences.h"
#include "session/game_types.h"
#include "session/login_session.h"

namespace {

std::optional<DeckNumbers> ReadDeckNumbers(
    uint32_t game_type, const std::string& deck_file, const PendingJoin* retry = nullptr)
{
    std::optional<ValdrinDeck> deck = ObtainDeck(deck_file);
    if (!deck)
        return std::nullopt;
    DeckNumbers numbers(std::move(*deck), DeckRulesOf(game_type), MyCollection);
    if (numbers.Unowned.empty())
        return numbers;

    const std::string warning =
        SPrintF(GetFormat("You have submitted cards you do not own. (%s)"), numbers.Unowned);
    if (retry)
        ShowWarningBox(warning, MessageRetryWithOtherDeck, retry->GameID, retry->Type);
    else
        ShowWarningBox(warning);
    return std::nullopt;
}

} // namespace

void WithDeckFile(const std::string& file, const std::function<void(const std::string& file)>& use)
{
    if (!file.empty())
        return use(file);
    AskForDeckFile([use](const std::string& chosen) {
        if (!chosen.empty())
            LastDeckLoaded = chosen;
        use(chosen);
    });
}

std::optional<ValdrinDeck> ObtainDeck(const std::string& file)
{
    if (file.empty())
        return std::nullopt;
    ValdrinDeck deck;
    const std::string in_folder = std::string(DecksFolder) + '/' + file;
    for (const std::string& name : {file, file + ".dec", in_folder, in_folder + ".dec"})
        if (deck.Read(name))
            return deck;
    ShowWarningBox(SPrintF(
        GetFormat("Could not find deck named \"%s\", please check the spelling or use the browse "
                  "button to select a deck."),
        MarkupOf(file)));
    return std::nullopt;
}

void WriteCountsAndPreferences(ByteWriter& packet, const DeckNumbers& deck, size_t background_size)
{
    constexpr size_t room_for_background = 16;
    packet.U32(uint32_t(deck.Main.size())).U32(uint32_t(deck.Sideboard.size()));
    packet.Text(FitText(GlobalPrefs.BackgroundName, background_size).Text, room_for_background);
    packet.U32(GlobalPrefs.MyTurnStops).U32(GlobalPrefs.OthersTurnStops);
    packet.U32(GlobalPrefs.AutoYields);
}

void WriteDeckNumbers(ByteWriter& packet, const DeckNumbers& deck)
{
    for (const auto* list : {&deck.Main, &deck.Sideboard})
        for (const uint32_t number : *list)
            packet.U32(number);
}

void RequestNewGame(
    const GameOptions& options, const std::string& deck_file, const RequestDone& done)
{
    const auto send = [options, done](const std::optional<DeckNumbers>& deck) {
        if (deck)
            Session.HandleDatagramToLoginServer(CreateGamePacket(options, *deck));
        done(deck.has_value());
    };
    if (options.Type & GameTypeLimited)
        return send(DeckNumbers());
    WithDeckFile(deck_file, [options, send](const std::string& file) {
        send(ReadDeckNumbers(options.Type, file));
    });
}

void JoinGame(
    const PendingJoin& join, const std::string& deck_file, const RequestDone& done,
    UnownedCards unowned)
{
    const auto send = [join, done](const std::optional<DeckNumbers>& deck) {
        if (deck)
            Session.HandleDatagramToLoginServer(JoinGamePacket(join, *deck));
        done(deck.has_value());
    };
    if (!(join.Type & GameTypeBringsDeck) || join.Type & GameTypeJoinsWithoutDeck)
        return send(DeckNumbers());
    WithDeckFile(deck_file, [join, send, unowned](const std::string& file) {
        send(ReadDeckNumbers(
            join.Type, file, unowned == UnownedCards::OfferRetry ? &join : nullptr));
    });
}

void SendCancelGame(uint32_t game_id, const std::string& excuse)
{
    Session.HandleDatagramToLoginServer(CancelGamePacket(game_id, excuse));
}

ByteWriter CancelGamePacket(uint32_t game_id, std::string_view reason)
{
    return Packet(PacketCancelGame).U32(game_id).Text(reason);
}

ByteWriter CreateGamePacket(const GameOptions& options, const DeckNumbers& deck)
{
    constexpr uint8_t no_watchers = 1, buddy_list_only = 2;
    constexpr size_t comment_size = 50;
    ByteWriter packet = Packet(PacketCreateGame);
    packet.U32(options.Type).U32(options.PlayFormat).U32(options.MatchFormat);
    WriteCountsAndPreferences(packet, deck);
    packet.U32(options.ChallengedUser);
    packet.U8(
        (options.NoWatchers ? no_watchers : 0) | (options.BuddyListOnly ? buddy_list_only : 0));
    packet.Text(options.Comment, comment_size);
    WriteDeckNumbers(packet.At(116), deck);
    return packet;
}

ByteWriter JoinGamePacket(const PendingJoin& join, const DeckNumbers& deck)
{
    ByteWriter packet = Packet(PacketJoinGame);
    packet.U32(join.GameID);
    WriteCountsAndPreferences(packet.At(20), deck);
    packet.U8(join.Flag);
    WriteDeckNumbers(packet.At(60), deck);
    return packet;
}
