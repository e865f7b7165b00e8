#include "card_views/card_face.h"
#include "card_views/card_frames.h"
#include "card_views/card_pictures.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "gfx/font2.h"
#include "gui/painting.h"
#include "session/test_player.h"

#include <algorithm>

// How a card window gets on the page: upright or turned, solid or blended, with its shadow and its
// frames. What is printed on a card is card_face.h.

namespace {

constexpr Colour black = {0, 0, 0}, white = {255, 255, 255}, green = {0, 255, 0},
                 yellow = {255, 255, 0}, cyan = {0, 255, 255};
constexpr int thickest_frame = 3;

// A frame just inside the box.
void Highlight(const CardBox& box, const Colour& colour, int thickness)
{
    const int inward = thickness - 1;
    Fill({box.Left, box.Top, box.Right, box.Top + inward}, colour);
    Fill({box.Left, box.Bottom - inward, box.Right, box.Bottom}, colour);
    Fill({box.Left, box.Top, box.Left + inward, box.Bottom}, colour);
    Fill({box.Right - inward, box.Top, box.Right, box.Bottom}, colour);
}

Colour OutlineColour(int card_colour)
{
    constexpr struct {
        int CardColour;
        Colour Shown;
    } outlines[] = {
        {COLOR_BLACK, {5, 5, 5}}, {COLOR_BLUE, {5, 5, 200}},      {COLOR_GREEN, {5, 200, 5}},
        {COLOR_RED, {200, 5, 5}}, {COLOR_WHITE, {250, 250, 250}},
    };
    for (const auto& outline : outlines)
        if (outline.CardColour == card_colour)
            return outline.Shown;
    return black;
}

// While it lives, all of a card that is drawn goes into RenderCard, whatever of it shows later.
class OffPage {
public:
    explicit OffPage(const CardBox& box)
    {
        CurGfxDevice->RenderToTexture(RenderCard, box.Left, box.Top);
        CurGfxDevice->SetClippingRegion(box.Left, box.Top, box.Right, box.Bottom);
    }
    ~OffPage()
    {
        CurGfxDevice->RenderToTexture(nullptr, 0, 0);
        CurGfxDevice->SetClippingRegion(clip_.Left, clip_.Top, clip_.Right, clip_.Bottom);
    }
    OffPage(const OffPage&) = delete;
    OffPage& operator=(const OffPage&) = delete;

private:
    const CardBox clip_ = {
        GfxDevice::clip_minx, GfxDevice::clip_miny, GfxDevice::clip_maxx, GfxDevice::clip_maxy};
};

void DrawDropShadow(const CardPlace& card, int depth)
{
    CurGfxDevice->DarkenRect25Percent(card.X + card.Width, card.Y + depth, depth, card.Height);
    CurGfxDevice->DarkenRect25Percent(
        card.X + depth, card.Y + card.Height, card.Width - depth, depth);
}

void DrawEffectTitle(const ShownCard& effect, const CardPlace& place, bool is_white)
{
    std::string title = effect.Number(ATTR_ZONE) == ZONE_SHIELDS ? "Shield" : "Effect";
    if (ActionsAvailable(effect.Card))
        title.insert(0, "@G");
    const FittedText fitted =
        AttemptToFitStringToBox(title, CardFonts(), place.Width * 9 / 10, place.Height / 15);
    fitted.Font->PrintF(
        place.X + place.Width / 12, place.Y + place.Height / 40, is_white ? "@K@Z%s" : "@Y@Z%s",
        fitted.Text);
}

} // namespace

void CardWindow::Draw(int x, int y)
{
    if (Autobot || Width < 2 || Height < 2)
        return;
    const ShownCard card = Shown();
    if (card.Number(ATTR_CARD_ID) == 0 && card.Number(ATTR_EFFECT_CARD) != 0) {
        DrawEffect(x, y);
    } else {
        const CardPlace place = {x + X, y + Y, Width, Height};
        const bool is_object = card.Number(ATTR_DIGITAL_OBJECT);
        DrawCard(place);
        // A pack has a shape of its own, and what lies face down lies flat.
        if (ShadowDepth && !is_object && (FirstHalf || !IsFaceDown(CardAttributes)))
            DrawDropShadow(place, ShadowDepth);
        if (CardFlags & CWF_DIMMED)
            CurGfxDevice->DarkenRect25Percent(place.X, place.Y, Width, Height);
        if (is_object)
            DrawHighlight(place);
    }
    GUIObject::Draw(x, y);
}

