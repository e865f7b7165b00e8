#include "client/duel/card_input.h"

#include "client/duel/card_actions.h"
#include "client/duel/card_drag.h"
#include "client/duel/card_preview.h"
#include "client/duel/choosing.h"
#include "client/duel/table_marks.h"
#include "client/duel/table_overlay.h"
#include "client/duel/zone_window.h"
#include "gui/event_routing.h"
#include "session/game_line.h"

#include <utility>

void CardInput::CardPointedAt(ValdrinCardWindow& card)
{
    preview_.Show(card);
    marks_.PointAt(card.Whole().ThingID);
    overlay_.PointAt(card.Whole().ThingID);
}

bool CardInput::CardPressed(ValdrinCardWindow& card, ButtonEventType type, int x, int y)
{
    preview_.Show(card);
    if (choosing_.IsChoosing()) {
        if (type == ButtonEventType::LeftPress)
            choosing_.CardPressed(card);
        return false;
    }
    if (!IsAnyLeftPress(type))
        return true;
    // Since the first press of a double click the hand may have closed its gap with another card.
    const Press first = std::exchange(last_press_, {card.ThingID, x, y});
    if (type == ButtonEventType::LeftDoubleClick && first.ThingID != card.ThingID &&
        card.ZoneWindow.Content.Kind == ZoneKind::Hand &&
        card.HitTest(first.X - card.AbsoluteX() + card.X, first.Y - card.AbsoluteY() + card.Y))
        return false;
    drag_.Press(x, y);

    // After his answer only what needs no choice can wait for the next state.
    const AttrList& attributes = card.CardAttributes;
    return !line_.Answered() ||
           (ActionsAvailable(attributes) < 2 && GetValidTargets(attributes).empty());
}

void CardInput::CardPulled(ValdrinCardWindow& card, int x, int y)
{
    drag_.Pull(card, x, y);
}

void CardInput::CardClicked(ValdrinCardWindow& card, int x, int y, unsigned modifiers)
{
    actions_.TakeClick(card, x, y, modifiers);
}

void CardInput::CardRightPressed(ValdrinCardWindow& card, int x, int y, unsigned modifiers)
{
    if (!KeywordPopup)
        actions_.OpenMenu(card, x, y, modifiers);
}

void CardInput::CardsWereLaidOut(PlayAreaWindow& zone)
{
    for (ValdrinCardWindow* card : zone.CardWindows())
        marks_.PutOn(*card);
}

void CardInput::NotePressedCard()
{
    const auto* const card = dynamic_cast<ValdrinCardWindow*>(MouseOwner.Get());
    press_.reset();
    if (card && &card->ZoneWindow.Cards == this)
        press_ = {card->ThingID, CurMouseX, CurMouseY};
}

void CardInput::RestorePressedCard()
{
    if (!press_)
        return;
    auto* const card = dynamic_cast<ValdrinCardWindow*>(
        GUIObjectUnderCursor(press_->X, press_->Y, GUIObjList[0], nullptr));
    if (card && card->ThingID == press_->ThingID)
        MouseOwner = card;
}
