#pragma once

#include "client/decks/deck_packets.h"
#include "platform/os_clock.h"
#include "practice/server/server_subject.h"

#include <map>

namespace practice {

constexpr platform::seconds UsualDeckTime(20 * 60);

// Players who build a deck from dealt cards, for a sealed game or after a draft. With --sealed and
// --team that begins after each log-in. It outlasts a session: who signs in again gets the same
// cards.
class DeckBuilding : public Subject {
public:
    explicit DeckBuilding(Server& server);

    // Hands the player to his game, with the card ids of his deck.
    using StartGame = std::function<void(const User& user, const std::vector<int>& deck)>;

    // Deals the cards. Without a game to start, a good deck only closes the editor.
    void Begin(
        const User& user, uint32_t game_id, int game_type, const std::vector<int>& card_ids,
        StartGame start_game = {}, platform::seconds time = UsualDeckTime);

    std::vector<int> SealedCards() const; // a fresh tournament pack

private:
    struct Table {
        CardsForLimitedGamePacket Cards;
        StartGame Start;
        std::vector<DealtCopies> MatesCards; // of a team
    };
    using Key = std::pair<uint32_t, uint32_t>; // user id and game id

    void LoggedIn(User& user) override;
    DealtCopies NewCopies(const std::vector<int>& card_ids);
    void Deal(const User& user, const Table& table);
    void CallTime(Key key);
    void TakeDeck(User& user, ByteReader packet);

    void ShowTeam(const User& user, const Table& table);
    void LetMatesBuild(const User& user, uint32_t game_id, size_t cards);
    void EchoTeamState(User& user, ByteReader packet);

    const bool team_, sealed_;
    std::map<Key, Table> tables_;
    uint32_t last_serial_ = 0x70000000; // above those of collections
};

ByteWriter LimitedCardsPacket(const CardsForLimitedGamePacket& cards);
ByteWriter TeamInformationPacket(const TeamDeckEditorInformationPacket& team);

} // namespace practice
