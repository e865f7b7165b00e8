#include "card_views/card_window.h"

#include "base/text_edit.h"
#include "card_views/card_help.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "gfx/font2.h"
#include "gui/balloon_help.h"
#include "gui/buttons.h"
#include "gui/number_gadget.h"
#include "gui/string_gadget.h"
#include "preferences/preferences.h"

#include <algorithm>
#include <utility>

// What a card window is and does; card_drawing.cpp draws it.

GUIRef<GUIObject> KeywordPopup;

namespace {

constexpr uint32_t hide_marked_actions = 0x10; // of AutoYields

bool IsShownAction(int index, const AttrList& card)
{
    return !HidesMarkedActions() ||
           !GetAttrValue(ATTR_ACTION_HIDDEN, 0, GetAttrValueList(ATTR_ACTION + index, card));
}

const AttrList* FindTranslation(int card_id)
{
    const AttrList& record = FindLocalizedCard(card_id);
    return record.empty() ? nullptr : &record;
}

void RemoveKeywordPopup()
{
    if (!KeywordPopup)
        return;
    KillBalloonHelp();
    Destroy(KeywordPopup);
}

void StepLargeCardScale()
{
    const int next = GlobalPrefs.LargeCardSizeIndex + 1;
    GlobalPrefs.LargeCardSizeIndex = uint8_t(next % LargeCardCycleSizePercentages.size());
    LayOutScreen();
}

} // namespace

int ActionsAvailable(const AttrList& card)
{
    int count = 0;
    while (!GetAttrValueList(ATTR_ACTION + count, card).empty())
        ++count;
    return count;
}

std::vector<uint32_t> ShownActions(const AttrList& card)
{
    std::vector<uint32_t> shown;
    for (int i = 0, all = ActionsAvailable(card); i < all; ++i)
        if (IsShownAction(i, card))
            shown.push_back(ATTR_ACTION + uint32_t(i));
    return shown;
}

CardWindow::CardWindow(int x, int y, int w, int h, const AttrList& card) : GUIObject(x, y, w, h)
{
    SetCardAttributes(card);
    ThingID = -1;
}

ShownCard CardWindow::Shown() const
{
    return {
        CardAttributes, LocalizedAttributes ? *LocalizedAttributes : NoAttributes,
        BaseAttributes ? *BaseAttributes : NoAttributes};
}

void CardWindow::SetCardAttributes(const AttrList& card, const AttrList* localized)
{
    AttrList copy = CloneAttributeList(card); // it may be this window's own, or a half's
    text_cache_ = {};
    LocalizedAttributes = localized;
    Destroy(SecondHalf);
    Destroy(FirstHalf);
    if (copy.empty())
        return;

    if (!CardAttributes.empty())
        FreeLater(std::move(CardAttributes));
    CardAttributes = std::move(copy);
    if (!localized || localized->empty())
        LocalizedAttributes = FindTranslation(GetAttrValue(ATTR_CARD_ID, -1, CardAttributes));
    if (const int first_half = Shown().Number(ATTR_SPLIT_LEFT)) {
        FirstHalf = AddHalf(first_half);
        SecondHalf = AddHalf(Shown().Number(ATTR_SPLIT_RIGHT));
    }
    ThingID = Shown().Number(ATTR_THING_ID);
    LayoutChildren();
}

CardWindow* CardWindow::AddHalf(int card_id)
{
    CardWindow* const half = MakeNewCardWindow();
    half->CardAttributes = CloneAttributeList(FindCardByTextureNumber(card_id));
    half->LocalizedAttributes = FindTranslation(card_id);
    SetAttrValue(ATTR_TAPPED, 1, half->CardAttributes);
    half->KeepUpright = false;
    half->ShadowDepth = 0;
    half->CardFlags |= CWF_SPLIT_HALF;
    half->ThingID = card_id;
    AddChild(half);
    return half;
}

void CardWindow::SetCSize(int size, bool keep_upright)
{
    CSize = std::clamp(std::max(size, MinCSize), 0, NCardSizes - 1);
    KeepUpright = keep_upright;
    Width = CardWidths[CSize];
    Height = CardHeights[CSize];
    if (LiesSideways())
        std::swap(Width, Height);
    LayoutChildren();
    if (Parent) {
        Parent->LayoutChildren();
        Parent->RedrawRegion();
    } else {
        RedrawRegion();
    }
}

bool CardWindow::LiesSideways() const
{
    return !KeepUpright && Shown().Number(ATTR_TAPPED);
}

bool CardWindow::IAmASplitCard() const
{
    return Shown().Number(ATTR_SPLIT_CARD);
}

