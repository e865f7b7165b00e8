#include "base/random_numbers.h"
#include "card_views/card_fixture.h"
#include "card_views/card_frames.h"
#include "card_views/card_window.h"
#include "gui/backdrop_window.h"
#include "gui/buttons.h"
#include "gui/number_gadget.h"
#include "gui/string_gadget.h"
#include "session/test_player.h"

#include <gmock/gmock.h>

#include <set>

namespace {

struct CardWindowTest : CardsTest {
    CardWindowTest() { Root->AddChild(new GUIBackdropWindow(0, 0, 800, 600, 90, 90, 90)); }

    template <class Window = CardWindow>
    Window* Show(const AttrList& card, int size)
    {
        auto* const window = new Window;
        window->SetCardAttributes(card);
        window->SetCSize(size, false);
        Root->AddChildToHead(window);
        window->RedrawRegion();
        return window;
    }

    static std::tuple<int, int, int, int> Place(const GUIObject* object)
    {
        return {object->X, object->Y, object->Width, object->Height};
    }

    static Bytes Screen()
    {
        Need_Redraw = true;
        RedrawUntilDone();
        return CurGfxDevice->ScreenCapture()->RGBData;
    }

    // An action for each of these, which says whether the player may hide it.
    static void Offer(AttrList& card, std::initializer_list<int> hidden)
    {
        uint32_t id = ATTR_ACTION;
        for (const int mark : hidden)
            SetAttrValue(id++, MKALIST({{ATTR_ACTION_HIDDEN, mark}}), card);
    }
};

TEST_F(CardWindowTest, Sizes)
{
    CardWindow* const card = Show(Card(Goat), 99);
    EXPECT_EQ(Place(card), std::tuple(0, 0, 300, 428));
    card->MinCSize = 3;
    card->SetCardAttributes(Card(Goat, {{ATTR_TAPPED, 1}}));
    card->SetCSize(2, false);
    EXPECT_EQ(Place(card), std::tuple(0, 0, 140, 98));
    card->SetCSize(2, true);
    EXPECT_EQ(Place(card), std::tuple(0, 0, 98, 140));
}

TEST_F(CardWindowTest, ASplitCardHasTwoHalves)
{
    CardWindow* const card = Show(Card(SplitCard, {{ATTR_THING_ID, 40}}), 7);
    EXPECT_EQ(Place(card->SecondHalf), std::tuple(12, 12, 276, 196));
    EXPECT_EQ(Place(card->FirstHalf), std::tuple(12, 220, 276, 196));
    EXPECT_EQ(std::tuple(card->ThingID, card->FirstHalf->ThingID), std::tuple(40, SplitCard + 1));

    card->SetCardAttributes(NoAttributes);
    EXPECT_TRUE(card->Children().empty());
    EXPECT_EQ(GetAttrValue(ATTR_CARD_ID, 0, card->CardAttributes), SplitCard);
    card->SetCardAttributes(card->CardAttributes);
    EXPECT_EQ(card->Children().size(), 2u);

    card->SetCardAttributes(Card(SplitCard, {{ATTR_SPLIT_LEFT, SplitCard}, {ATTR_SPLIT_RIGHT, 5}}));
    EXPECT_FALSE(card->FirstHalf->FirstHalf) << "a half that names its own card";
    EXPECT_TRUE(IsFaceDown(card->SecondHalf->CardAttributes));
}

TEST_F(CardWindowTest, ActionsAndTargets)
{
    CardWindow* const card = Show(Card(Goat, {{ATTR_THING_ID, 40}}), 1);
    EXPECT_EQ(card->FirstAction(), -1);
    Offer(card->CardAttributes, {1, 0, 0});
    EXPECT_EQ(std::pair(card->NActions(), card->FirstAction()), std::pair(2, int(ATTR_ACTION + 1)));
    GlobalPrefs.AutoYields = ~0x10u;
    EXPECT_EQ(std::pair(card->NActions(), card->FirstAction()), std::pair(3, int(ATTR_ACTION)));

    const int second = ATTR_TARGET + 1;
    EXPECT_EQ(card->Targetable(MKALIST({{ATTR_TARGET, 9}, {second, 40}})), second);
    EXPECT_EQ(card->Targetable(MKALIST({{ATTR_TARGET, -1}, {second, 40}})), -1);
    EXPECT_EQ(card->Targetable(NoAttributes), -1);
}

TEST_F(CardWindowTest, HalvesShareTheActionsOfAPlayableCard)
{
    struct Playable : CardWindow {
        bool Stacked = false;
        int GUIObjectType(int, int) override { return PlayableCardType; }
        CardWindow* MakeNewCardWindow() override { return new Playable; }
        bool IsInStackedZone() const override { return Stacked; }
    };
    CardWindow* const plain = Show(Card(SplitCard), 3);
    CardWindow* const playable = Show<Playable>(Card(SplitCard), 3);
    for (CardWindow* card : {plain, playable}) {
        Offer(card->CardAttributes, {0});
        Offer(card->FirstHalf->CardAttributes, {0, 0});
        Offer(card->SecondHalf->CardAttributes, {0, 0, 0, 0});
    }
    EXPECT_EQ(plain->FirstHalf->NActions(), 2);
    EXPECT_EQ(playable->FirstHalf->NActions(), 3);
    static_cast<Playable&>(*playable->FirstHalf).Stacked = true;
    EXPECT_EQ(playable->FirstHalf->NActions(), 7);
}

TEST_F(CardWindowTest, TheDamageGadgetStaysOnItsCard)
{
    CardWindow* const card = Show(Card(Goat, {{ATTR_TAPPED, 1}}), 5);
    auto* const gadget = new GUINumberGadget(0, 0, 1, 3, 0);
    card->MakeDamageAssignmentButton(gadget);
    const int width = gadget->Field->Width + gadget->Up->Width, height = gadget->Field->Height;
    EXPECT_EQ(std::pair(gadget->X, gadget->Y), std::pair(128, 180 - height));
    card->SetCSize(5, true);
    EXPECT_EQ(std::pair(gadget->X, gadget->Y), std::pair(180 - width, 154 - height));
    card->SetCSize(0, true);
    EXPECT_EQ(gadget->X, 0);
}

TEST_F(CardWindowTest, Frames)
{
    const auto Land = [](const char* text) {
        return Values{{ATTR_NAME_TOKEN, 1}, {ATTR_RULES_TEXT, text}};
    };
    const std::tuple<int, Values, const char*> cases[] = {
        {Goat, {}, "frames/gfrm.tga"},
        {Goat, {{ATTR_COLOR, 0}}, "frames/afrm.tga"},
        {Dragon | FOIL_CARD, {{ATTR_COLOR, COLOR_RED | COLOR_WHITE}}, "frames/zffl.tga"},
        {Pigeon, {{ATTR_COLOR, 0}}, "frames/token17.tga"},
        {Pigeon, {{ATTR_COLOR, COLOR_RED | COLOR_WHITE}}, "frames/token08.tga"},
        {Pigeon, {{ATTR_COLOR, 7}, {ATTR_CARD_NAME, ""}}, "frames/afrm.tga"},
        {Forest | FOIL_CARD, {}, "frames/lgblffl.tga"},
        {Forest, {{ATTR_COLOR, COLOR_BLUE}}, "frames/ufrm.tga"},
        {Forest, Land("{T}: {U}. Be Good."), "frames/lsuslfrm.tga"},
        {Forest, Land("{B} or {R}"), "frames/lbrmlfrm.tga"},
        {Forest, Land("{BG}"), "frames/lsbslfrm.tga"},
        {Forest, Land("{W}{U}{B}"), "frames/lzblfrm.tga"},
        {Forest, Land("Rest."), "frames/lzblfrm.tga"},
        {0, {{ATTR_CARD_ID, Goat}}, "cards/cardback.tga"},
        {0, {{ATTR_ZONE, ZONE_STACK}}, "frames/combat.tga"},
        {Swamp, {}, "special.tga"},
        {Swamp, {{ATTR_CARD_ID, Swamp | FOIL_CARD}}, "frames/lbblffl.tga"},
    };
    CardNameTokenFrameTable = {{"special.tga", TOKEN_SWAMP, false}};
    for (const auto& [id, values, name] : cases)
        EXPECT_EQ(ChooseFrame(Card(id, values)).Name, name);
}

// A server can ask for any of them, and a missing frame ends the program.
TEST_F(CardWindowTest, EveryPictureThatACardCanAskForIsThere)
{
    std::set<std::string> frames = {ChooseFrame(Card(0, {{ATTR_ZONE, ZONE_STACK}})).Name};
    for (int colours = 0; colours < 32; ++colours) {
        std::string mana = "{";
        for (int bit = 0; bit < 5; ++bit)
            mana += colours >> bit & 1 ? "BUGRW"[bit] : ' ';
        for (const int foil : {0, FOIL_CARD}) {
            for (const int id : {Goat, Pigeon})
                frames.insert(
                    ChooseFrame(Card(id, {{ATTR_CARD_ID, foil}, {ATTR_COLOR, colours}})).Name);
            for (const int name :
                 {1, TOKEN_SWAMP, TOKEN_ISLAND, TOKEN_FOREST, TOKEN_MOUNTAIN, TOKEN_PLAINS}) {
                const Values land = {
                    {ATTR_CARD_ID, foil}, {ATTR_NAME_TOKEN, name}, {ATTR_RULES_TEXT, mana}};
                frames.insert(ChooseFrame(Card(Forest, land)).Name);
            }
        }
        frames.emplace(ChooseEffectFrame(colours).Name);
    }
    EXPECT_EQ(frames.size(), 2 * 23 + 16 + 7 + 1u); // plain and foil, tokens, effects, combat

    std::vector<const TextureMap*> pictures = {CurGfxDevice->LoadTexture(CardBackName)};
    for (const std::string& name : frames)
        pictures.push_back(CurGfxDevice->LoadTexture(name));
    for (const uint32_t kind : {ATTR_BLUE_COUNTERS, ATTR_PLUS_ONE_COUNTERS, 0u})
        pictures.push_back(GetCounterPicture(kind));
    for (const int height : {7, 9, 11, 14, 17}) {
        pictures.push_back(GetFlashbackIcon(height));
        for (const SetNameStruct& set : SetNameArray) {
            for (const int rarity : {RARITY_COMMON, RARITY_UNCOMMON, RARITY_RARE}) {
                const AttrList card = Card(0, {{ATTR_SET_CODE, set.Code}, {ATTR_RARITY, rarity}});
                pictures.push_back(GetSetSymbol(card, {0, 0, 196, height * 16}));
                ASSERT_TRUE(pictures.back());
                EXPECT_EQ(pictures.back()->Height, height);
            }
        }
    }
    for (const TextureMap* picture : pictures)
        EXPECT_FALSE(picture->Attributes & TexturePlaceholder) << picture->OrigPathName;
}

TEST_F(CardWindowTest, NamesFromOutsideLeadToNoOtherFile)
{
    for (const char* code : {"", "FOUR", "a/b", "..", "G T", "\xE4", "XY"})
        EXPECT_FALSE(GetSetSymbol(Card(0, {{ATTR_SET_CODE, code}}), {0, 0, 196, 280})) << code;
    EXPECT_EQ(CardPictureName(Card(Goat), 100'123), "cardpics/new/00123.png");
    EXPECT_EQ(CardPictureName(Card(Goat), FOIL_CARD + 42), "cardpics/new/00042.png");
    EXPECT_EQ(CardPictureName(Card(Booster), 99'999'999), "cardpics/objects/99999999.tga");
    for (const int id : {-1, 100'000'000})
        EXPECT_EQ(CardPictureName(Card(Booster), id), "cards/cardback.tga");
}

TEST_F(CardWindowTest, PicturesWaitTheirTurn)
{
    for (int id = 1; id <= 6; ++id)
        Show(Card(Goat, {{ATTR_CARD_ID, id}}), 1)->X = 60 * id;
    Show(Card(0, {{ATTR_EFFECT_CARD, 7}, {ATTR_EFFECT_TEXT, "Fog."}}), 1);
    for (const int tapped : {0, 1})
        Show(Card(Goat, {{ATTR_CARD_ID, 8}, {ATTR_TAPPED, tapped}}), 1)->Y = Root->Height;
    Root->RedrawRegion();
    EXPECT_EQ(RedrawUntilDone(), 3);
    EXPECT_TRUE(FindTexture("00007.png"));
    EXPECT_FALSE(FindTexture("00008.png")) << "it is out of sight";

    MouseOwner = Root;
    EXPECT_TRUE(LoadTextureQueued("cardpics/new/00009.png"));
    EXPECT_FALSE(LoadTextureQueued("cardpics/new/00010.png"));
    EXPECT_TRUE(LoadTextureQueued("cardpics/new/00001.png"));
}

TEST_F(CardWindowTest, AMissingPictureIsAskedForOnceAndLeavesTheBoxEmpty)
{
    static int asked = 0;
    notgahook = [](TextureMap*) { ++asked; };
    CardWindow* const card = Show(Card(Goat, {{ATTR_CARD_ID, 0}}), 5);
    const Bytes without_picture = Screen();
    card->SetCardAttributes(Card(Goat, {{ATTR_CARD_ID, 77'777}}));
    EXPECT_TRUE(Screen() == without_picture);
    EXPECT_TRUE(Screen() == without_picture);
    EXPECT_EQ(asked, 1);
}

TEST_F(CardWindowTest, AnOldWindowFollowsThePreferences)
{
    using Prefs = RestorablePrefs;
    const std::tuple<int32_t Prefs::*, int, int> changes[] = {
        {&Prefs::ShowFlavorText, Goat, 5},
        {&Prefs::ShowOracleText, Cartographer, 5},
        {&Prefs::UseAbbreviations, Cartographer, 3},
        {&Prefs::ShadeKeywords, Goat, 5},
    };
    for (const auto& [preference, id, size] : changes) {
        const AttrList shown = Card(id, {{ATTR_HAS_CREATURE_TYPES, 0}, {ATTR_SPELL_TYPE, 0}});
        CardWindow* const card = Show(shown, size);
        card->CardFlags = CWF_DETAIL_VIEW;
        const Bytes before = Screen();
        GlobalPrefs.*preference ^= 1;
        const Bytes after = Screen();
        EXPECT_FALSE(after == before) << id;
        card->SetCardAttributes(shown);
        EXPECT_TRUE(Screen() == after) << id;
        GlobalPrefs.*preference ^= 1;
        Destroy(card);
    }
}

TEST_F(CardWindowTest, ACardOverAnEdgeShowsThePartThatIsInside)
{
    for (const uint32_t flags : {0u, uint32_t(CWF_TRANSLUCENT), uint32_t(CWF_SPLIT_HALF)}) {
        CardWindow* const card = Show(Card(Dragon, {{ATTR_TAPPED, 1}}), 5);
        card->CardFlags = flags;
        constexpr int cut = 70, row = 800 * 3;
        const Bytes whole = Screen();
        card->X = card->Y = -cut;
        const Bytes hanging = Screen();
        for (int y = 0; y < card->Height - cut; ++y) {
            const auto line = hanging.begin() + y * row;
            ASSERT_TRUE(
                std::equal(line, line + card->Width * 3, whole.begin() + (y + cut) * row + cut * 3))
                << flags << " " << y;
        }
        Destroy(card);
    }
}

TEST_F(CardWindowTest, TheTestPlayerSeesNoCards)
{
    const Bytes empty = Screen();
    Show(Card(Goat), 5);
    Autobot = std::make_unique<RobotInfo>();
    EXPECT_TRUE(Screen() == empty);
}

TEST_F(CardWindowTest, AnyValuesCanBeDrawn)
{
    constexpr uint32_t numbers[] = {
        ATTR_CARD_ID,
        ATTR_COLOR,
        ATTR_LAND,
        ATTR_TOKEN,
        ATTR_NAME_TOKEN,
        ATTR_ZONE,
        ATTR_DIGITAL_OBJECT,
        ATTR_EFFECT_CARD,
        ATTR_TAPPED,
        ATTR_SPLIT_CARD,
        ATTR_SPLIT_LEFT,
        ATTR_SPLIT_RIGHT,
        ATTR_CHOSEN_COLOR,
        ATTR_X_VALUE,
        ATTR_ATTACKING,
        ATTR_IS_BLOCKING,
        ATTR_HAS_CREATURE_TYPES,
        ATTR_CREATURE_TYPE,
        ATTR_SPELL_TYPE,
        ATTR_HASTE,
        ATTR_SUMMONING_SICK,
        ATTR_POWER,
        ATTR_TOUGHNESS,
        ATTR_DAMAGE,
        ATTR_DAMAGE_ASSIGNED,
        ATTR_FLASHBACK,
        ATTR_AVAILABLE,
        ATTR_RARITY,
        ATTR_SHOWN_UNDER,
        ATTR_EXTRA_HIGHLIGHT,
        ATTR_PROTECTION,
        ATTR_MORE_PROTECTION,
        ATTR_PREVENT_DAMAGE,
        ATTR_DAMAGE_MULTIPLIER,
        ATTR_CHOSEN_CARD,
        ATTR_CHOSEN_LAND_TYPE,
        ATTR_CHOSEN_CREATURE_TYPE,
        ATTR_LANDWALK,
        ATTR_COLOR_CHANGE,
        ATTR_LAND_TYPE_CHANGE,
        ATTR_FORMER_CARD,
        ATTR_REGENERATION_SHIELDS};
    constexpr uint32_t texts[] = {ATTR_CARD_NAME,   ATTR_MANA_COST,  ATTR_PT_TEXT,
                                  ATTR_SET_CODE,    ATTR_ARTIST,     ATTR_RULES_TEXT,
                                  ATTR_ORACLE_TEXT, ATTR_SHORT_TEXT, ATTR_TEXT_OVERRIDE,
                                  ATTR_EFFECT_TEXT, ATTR_FLAVOR_TEXT};
    const auto Number = [] {
        const int edges[] = {INT_MIN, INT_MAX, -1, 0, 1, SplitCard, 0x0400, RangeRand(-99, 99)};
        return edges[RangeRand(std::size(edges))];
    };
    const auto Text = [] {
        const char* const pieces[] = {"red ", "Swamps", "Fear", "@",    "@s", "{", "}",
                                      "%s",   "[",      "\n",   "\1\1", "GT", "/", " "};
        const size_t length = RangeRand(60) ? RangeRand(30) : 20'000;
        std::string text;
        while (text.size() < length)
            if (RangeRand(8))
                text += pieces[RangeRand(std::size(pieces))];
            else
                text += char(RangeRand(256));
        return text;
    };

    Randomize(16);
    GlobalPrefs.ShadeKeywords = GlobalPrefs.UseAbbreviations = 1;
    const AttrList base = Card(Goat);
    for (int round = 0; round < 300; ++round) {
        const KeepDestroyed keep;
        AttrList card;
        for (const uint32_t id : numbers)
            if (RangeRand(4) == 0)
                SetAttrValue(id, Number(), card);
        for (const uint32_t id : texts)
            if (RangeRand(2) == 0)
                SetAttrValue(id, Text(), card);
        SetAttrValue(ATTR_COUNTERS, MKALIST({{ATTR_BLUE_COUNTERS, Number()}}), card);
        GlobalPrefs.AllowTinyCardFont = GlobalPrefs.ShowOracleText = RangeRand(2);

        CardWindow* const window = Show(round ? card : NoAttributes, RangeRand(NCardSizes));
        if (round % 10 == 0) {
            window->Width = RangeRand(500);
            window->Height = RangeRand(3) ? RangeRand(500) : 2;
            window->LayoutChildren();
        }
        window->BaseAttributes = &base;
        window->CardFlags = RangeRand(CWF_NO_HELP);
        window->ShadowDepth = 3;
        ASSERT_LT(RedrawUntilDone(), 4) << round;
        window->DoButtonEvent(ButtonEventType::LeftPress, 50, window->Height * 3 / 4, 0);
        window->HelpText();
        Destroy(window);
    }
}

} // namespace
