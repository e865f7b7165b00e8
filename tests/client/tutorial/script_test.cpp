#include "build_folders.h"
#include "client/duel/question.h"
#include "client/tutorial/script_state.h"
#include "damaged.h"

#include <gmock/gmock.h>

#include <climits>
#include <fstream>

using testing::ElementsAre;
using enum InputVerdict;

namespace {

constexpr int forest = 20, goat = 21;

SExpr Parsed(std::string_view text)
{
    return OrFail(ParseSExpr(text));
}

// Notes what a script does.
struct Rehearsal final : ScriptStage {
    explicit Rehearsal(const std::string& commands) : Rehearsal(Parsed("(" + commands + ")")) {}
    explicit Rehearsal(SExpr script) : Script(std::move(script), 2, *this)
    {
        Script.NextScriptCommand();
    }

    std::vector<std::string> Calls() { return std::exchange(calls, {}); }

    void SendStep() override { calls.push_back("step"); }
    void ShowPopup(const PopupContent& content) override { calls.push_back(content.Text); }
    void HidePopup() override {}
    Result<Done> ApplyPreferences(const std::string&) override { return Done(); }
    void ShowGraveyard(int seat, bool) override { calls.push_back(std::to_string(seat)); }
    void PlaySound(const std::string& file) override { calls.push_back(file); }
    void ScriptHasRun() override {}
    void EndTutorial() override { calls.push_back("end"); }
    int ActivePlayer() const override { return active; }
    std::optional<int> ThingOf(const NamedCard& card) const override
    {
        return (card.Name == "Forest" ? forest : goat) + 10 * card.Index;
    }

