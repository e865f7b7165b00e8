#include "practice/server/serve_deck_building.h"

#include "cards/play_formats.h"
#include "client/decks/limited_deck.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_duels.h"
#include "session/game_types.h"

#include <algorithm>

namespace practice {

namespace {

constexpr platform::seconds mates_pause(3);
constexpr size_t mates = 2, spells_of_a_mate = 23, deck_of_a_mate = 40;

enum Refusal : uint8_t { NotRefused = 0, NotDealt = 4, WrongSize = 8 };
constexpr uint32_t built_deck = 1001; // as the game type of a refusal

// For those who still build.
std::string NewsOfDuel(const User& player)
{
    return "@B" + player.Name + "@K has gone on to the duel.";
}

Refusal Judge(DealtCopies deck, const CardsForLimitedGamePacket& cards)
{
    if (FindLegalityFmt(cards.GameType) && !ValidDeckSize(cards.GameType, int(deck.size())))
        return WrongSize;
    const std::vector<int> lands = LandsToAdd();
    std::erase_if(deck, [&](const DealtCopy& copy) {
        return copy.Serial == 0 && std::ranges::count(lands, copy.CardID);
    });
    std::ranges::sort(deck);
    return std::ranges::includes(cards.Sideboard, deck) ? NotRefused : NotDealt;
}

} // namespace

ByteWriter LimitedCardsPacket(const CardsForLimitedGamePacket& cards)
{
    ByteWriter packet = Packet(PacketLimitedCards).U32(cards.GameID);
    packet.U16(uint16_t(cards.Deck.size() + cards.Sideboard.size()));
    packet.U16(uint16_t(cards.Deck.size()));
    packet.At(33).U8(cards.Round).At(36).U32(cards.GameType).At(44).U32(cards.Deadline);
    WriteDealtCopies(packet, cards.Deck);
    WriteDealtCopies(packet, cards.Sideboard);
    return packet.At(3120).U32(cards.Flags);
}

ByteWriter TeamInformationPacket(const TeamDeckEditorInformationPacket& team)
{
    ByteWriter packet = Packet(PacketTeamDeckInfo).U32(team.GameID);
    packet.U8(uint8_t(team.Names.size())).U8(uint8_t(team.OwnSeat)).At(20);
    for (const std::string& name : team.Names)
        packet.Text(name, TeamDeckEditorInformationPacket::NameSize);
    return packet;
}

DeckBuilding::DeckBuilding(Server& server)
    : Subject(server),
      team_(server.Options.Flag("--team", "deals cards to a team of three after each log-in")),
      sealed_(server.Options.Flag("--sealed", "deals cards for a sealed deck after each log-in"))
{
    On(PacketSubmitDeck, &DeckBuilding::TakeDeck);
    On(PacketTeamDeckState, &DeckBuilding::EchoTeamState);
}

std::vector<int> DeckBuilding::SealedCards() const
{
    return server_.Get<Collections>().Stock.OpenPack(GetPackIDByName("GT", ATTR_TOURNAMENT_PACK));
}

DealtCopies DeckBuilding::NewCopies(const std::vector<int>& card_ids)
{
    DealtCopies copies;
    for (const int card_id : card_ids)
        copies.push_back({++last_serial_, card_id});
    return copies;
}

void DeckBuilding::Begin(
    const User& user, uint32_t game_id, int game_type, const std::vector<int>& card_ids,
    StartGame start_game, platform::seconds time)
{
    const Key key = {user.ID, game_id};
    Table& table = tables_[key] = {.Start = std::move(start_game)};
    table.Cards = {
        .GameID = game_id,
        .GameType = game_type,
        .Deadline = uint32_t(platform::WallTime() + time.count()),
        .Sideboard = NewCopies(card_ids),
    };
    while (team_ && table.MatesCards.size() < mates)
        table.MatesCards.push_back(NewCopies(SealedCards()));
    server_.After(time, [this, key] { CallTime(key); });
    Deal(user, table);
}

void DeckBuilding::LoggedIn(User& user)
{
    bool is_building = false;
    for (const auto& [key, table] : tables_) {
        if (key.first != user.ID)
            continue;
        is_building = true;
        Deal(user, table);
        if (platform::WallTime() >= table.Cards.Deadline)
            CallTime(key);
    }
    if ((sealed_ || team_) && !is_building)
        Begin(user, server_.NewGameID(), GameTypeSealed, SealedCards());
}

void DeckBuilding::Deal(const User& user, const Table& table)
{
    server_.Send(user, LimitedCardsPacket(table.Cards));
    Channels& channels = server_.Get<Channels>();
    const Channel chat = {CHAT_DECK_EDITOR, table.Cards.GameID};
    channels.Join(chat, EntryOf(user));
    for (size_t mate = 0; mate < table.MatesCards.size(); ++mate)
        channels.Join(chat, EntryOf(Residents[mate]));
    channels.SendUsers(chat);
    server_.Send(
        user,
        AdvicePacket(chat, "Double-click cards into your deck, and add lands until it has 40."));
    for (const auto& duel : server_.Get<Duels>().Games)
        if (duel->Line->Handoff.TournamentID == table.Cards.GameID)
            server_.Send(user, ChatPacket(chat, 0, NewsOfDuel(duel->Line->Player)));
    if (!table.MatesCards.empty())
        ShowTeam(user, table);
}

void DeckBuilding::CallTime(Key key)
{
    if (tables_.contains(key))
        server_.Send(key.first, Packet(PacketDeckTimeUp).U32(key.second));
}

void DeckBuilding::TakeDeck(User& user, ByteReader packet)
{
    const uint32_t game_id = packet.U32(), count = packet.U32();
    const DealtCopies deck = ReadDealtCopies(packet, count);
    const auto table = tables_.find({user.ID, game_id});
    if (!packet.Ok() || table == tables_.end())
        return;
    if (const Refusal reason = Judge(deck, table->second.Cards))
        return server_.Send(
            user, Packet(PacketDeckNotLegal).U32(game_id).U32(built_deck).U32(0).U8(reason).U8(0));

    const StartGame start_game = std::move(table->second.Start);
    tables_.erase(table);
    Channels& channels = server_.Get<Channels>();
    const Channel chat = {CHAT_DECK_EDITOR, game_id};
    channels.Leave(chat, user.ID);
    if (!start_game)
        return server_.Send(user, Packet(PacketCloseDeckEditor).U32(game_id));
    channels.SendLine(chat, 0, NewsOfDuel(user));
    std::vector<int> card_ids;
    std::ranges::transform(deck, std::back_inserter(card_ids), &DealtCopy::CardID);
    start_game(user, card_ids);
}

// The player has the first seat.
void DeckBuilding::ShowTeam(const User& user, const Table& table)
{
    const uint32_t game_id = table.Cards.GameID;
    TeamDeckEditorInformationPacket team = {.GameID = game_id, .Names = {user.Name}};
    for (size_t mate = 0; mate < mates; ++mate)
        team.Names.emplace_back(Residents[mate].Name);
    server_.Send(user, TeamInformationPacket(team));
    LetMatesBuild(user, game_id, 0);
}

// Each takes his first cards, and then lands.
void DeckBuilding::LetMatesBuild(const User& user, uint32_t game_id, size_t cards)
{
    const auto table = tables_.find({user.ID, game_id});
    if (table == tables_.end())
        return;
    const std::vector<int> lands = LandsToAdd();
    uint32_t seat = 0;
    for (const DealtCopies& dealt : table->second.MatesCards) {
        const auto left = dealt.begin() + std::min({cards, spells_of_a_mate, dealt.size()});
        server_.Send(
            user, TeamStatePacket({game_id, ++seat, {dealt.begin(), left}, {left, dealt.end()}}));
        TeamDeckEditorLandswapStatePacket added = {game_id, seat};
        for (size_t i = spells_of_a_mate; i < cards; ++i)
            added.Lands.push_back(lands[(2 * seat + i % 2) % lands.size()]);
        server_.Send(user, TeamLandsPacket(added));
    }
    if (cards < deck_of_a_mate)
        server_.After(
            mates_pause, user, [=, this, &user] { LetMatesBuild(user, game_id, cards + 1); });
}

void DeckBuilding::EchoTeamState(User& user, ByteReader packet)
{
    const size_t size = packet.At(0).Left();
    server_.Send(user, ByteWriter().Raw(packet.Raw(size)));
}

} // namespace practice
