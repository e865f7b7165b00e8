#include "client/duel/card_preview.h"

#include "cards/card_database.h"

CardPreviewWindow::CardPreviewWindow()
{
    Flags |= FlagNeverToFront;
    CardFlags |= CWF_DETAIL_VIEW | CWF_NUMERIC_PT;
    ShadowDepth = 8;
    MinCSize = LargeCardSize;
    SetCSize(LargeCardSize, true);
}

void CardPreviewWindow::Show(const CardWindow& card)
{
    SetCardAttributes(card.CardAttributes, card.LocalizedAttributes);
    BaseAttributes = card.BaseAttributes;
    RedrawRegion();
}

void CardPreviewWindow::ShowPrinted(int card_id)
{
    const AttrList& card = FindCardByTextureNumber(card_id);
    if (card.empty())
        return;
    SetCardAttributes(card);
    BaseAttributes = nullptr;
    RedrawRegion();
}

void CardPreviewWindow::Follow(const std::vector<ValdrinThing>& things)
{
    for (const ValdrinThing& thing : things) {
        // A thing without an id is known by its card.
        const uint32_t key = thing.Value(ATTR_THING_ID, -1) != -1 ? ATTR_THING_ID : ATTR_CARD_ID;
        if (thing.Value(key, -1) == GetAttrValue(key, 0, CardAttributes)) {
            SetCardAttributes(*thing.Attributes);
            RedrawRegion();
        }
    }
}

void CardPreviewWindow::Place(const TableLayout& layout)
{
    PlaceAt(layout.Preview);
    if (layout.PreviewShown)
        Enable();
    else
        Disable();
}
