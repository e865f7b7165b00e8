#include "shell/message_routes.h"

#include "client/chat/buddy_messages.h"
#include "client/chat/clan_window.h"
#include "client/collection/my_collection.h"
#include "client/collection/trading.h"
#include "client/decks/game_editors.h"
#include "client/draft/drafts.h"
#include "client/duel/draw_offers.h"
#include "client/duel/duels.h"
#include "client/games/game_packets.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/lobby_packets.h"
#include "client/settings/preference_effects.h"
#include "client/tournaments/tournament_window.h"
#include "client/update/updates.h"
#include "client/window_messages.h"
#include "gui/gui_object.h"
#include "shell/server_messages.h"

namespace {

// By ascending code. Several subjects may have a row for one code.
constexpr struct {
    WindowMessage Code;
    void (*Handle)(const GUIMessage& message);
} routes[] = {
    {MessageShowDownloadErrors, ShowDownloadErrors},
    {MessageCloseDownloadErrors, CloseDownloadErrors},
    {MessageChallengeUser, ChallengeUser},
    {MessageDeckBrowse, JoinWithChosenDeck},
    {MessageDeckChosen, JoinWithChosenDeck},
    {MessageDeckSelectionClosed, ReturnToChallenge},
    {MessageDropConfirmed, DropFromTournament},
    {MessageAcceptChallenge, AcceptChallenge},
    {MessageRejectGame, RejectGame},
    {MessageRetryWithOtherDeck, RetryWithOtherDeck},
    {MessageAcceptResume, AcceptResume},
    {MessageAcceptTrade, AnswerTradeRequest},
    {MessageDeclineTrade, AnswerTradeRequest},
    {MessageDeleteStoredMessage, DeleteStoredMessage},
    {MessageRespondToStoredMessage, RespondToStoredMessage},
    {MessageSendBuddyMessage, SendBuddyMessage},
    {MessageOfferDraw, ConfirmDrawOffer},
    {MessageDrawNo, SendDrawAnswer},
    {MessageDrawYes, SendDrawAnswer},
    {MessageKeywordShadingChanged, ApplyDuelDisplayPreferences},
    {MessageKeywordShadingChanged, ChangeCollectionTexts},
    {MessageKeywordShadingChanged, RefreshDeckEditors},
    {MessageKeywordShadingChanged, RedrawCards},
    {MessageCardTextsChanged, ApplyDuelDisplayPreferences},
    {MessageCardTextsChanged, ChangeCollectionTexts},
    {MessageCardTextsChanged, RefreshDeckEditors},
    {MessageCardTextsChanged, RedrawCards},
    {MessageDisplayPreferencesChanged, ApplyDuelDisplayPreferences},
    {MessageNextBackground, ChangeBackground},
    {MessageNextBackground, ApplyDuelDisplayPreferences},
    {MessagePreviousBackground, ChangeBackground},
    {MessagePreviousBackground, ApplyDuelDisplayPreferences},
    {MessageGamePreferencesChanged, SendDuelPreferences},
    {MessageCardFontChanged, RedrawCards},
    {MessageSpreadsheetFontChanged, ChangeSpreadsheetFont},
    {MessageDeckEditorCardSizeChanged, RefreshDeckEditors},
    {MessageCloseDraft, CloseDraft},
    {MessageServerQuestionYes, AnswerQuestionWithYes},
    {MessageAcceptClan, AnswerClanInvitation},
    {MessageDeclineClan, AnswerClanInvitation},
    {MessageAcceptTeam, AnswerTeamInvite},
    {MessageDeclineTeam, AnswerTeamInvite},
};

} // namespace

bool RouteToSubjects(const GUIMessage& message)
{
    bool handled = false;
    for (const auto& route : routes) {
        if (route.Code == message.Code) {
            route.Handle(message);
            handled = true;
        }
    }
    return handled;
}
