#pragma once

#include "card_views/card_pictures.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "gui/toolkit_fixture.h"
#include "preferences/preferences.h"

#include <variant>

// A toolkit with the cards of the practice world.
struct CardsTest : ToolkitTest {
    static constexpr int QueueWarden = 1001, Gull = 1005, Cartographer = 1008, Dragon = 1015,
                         Goat = 1016, Swamp = 1027, Forest = 1029, PettyCash = 2012,
                         SplitCard = 2016, Pigeon = 2021, Booster = 9001;
    static constexpr int Reprint = 100'000; // of the warden

    CardsTest() : ToolkitTest(800, 600)
    {
        LoadCardSetInfo();
        LoadAbilityDefs();
        LoadCTypes();
        FreeLater(LoadCardData());
        AddExtraCardData();
        CurGfxDevice->SetTextureCacheAttributes(40 << 20);
        PrepareCardDrawing();
    }

    using Values = std::vector<std::pair<uint32_t, std::variant<int, std::string>>>;

    // A copy of a practice card with some changes; for id 0 nothing but these.
    static AttrList Card(int card_id, const Values& values = {})
    {
        AttrList card = CloneAttributeList(FindCardByTextureNumber(card_id));
        for (const auto& [id, value] : values)
            std::visit([&, id = id](const auto& it) { SetAttrValue(id, it, card); }, value);
        return card;
    }

    // Redraws as the main loop does until it would sleep, and counts the passes.
    static int RedrawUntilDone()
    {
        int passes = 0;
        while (passes < 100 && GUIRedrawWindows())
            ++passes;
        return passes;
    }
};
