#include "client/decks/deck_card_window.h"

#include "card_views/card_count.h"
#include "cards/card_database.h"
#include "client/decks/deck_editor_window.h"
#include "client/decks/drag_container.h"
#include "gfx/gfx_device.h"
#include "preferences/preferences.h"

#include <algorithm>
#include <cstdlib>

using enum DeckEditorWindow::Message;

DeckCardLook PreferredDeckCardLook()
{
    constexpr struct {
        int Size, PileOffset;
    } choices[] = {{1, 10}, {2, 12}, {3, 13}, {4, 18}};
    const auto [size, offset] = choices[GlobalPrefs.DeckEditorCardSize];
    return {size, CardWidths[size], CardHeights[size], offset};
}

DeckEditCardWindow::DeckEditCardWindow(int card_id, int size) : CardID(card_id)
{
    constexpr int shadow = 2;
    SetCardAttributes(FindCardByTextureNumber(card_id));
    SetCSize(size, true);
    ShadowDepth = shadow;
    for (GUIObject* half : Children())
        half->Flags |= FlagMouseTransparent;
}

void DeckEditCardWindow::Select(bool selected)
{
    if (selected == IsSelected())
        return;
    CardFlags ^= CWF_GREEN_FRAME;
    Redraw();
}

void DeckEditCardWindow::SetCardFlag(CardWindowFlag flag, bool on)
{
    for (CardWindow* card : {static_cast<CardWindow*>(this), FirstHalf.Get(), SecondHalf.Get()})
        if (card)
            card->CardFlags = on ? card->CardFlags | flag : card->CardFlags & ~flag;
}

void DeckEditCardWindow::Draw(int x, int y)
{
    CardWindow::Draw(x, y);
    // The shadow of the next card, whose white border would not show on a white frame.
    if (IsCovered)
        CurGfxDevice->DarkenRect(x + X, y + Y + PreferredDeckCardLook().PileOffset - 1, Width, 1);
    if (!Count.empty())
        DrawCardCount({x + X, y + Y, Width, Height}, Count);
}

void DeckEditCardWindow::Tell(int code, int x, int y)
{
    Send(Parent, {.Code = code, .P1 = AbsoluteX() + x, .P2 = AbsoluteY() + y, .P3 = this});
}

void DeckEditCardWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned)
{
    switch (type) {
    case ButtonEventType::LeftPress:
        MouseOwner = this;
        press_x_ = x;
        press_y_ = y;
        break;
    case ButtonEventType::LeftRelease:
        if (MouseOwner == this)
            MouseOwner = nullptr;
        break;
    case ButtonEventType::LeftDoubleClick:
        Tell(MessageCardDoubleClicked, x, y);
        break;
    case ButtonEventType::RightPress:
        Tell(MessageCardRightPressed, x, y);
        break;
    case ButtonEventType::RightRelease:
        break;
    }
}

void DeckEditCardWindow::DoMouseMovement(int x, int y, unsigned)
{
    if (std::max(std::abs(x - press_x_), std::abs(y - press_y_)) >= DragDistance)
        Tell(MessageCardDragged, press_x_, press_y_);
}

void DeckEditCardWindow::MouseIsOverYou(int x, int y)
{
    Tell(MessageCardPointedAt, x, y);
}
