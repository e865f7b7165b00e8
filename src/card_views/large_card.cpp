#include "card_views/large_card.h"

#include "cards/card_database.h"
#include "preferences/preferences.h"

LargeCardWindow::LargeCardWindow()
{
    CardFlags |= CWF_DETAIL_VIEW | CWF_NO_HELP;
    ShadowDepth = 3;
    SetCSize(LargeCardSize, true);
    FollowScale();
}

void LargeCardWindow::ShowCard(int card_id)
{
    const AttrList& card = FindCardByTextureNumber(card_id);
    if (card.empty() || card_id == GetAttrValue(ATTR_CARD_ID, 0, CardAttributes))
        return;
    SetCardAttributes(card);
    RedrawRegion();
}

void LargeCardWindow::FollowScale()
{
    const float scale = LargeCardCycleSizePercentages[GlobalPrefs.LargeCardSizeIndex];
    Width = int(float(CardWidths[LargeCardSize]) * scale);
    Height = int(float(CardHeights[LargeCardSize]) * scale);
}
