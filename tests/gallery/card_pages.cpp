#include "gallery/card_pages.h"

#include "base/files.h"
#include "base/random_numbers.h"
#include "card_views/card_pictures.h"
#include "card_views/card_popup.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/default_textures.h"
#include "gui/number_gadget.h"
#include "gui/scroll_bar.h"
#include "gui/toolkit_messages.h"
#include "preferences/preferences.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int queue_warden = 1001, registrar = 1003, gull = 1005, cartographer = 1008,
              final_notice = 1010, fireworks = 1014, dragon = 1015, goat = 1016, gardener = 1019,
              forest = 1029, customs_house = 1030, zoning_dispute = 2001, sign_here = 2016,
              pigeon = 2021, booster = 9001;

using Values = std::initializer_list<std::pair<uint32_t, int>>;

AttrList Card(int card_id, Values values = {})
{
    AttrList card = CloneAttributeList(FindCardByTextureNumber(card_id));
    for (const auto& [id, value] : values)
        SetAttrValue(id, value, card);
    return card;
}

AttrList Effect(Values values)
{
    AttrList effect = MKALIST(values);
    SetAttrValue(ATTR_EFFECT_TEXT, "Target creature gets +1/+0 until end of turn.", effect);
    return effect;
}

AttrList With(uint32_t id, AttrList&& sub_list, AttrList card)
{
    SetAttrValue(id, std::move(sub_list), card);
    return card;
}

// Cards in rows, with a scroll bar where the page is too small for them.
class CardSheet : public GUIObject {
public:
    explicit CardSheet(GUIObject& page) : GUIObject(0, 0, page.Width, page.Height)
    {
        page.AddChild(this);
    }

    // As in a duel, it knows what was printed on it.
    CardWindow*
    Add(const AttrList& card, int size, uint32_t flags = 0, CardWindow* window = nullptr)
    {
        window = window ? window : new CardWindow;
        window->SetCardAttributes(card);
        window->BaseAttributes = &FindCardByTextureNumber(GetAttrValue(ATTR_CARD_ID, 0, card));
        window->CardFlags = flags;
        window->ShadowDepth = 3;
        window->SetCSize(size, false);
        AddChild(window);
        cards_.push_back(window);
        LayoutChildren();
        return window;
    }

    void LayoutChildren() override
    {
        constexpr int gap = 8;
        Width = Parent->Width;
        Height = Parent->Height;
        int x = gap, y = gap;
        bottom_ = 0;
        for (CardWindow* card : cards_) {
            if (x + card->Width + gap > Width - bar_->Width) {
                x = gap;
                y = bottom_;
            }
            card->X = x;
            card->Y = y - scrolled_;
            x += card->Width + gap;
            bottom_ = std::max(bottom_, y + card->Height + gap);
        }
        bar_->X = Width - bar_->Width;
        bar_->Height = Height;
        bottom_ > Height || scrolled_ ? bar_->Enable() : bar_->Disable();
        GUIObject::LayoutChildren();
        Redraw();
    }

    void Draw(int x, int y) override
    {
        constexpr int stripe = 40; // to be seen through translucent cards
        CurGfxDevice->ClearScreen(58, 84, 70);
        for (int top = 0; top < Height; top += 2 * stripe)
            CurGfxDevice->DarkenRect25Percent(0, top, Width, stripe);
        GUIObject::Draw(x, y);
    }

    int TotalVerticalElements() const override { return bottom_; }
    int NDisplayedVerticalElements() const override { return Height; }
    int FirstDisplayedVerticalElement() const override { return scrolled_; }

protected:
    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code != MessageShowFromRow)
            return false;
        scrolled_ = int(message.P1);
        LayoutChildren();
        return true;
    }

private:
    std::vector<CardWindow*> cards_;
    int bottom_ = 0, scrolled_ = 0;
    GUIScrollBar* const bar_ =
        new GUIScrollBar(0, 0, DefaultUpArrowTexture->Width, Height, ScrollBarType::Vertical, this);
};