void CardWindow::LayoutChildren()
{
    if (FirstHalf && SecondHalf) {
        const int margin = Height * 8 / CardPlace::UnitsDown;
        for (CardWindow* half : {FirstHalf.Get(), SecondHalf.Get()}) {
            half->X = margin;
            half->Width = Width - 2 * margin;
            half->Height = (Height - 3 * margin) / 2;
        }
        SecondHalf->Y = margin;
        FirstHalf->Y = Height - margin - SecondHalf->Height;
    }
    LayoutNumberGadget(DamageGadget);
}

void CardWindow::MakeDamageAssignmentButton(GUINumberGadget* gadget)
{
    gadget->Up->Flags |= FlagShowDisabled;
    gadget->Down->Flags |= FlagShowDisabled;
    AddChild(gadget);
    DamageGadget = gadget;
    LayoutChildren();
}

void CardWindow::LayoutNumberGadget(GUINumberGadget* gadget) const
{
    if (!gadget || gadget->Flags & FlagDisabled)
        return;
    const double width = gadget->Field->Width + gadget->Up->Width, height = gadget->Field->Height;
    const bool sideways = LiesSideways();
    const double x = sideways ? std::min(0.46 * Width, Width - width) : 0.92 * Width - width;
    const double y = sideways ? Height - height - 0.08 * Height : 0.55 * Height - height;
    gadget->X = std::max(int(x), 0);
    gadget->Y = std::max(int(y), 0);
}

int CardWindow::NActions(const AttrList& card)
{
    return int(ShownActions(card).size());
}

const CardWindow* CardWindow::WholeCard() const
{
    if (!IAmASplitCard() || !Parent || Parent->GUIObjectType(0, 0) != PlayableCardType)
        return nullptr;
    return dynamic_cast<const CardWindow*>(Parent);
}

int CardWindow::NActions() const
{
    const int own = NActions(CardAttributes);
    const CardWindow* const whole = WholeCard();
    if (!whole)
        return own;
    if (!IsInStackedZone())
        return whole->NActions() + own;
    if (!whole->FirstHalf || !whole->SecondHalf)
        return own;
    return whole->NActions() + NActions(whole->FirstHalf->CardAttributes) +
           NActions(whole->SecondHalf->CardAttributes);
}

int CardWindow::FirstAction() const
{
    const std::vector<uint32_t> shown = ShownActions(CardAttributes);
    return shown.empty() ? -1 : int(shown[0]);
}

int CardWindow::Targetable(const AttrList& candidates) const
{
    for (uint32_t id = ATTR_TARGET;; ++id) {
        const int thing = GetAttrValue(id, -1, candidates);
        if (thing == -1)
            return -1;
        if (thing == ThingID)
            return int(id);
    }
}

bool CardWindow::HitTest(int x, int y) const
{
    const bool takes_part = !(Flags & FlagDisabled) || Flags & FlagDrawWhenDisabled;
    return takes_part && x >= X && y >= Y && x < X + Width && y < Y + Height;
}

void CardWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (!(CardFlags & CWF_DETAIL_VIEW))
        return;
    GUIObject::DoButtonEvent(type, x, y, modifiers);
    if (type == ButtonEventType::LeftPress && GlobalPrefs.ShadeKeywords)
        ExplainKeywordAt(x, y);
    else if (type == ButtonEventType::LeftRelease)
        RemoveKeywordPopup();
    else if (type == ButtonEventType::RightPress)
        StepLargeCardScale();
}

// The definition is the balloon help of an invisible rectangle under the pointer.
void CardWindow::ExplainKeywordAt(int x, int y) const
{
    const FittedCardText& text = text_cache_.Fitted;
    const std::string keyword =
        LowerCase(text.KeywordAt(x - text_cache_.BoxX, y - text_cache_.BoxY));
    const auto definition = std::ranges::find(
        AbilityDefArray, keyword, [](const CardDefStruct& def) { return LowerCase(def.Name); });
    if (definition == AbilityDefArray.end() || GUIObjList.empty())
        return;

    RemoveKeywordPopup();
    constexpr int around_pointer = 4;
    auto* const popup = new GUITransparentHelpObject(
        AbsoluteX() + x - around_pointer, AbsoluteY() + y - around_pointer,
        text.Font->TextWidth(definition->Name), text.Font->LineHeight, definition->Text);
    popup->HelpDelay = 0;
    GUIObjList.front()->AddChild(popup);
    KeywordPopup = popup;
    popup->BringToFront();
    KillBalloonHelp();
    GUIMouseHasBeenIdleForAWhile();
}

void CardWindow::MouseIsNoLongerOverYou()
{
    RemoveKeywordPopup();
}

std::string CardWindow::HelpText() const
{
    return CardFlags & CWF_NO_HELP ? "" : CardHelpText(Shown(), AdditionalHelpText());
}

int CardWindow::GetHelpDelay() const
{
    return GlobalPrefs.HelpDelay;
}

bool HidesMarkedActions()
{
    return GlobalPrefs.AutoYields & hide_marked_actions;
}
