#include "practice/server/all_subjects.h"

#include "practice/server/practice_server.h"
#include "practice/server/serve_accounts.h"
#include "practice/server/serve_administration.h"
#include "practice/server/serve_buddies.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_clans.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_deck_building.h"
#include "practice/server/serve_downloads.h"
#include "practice/server/serve_drafts.h"
#include "practice/server/serve_duels.h"
#include "practice/server/serve_games.h"
#include "practice/server/serve_handoffs.h"
#include "practice/server/serve_messages.h"
#include "practice/server/serve_notices.h"
#include "practice/server/serve_purchases.h"
#include "practice/server/serve_records.h"
#include "practice/server/serve_rooms.h"
#include "practice/server/serve_small_talk.h"
#include "practice/server/serve_tournaments.h"
#include "practice/server/serve_trades.h"

namespace practice {

// They hear of a log-in in this order. A constructor can only get those before it.
void AddAllSubjects(Server& server)
{
    server.Add<Notices>();
    server.Add<Downloads>();
    server.Add<Handoffs>();
    server.Add<Accounts>();
    server.Add<Channels>();
    server.Add<Rooms>();
    server.Add<Games>();
    server.Add<Tournaments>();
    server.Add<Records>();
    server.Add<Clans>();
    server.Add<Buddies>();
    server.Add<Messages>();
    server.Add<SmallTalk>();
    server.Add<Collections>();
    server.Add<Duels>();
    server.Add<DeckBuilding>();
    server.Add<Drafts>();
    server.Add<Trades>();
    server.Add<Purchases>();
    server.Add<Administration>();
}

} // namespace practice