// The card of a player who has switched some preferences on.
class CardWithPreferences : public CardWindow {
public:
    using Switches = std::vector<int32_t RestorablePrefs::*>;
    explicit CardWithPreferences(Switches on) : on_(std::move(on)) {}

    void Draw(int x, int y) override
    {
        GlobalPrefs.SaveSettings();
        for (const auto preference : on_)
            GlobalPrefs.*preference = 1;
        CardWindow::Draw(x, y);
        GlobalPrefs.RestoreSettings();
    }

private:
    const Switches on_;
};

void AddStates(CardSheet& sheet, int size)
{
    const auto Counters = [](Values kinds) {
        return With(ATTR_COUNTERS, MKALIST(kinds), Card(goat));
    };
    const auto Action = [] { return MKALIST({{ATTR_ACTION_CAST, 1}}); };
    constexpr uint32_t other_counters = ATTR_PLUS_ONE_COUNTERS + 1;
    const AttrList cards[] = {
        Counters({{ATTR_BLUE_COUNTERS, 2}, {ATTR_PLUS_ONE_COUNTERS, 3}, {other_counters, 1}}),
        Counters({{ATTR_PLUS_ONE_COUNTERS, 31}}),
        Card(dragon, {{ATTR_DAMAGE, 3}, {ATTR_DAMAGE_ASSIGNED, 2}}),
        Card(fireworks, {{ATTR_X_VALUE, 4}}),
        Card(gull, {{ATTR_CHOSEN_COLOR, COLOR_RED}}),
        Card(goat, {{ATTR_ATTACKING, 1}, {ATTR_IS_BLOCKING, 1}}),
        Card(registrar, {{ATTR_IS_BLOCKING, 1}}),
        Card(goat, {{ATTR_SUMMONING_SICK, 1}}),
        Card(final_notice, {{ATTR_FLASHBACK, 1}}),
        Card(goat, {{ATTR_FLYING, 1}, {ATTR_PROTECTION, COLOR_RED}, {ATTR_PREVENT_DAMAGE, 2}}),
        Card(final_notice, {{ATTR_COLOR_CHANGE, COLOR_GREEN << 8 | COLOR_BLACK}}),
        Card(zoning_dispute, {{ATTR_LAND_TYPE_CHANGE, 0x0400}}),
        Card(goat, {{ATTR_EXTRA_HIGHLIGHT, 1}}),
        With(ATTR_ACTION, Action(), Card(gull)),
        With(ATTR_ACTION, Action(), With(ATTR_ACTION + 1, Action(), Card(gull))),
        Card(gull, {{ATTR_AVAILABLE, 0}}),
        MKALIST({{ATTR_ZONE, ZONE_STACK}}),
        With(
            ATTR_ACTION, Action(),
            Effect(
                {{ATTR_EFFECT_CARD, registrar},
                 {ATTR_COLOR, COLOR_WHITE},
                 {ATTR_ZONE, ZONE_SHIELDS},
                 {ATTR_X_VALUE, 2}})),
    };
    for (const AttrList& card : cards)
        sheet.Add(card, size);
    for (const uint32_t flag :
         {CWF_GREEN_FRAME, CWF_YELLOW_FRAME, CWF_BLUE_NAME, CWF_DIMMED, CWF_TRANSLUCENT})
        sheet.Add(Card(gardener), size, flag);
    sheet.Add(Card(gardener, {{ATTR_POWER, 4}, {ATTR_TOUGHNESS, 4}}), size, CWF_NUMERIC_PT);
    sheet.Add(Card(booster), size, CWF_GREEN_FRAME);
    sheet.Add(Card(goat), size)->MakeDamageAssignmentButton(new GUINumberGadget(0, 0, 2, 5, 0));
    sheet.Add(Card(goat, {{ATTR_TAPPED, 1}}), size)->SetCSize(size, true);
    sheet.Add(Card(goat, {{ATTR_TAPPED, 1}}), size, CWF_TRANSLUCENT);
}

} // namespace