void CardWindow::DrawCard(const CardPlace& place)
{
    const NarrowClip clip = ClipTo(place.Whole());
    if (clip.IsEmpty())
        return;
    if (FirstHalf) {
        Fill(place.Whole(), black);
        DrawHighlight(place);
        return;
    }
    const bool sideways = LiesSideways(), translucent = CardFlags & CWF_TRANSLUCENT;
    if (!sideways && !translucent) {
        DrawUpright(place);
        return;
    }

    const CardPlace upright = sideways ? CardPlace{place.X, place.Y, Height, Width} : place;
    {
        const OffPage off_page(upright.Whole());
        DrawUpright(upright);
    }
    if (!sideways)
        CurGfxDevice->CopyTMapTrans7525(place.X, place.Y, Width, Height, RenderCard);
    else if (translucent)
        CurGfxDevice->CopyTMapRot90Trans7525(place.X, place.Y, Width, Height, RenderCard);
    else
        CurGfxDevice->CopyTMapRot90(
            place.X, place.Y, Width, Height, RenderCard, CardFlags & CWF_SPLIT_HALF);
}

void CardWindow::DrawUpright(const CardPlace& place)
{
    const ShownCard card = Shown();
    if (CardAttributes.empty())
        StretchOver(place.Whole(), CurGfxDevice->LoadTexture(CardBackName));
    else if (card.Number(ATTR_DIGITAL_OBJECT))
        DrawPicture(CardAttributes, card.Number(ATTR_CARD_ID), place.Whole());
    else
        CardFace(*this, place).Draw();
}

void CardWindow::DrawPicture(const AttrList& card, int card_id, const CardBox& box)
{
    if (TextureMap* const picture = GetCardTextureMap(card, card_id))
        StretchOver(box, picture);
    else
        RedrawRegion();
}

void CardWindow::DrawEffect(int x, int y)
{
    const CardPlace place = {x + X, y + Y, Width, Height};
    if (ClipTo(place.Whole()).IsEmpty())
        return;
    const ShownCard effect = Shown();
    const EffectFrame& frame = ChooseEffectFrame(effect.Number(ATTR_COLOR));
    const bool is_white = effect.Number(ATTR_COLOR) == COLOR_WHITE;
    Fill(
        {place.X + Width / 15, place.Y + Height / 15, place.X + Width - Width / 15,
         place.Y + Height - Height / frame.FootDivisor},
        frame.Panel);

    const std::string_view text = GetAttrValueString(ATTR_EFFECT_TEXT, CardAttributes);
    if (!text.empty()) {
        const CardBox text_box = place.Box({25, 174, 172, 253});
        if (Width > WidestCardWithoutText)
            FitToCardBox(text, CardTextOptions::For(text_box, Height)).Print(text_box);

        const CardBox picture_box = place.Box({12, is_white ? 4 : 18, 184, 158});
        const int source = effect.Number(ATTR_EFFECT_CARD) & ~FOIL_CARD;
        DrawPicture(FindCardByTextureNumber(source), source, picture_box);
        DrawXValue(effect.Number(ATTR_X_VALUE), picture_box, place);
    }
    StretchOver(place.Whole(), CurGfxDevice->LoadTexture(frame.Name));
    DrawEffectTitle(effect, place, is_white);
}

void CardWindow::DrawColorOutline(int x1, int x2, int y1, int y2, int colour)
{
    Highlight({x1, y1, x2, y2}, OutlineColour(colour), thickest_frame);
}

int CardWindow::HighlightThickness() const
{
    return std::clamp(Width / 50, 1, thickest_frame);
}

// A card's border, or in its place the mark that its owner has set.
void CardWindow::DrawHighlight(const CardPlace& place) const
{
    const ShownCard card = Shown();
    if (card.Number(ATTR_EXTRA_HIGHLIGHT))
        Highlight(place.Whole(), cyan, thickest_frame);

    if (CardFlags & (CWF_GREEN_FRAME | CWF_YELLOW_FRAME)) {
        Highlight(
            place.Whole(), CardFlags & CWF_GREEN_FRAME ? green : yellow, HighlightThickness());
    } else if (!card.Number(ATTR_DIGITAL_OBJECT) && !card.Number(ATTR_SHOWN_UNDER)) {
        const bool foil = GetAttrValue(ATTR_CARD_ID, -1, CardAttributes) & FOIL_CARD;
        const bool is_white =
            !foil && HasWhiteBorder(GetAttrValueString(ATTR_SET_CODE, CardAttributes));
        Highlight(place.Whole(), is_white ? white : black, HighlightThickness());
    }
}
