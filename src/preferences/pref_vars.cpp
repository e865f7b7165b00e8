#include "preferences/pref_vars.h"

#include "preferences/preferences.h"

PrefVars MyDuelsPrefs()
{
    return {
        .TappedCards = uint8_t(GlobalPrefs.MyTappedCards),
        .LandArrangement = uint8_t(GlobalPrefs.MyLandArrangement),
        .CardSize = uint8_t(GlobalPrefs.MyCardSize),
        .AutoResize = GlobalPrefs.AutoResizeCards != 0,
        .CreaturesAboveLands = GlobalPrefs.CreaturesAboveLands != 0,
    };
}

PrefVars OpponantDuelsPrefs()
{
    return {
        .TappedCards = uint8_t(GlobalPrefs.OthersTappedCards),
        .LandArrangement = uint8_t(GlobalPrefs.OthersLandArrangement),
        .CardSize = uint8_t(GlobalPrefs.OthersCardSize),
        .AutoResize = GlobalPrefs.AutoResizeCards != 0,
        .CreaturesAboveLands = false,
    };
}