    std::vector<std::string> calls;
    int active = 0;
    ScriptState Script;
};

TEST(ScriptCommandsTest, AWrongCommandSaysWhy)
{
    const std::pair<const char*, const char*> cases[] = {
        {"()", "tried to ParseScriptExpression on empty or finished script"},
        {R"(("STEP1"))", "command STEP1 not an atom?!?!?!?"},
        {"(Dance)", "unknown command Dance"},
        {"(WAITFORCTRLCLICK)", "unknown command WAITFORCTRLCLICK"},
        {"(PLAYUNTIL)", ""},
        {"(PLAYUNTIL 3)", "no arg for playuntil"},
        {"(PLAYUNTIL lunch)", "PLAYUNTIL - unknown step lunch"},
        {"(PLAYUNTIL main1 2)", "unknown player 2 for PLAYUNTIL"},
        {"(POPUPDIALOG bare)", ""},
        {R"((POPUPDIALOG "a" "b" 1 1))", "no 4 arg for POPUPDIALOG"},
        {R"((POPUPDIALOG "a" "../b.png"))", R"(a script may not open "../b.png")"},
        {R"((PLAYSOUND "/etc/b.wav"))", R"(a script may not open "/etc/b.wav")"},
        {"(SETPREFS bare)", "Invalid arg for SetPrefs"},
        {R"((WAITFORCLICK "stack"))", "WAITFORCLICK: stack is invalid"},
        {R"((WAITFORCLICK "a" "%s"))", "WAITFORCLICK: unknown area %s"},
        {R"((WAITFORCLICK "a" "prompt"))", "WAITFORCLICK: unknown message for prompt area: a"},
        {R"((WAITFORCLICKMENU "a" "Prompt" 1 1))", "Prompt is not a cardzone"},
        {R"((WAITFORCLICKMENU "a" "hand0" 1))", ""},
        {R"((WAITFORTARGETING "a" "hand0" 1 "b"))", "WAITFORTARGET: expecting zone for arg5"},
        {R"((POINTTO "a"))", "POINTTO: unknown area a"},
        {R"((POINTTO1 "a" "b" 1))", "POINTTO: b is not a cardzone"},
        {R"((POINTTOCC "a" "b" 1))", "POINTTO: expecting zone for arg2"},
        {R"((POPUPQUERY "a" ("b") ("c") (1)))", "POPUPQUERY: expected string for response 2"},
    };
    for (const auto& [text, reason] : cases) {
        const ScriptCommand command = ReadScriptCommand(Parsed(text), 2);
        const auto* const failure = std::get_if<ScriptCommand::Failure>(&command.Does);
        ASSERT_TRUE(failure) << text;
        EXPECT_EQ(failure->Reason, reason) << text;
    }
}

TEST(ScriptCommandsTest, PreferencesAreHeldToTheirRanges)
{
    const std::string file = "HandSize=99\nPlayerInGameSize=-3\nOpponentStacking=7\n";
    Result<ScriptPrefs> prefs =
        ReadScriptPrefs("a.cfg", Bytes(file.begin(), file.end()), {.Background = "felt01"});
    ASSERT_TRUE(prefs);
    EXPECT_EQ(prefs->HandSize, 7);
    EXPECT_EQ(prefs->Own.CardSize, 0);
    EXPECT_EQ(prefs->Opponents.LandArrangement, PrefVars::Vertical);
    EXPECT_EQ(prefs->Background, "felt01");
    EXPECT_EQ(prefs->MyTurnStops, 0x764u);
}

TEST(ScriptStateTest, AsksForStepsUntilTheGameIsThere)
{
    struct Element {
        int Turn, Step, Active = 0;
    };
    const struct {
        const char* Command;
        std::vector<Element> Elements; // the last ends the wait
    } cases[] = {
        {"(step 3)", {{1, 0}, {1, 2}, {1, 3}}},
        {"(STEP 0)", {{1, 0}}},
        {"(NEXTTURN)", {{0, 9}, {1, 0}}},
        {"(PLAYUNTIL turn 5)", {{7, 0}}},
        {"(PLAYUNTIL combat)", {{0, 2}, {0, 5}}},
        {R"((PLAYUNTIL "main1" 1))", {{0, 9, 0}, {1, 3, 1}, {1, 10, 1}}},
    };
    for (const auto& [command, elements] : cases) {
        Rehearsal rehearsal(command + std::string(R"((POPUPDIALOG "there"))"));
        for (const Element& element : elements) {
            EXPECT_THAT(rehearsal.Calls(), ElementsAre("step")) << command;
            rehearsal.active = element.Active;
            rehearsal.Script.HandleScriptedGameStep(element.Turn, element.Step);
        }
        EXPECT_THAT(rehearsal.Calls(), ElementsAre("there")) << command;
    }
}

TEST(ScriptStateTest, OnlyTheAwaitedInputCounts)
{
    using enum TableInput::Kind;
    constexpr const char *click = R"((WAITFORCLICK "Forest" "hand0" 0))",
                         *menu = R"((WAITFORCLICKMENU "Forest" "pinplay" 1 2))",
                         *aim = R"((WAITFORTARGETING "Forest" "hand0" 1 "Goat" "oinplay" 2))",
                         *face = R"((WAITFORTARGETING "Forest" "hand0" 1 "Opponent"))",
                         *life = R"((WAITFORCLICK "olifetotal"))",
                         *yes = R"((WAITFORCLICK "YES" "prompt"))";
    const struct {
        const char* Command;
        TableInput Input;
        InputVerdict Verdict;
    } cases[] = {
        {click, {CardClick, forest}, Taken},        {click, {DropToPlay, forest}, Taken},
        {click, {CardClick, goat}, Ignore},         {click, {CardLift, goat}, Ignore},
        {click, {DropOnOpponent, forest}, Ignore},  {click, {BarButton, 0, PromptOkay}, Ignore},
        {click, {PanelPress, 0, FaceItem}, Ignore}, {menu, {CardClick, forest}, Ignore},
        {menu, {CardLift, forest}, Ignore},         {menu, {CardMenu, forest}, GoOn},
        {menu, {MenuEntry, forest, 1}, Ignore},     {menu, {MenuEntry, forest, 2}, Taken},
        {aim, {CardMenu, forest}, Ignore},          {aim, {DropToPlay, forest}, Ignore},
        {aim, {DropOnCard, forest, goat}, Ignore},  {aim, {DropOnCard, forest, goat + 10}, Taken},
        {face, {DropOnSelf, forest}, Ignore},       {face, {DropOnOpponent, forest}, Taken},
        {life, {PanelPress, 0, FaceItem}, Ignore},  {life, {PanelPress, 1, FaceItem}, Taken},
        {yes, {BarButton, 0, PromptNo}, Ignore},    {yes, {BarButton, 0, PromptYes}, Taken},
        {yes, {CardClick, forest}, Ignore},         {"(STEP1)", {CardClick, forest}, Ignore},
        {"(DANCE)", {CardClick, forest}, GoOn},     {"(DANCE)", {DropToPlay, forest}, Ignore},
    };
    for (int row = 0; const auto& [command, input, verdict] : cases) {
        SCOPED_TRACE(row++);
        Rehearsal rehearsal(command + std::string(R"((PLAYSOUND "on"))"));
        rehearsal.Calls();
        EXPECT_EQ(rehearsal.Script.Judge(input), verdict);
        EXPECT_EQ(rehearsal.Calls().size(), verdict == Taken ? 1u : 0u);
    }
}

TEST(ScriptStateTest, HearsChatUnlessUpdatesAreSuppressed)
{
    const std::string commands = R"((PLAYUNTILCHATSTRING "Go") (SHOWGRAVEYARD 2))";
    Rehearsal hearing(commands), deaf("(SUPRESSUPDATES)" + commands);
    for (Rehearsal* rehearsal : {&hearing, &deaf}) {
        rehearsal->Script.HearChatLine("go on");
        rehearsal->Script.HandleScriptedGameStep(1, 0);
        rehearsal->Script.HearChatLine("Now: Go!");
    }
    EXPECT_THAT(hearing.Calls(), ElementsAre("step", "step", "1"));
    EXPECT_THAT(deaf.Calls(), ElementsAre("step", "step"));
}

TEST(ScriptStateTest, SkippingNeverAsksForAStepTwice)
{
    Rehearsal rehearsal(R"((STEP1) (POPUPDIALOGWAIT "a") (NEXTTURN) (POPUPDIALOGEND "b"))");
    rehearsal.Script.SkipToNextTurn();
    EXPECT_THAT(rehearsal.Calls(), ElementsAre("step"));
    rehearsal.Script.HandleScriptedGameStep(0, 3);
    rehearsal.Script.HandleScriptedGameStep(1, 0);
    EXPECT_FALSE(rehearsal.Script.Has(FastForward));
    rehearsal.Script.OkayPressed();
    EXPECT_THAT(rehearsal.Calls(), ElementsAre("a", "step", "b", "end"));
}

TEST(ScriptStateTest, NoCardActsWhileATurnIsSkipped)
{
    Rehearsal held("(DANCE)");
    held.Script.SkipToNextTurn();
    EXPECT_NE(held.Script.Judge({TableInput::CardClick, forest}), GoOn);
}

TEST(ScriptStateTest, SurvivesEveryMixOfArguments)
{
    const char* const words[] = {
        "PLAYUNTIL", "STEP",       "POPUPDIALOGEND", "WAITFORCLICK",  "WAITFORCLICKMENU", "POINTTO",
        "POINTTOCC", "POPUPQUERY", "SETPREFS",       "SHOWGRAVEYARD", "WAITFORTARGETING"};
    const std::string pieces[] = {"",      "\"hand0\"", "\"prompt\"",  "\"a\"",
                                  "-1e99", "turn",      "(\"a\" 1e99)"};
    for (const char* word : words)
        for (const std::string& a : pieces)
            for (const std::string& b : pieces)
                for (const std::string& c : pieces) {
                    Rehearsal rehearsal(
                        "(" + (word + (" " + a + " " + b + " " + c + " " + c)) + ")");
                    rehearsal.Script.HandleScriptedGameStep(INT_MAX, INT_MAX);
                    rehearsal.Script.SkipToNextTurn();
                }
}

TEST(ScriptStateTest, SurvivesCutAndChangedScripts)
{
    std::ifstream file(WorldFolder + "/default/scripts/1.scr");
    const Bytes good(std::istreambuf_iterator<char>(file), {});
    ASSERT_FALSE(good.empty());
    int ended = 0;
    ForEachDamaged(good, 100, [&](const Bytes& damaged) {
        // What a cut leaves open is closed, or it would never get to run.
        const std::string text = std::string(damaged.begin(), damaged.end()) + "\n)))\")))";
        std::string_view rest = text;
        Result<SExpr> script = ParseSExprFromFile(rest);
        if (!script)
            return;
        Rehearsal rehearsal(std::move(*script));
        for (int turn = 1; turn < 30; ++turn) {
            rehearsal.Script.SkipToNextTurn();
            rehearsal.Script.HearChatLine("Watch closely");
            rehearsal.Script.HandleScriptedGameStep(turn, 3);
        }
        ended += rehearsal.Script.Has(OkayEndsTutorial);
    });
    EXPECT_GT(ended, 0) << "no copy got as far as the last pop-up";
}

} // namespace