void PrepareCards()
{
    if (CardData.empty()) {
        LoadCardSetInfo();
        LoadAbilityDefs();
        LoadCTypes();
        FreeLater(LoadCardData());
        AddExtraCardData();
    }
    constexpr size_t as_the_client = 40 << 20;
    CurGfxDevice->SetTextureCacheAttributes(as_the_client);
    Randomize(1); // counters lie where they lay last time
    PrepareCardDrawing();
}

void FillWithCardSizes(GUIObject& page)
{
    auto* const sheet = new CardSheet(page);
    const AttrList cards[] = {
        Card(queue_warden),
        Card(dragon | FOIL_CARD),
        Card(forest),
        Card(customs_house),
        Card(pigeon),
        Card(sign_here),
        Card(booster),
        Effect({{ATTR_EFFECT_CARD, dragon}, {ATTR_COLOR, COLOR_RED}}),
        {},
        Card(goat, {{ATTR_TAPPED, 1}}),
    };
    for (const AttrList& card : cards)
        for (int size = NCardSizes - 1; size >= 0; --size)
            sheet->Add(card, size);
}

void FillWithCardStates(GUIObject& page)
{
    auto* const sheet = new CardSheet(page);
    AddStates(*sheet, 4);
    AddStates(*sheet, 1);
    for (const int x : {-90, page.Width - 120}) {
        auto* const hanging =
            new CardWindow(x, page.Height - 90, 0, 0, Card(dragon, {{ATTR_TAPPED, 1}}));
        hanging->SetCSize(4, false);
        page.AddChildToHead(hanging);
    }
}

void FillWithLongTexts(GUIObject& page)
{
    using Prefs = RestorablePrefs;
    auto* const sheet = new CardSheet(page);
    const CardWithPreferences::Switches players[] = {
        {},
        {&Prefs::UseAbbreviations},
        {&Prefs::AllowTinyCardFont},
        {&Prefs::ShowOracleText},
    };
    for (const int size : {5, 4, 3})
        for (const auto& switches : players)
            sheet->Add(Card(cartographer), size, 0, new CardWithPreferences(switches));
    sheet->Add(
        Card(queue_warden), 4, CWF_DETAIL_VIEW, new CardWithPreferences({&Prefs::ShadeKeywords}));
}

void FillWithAllCards(GUIObject& page)
{
    auto* const sheet = new CardSheet(page);
    for (const auto& card : CardData)
        sheet->Add(*card, 5);
}

void FillWithGermanCards(GUIObject& page)
{
    const std::string file = "local/German/cards.dat";
    static CardRecords german = OrFail(ReadCards(file, ReadRequiredFile(file)));
    std::swap(LocalizedCardData, german);
    auto* const sheet = new CardSheet(page);
    for (const auto& card : CardData)
        if (!FindLocalizedCard(GetAttrValue(ATTR_CARD_ID, 0, *card)).empty())
            sheet->Add(*card, 5);
    std::swap(LocalizedCardData, german);
}

void FillWithCardPopups(GUIObject& page)
{
    auto* const large_view = new CardWindow(8, 8, 0, 0);
    large_view->SetCSize(LargeCardSize, true);
    page.AddChild(large_view);
    const auto AddPopup = [&](Area place, const char* title, size_t cards) {
        auto* const popup =
            new CardPopupWindow(place.X, place.Y, place.Width, place.Height, title, large_view);
        for (size_t i = 0; i < cards; ++i)
            popup->AddCard(GetAttrValue(ATTR_CARD_ID, 0, *CardData[i * i % CardData.size()]));
        page.AddChild(popup);
    };
    AddPopup({8, 300, 120, 160}, "Wen reveals", 1);
    AddPopup({212, 8, 442, 394}, "New cards", 15);
    AddPopup({666, 8, 320, 394}, "Draft Picks Window", 75);
    AddPopup({212, 414, 774, 270}, "Prizes", 3);
}
