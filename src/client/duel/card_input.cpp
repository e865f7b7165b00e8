#include "client/duel/card_input.h"

#include "client/duel/card_actions.h"
#include "client/duel/card_preview.h"
#include "client/duel/table_zones.h"
#include "client/duel/zone_window.h"
#include "client/main_window.h"
#include "gui/event_routing.h"

void CardInput::CardPointedAt(ValdrinCardWindow& card)
{
    preview_.Show(card);
    pointed_at_ = card.Whole().ThingID;
    for (ValdrinCardWindow* each : zones_.AllCards())
        PutMarksOn(*each);
}

void CardInput::CardPressed(ValdrinCardWindow& card, ButtonEventType)
{
    preview_.Show(card);
}

void CardInput::CardClicked(ValdrinCardWindow& card, int x, int y, unsigned modifiers)
{
    actions_.TakeClick(card, x, y, modifiers);
}

void CardInput::CardRightPressed(ValdrinCardWindow& card, int x, int y, unsigned modifiers)
{
    if (!MainWindow->KeywordPopup)
        actions_.OpenMenu(card, x, y, modifiers);
}

void CardInput::CardsWereLaidOut(PlayAreaWindow& zone)
{
    for (ValdrinCardWindow* card : zone.CardWindows())
        PutMarksOn(*card);
}

void CardInput::PutMarksOn(ValdrinCardWindow& card) const
{
    constexpr uint32_t all_marks = CardIsPointedAt;
    const uint32_t marks = card.ThingID == pointed_at_ ? CardIsPointedAt : 0u;
    if ((card.CardFlags & all_marks) == marks)
        return;
    card.CardFlags = (card.CardFlags & ~all_marks) | marks;
    card.RedrawRegion();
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
