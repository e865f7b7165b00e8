#include "gui/buttons.h"
#include "gui/file_requestor.h"
#include "gui/simple_dialog.h"
#include "gui/text_box.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <algorithm>
#include <functional>

namespace {

// What the player does in the window that asks for a file.
using Steps = std::vector<std::function<void()>>;

std::function<void()> Type(const std::string& text)
{
    return [text] {
        for (const char character : text)
            GUIHandleKey(uint8_t(character), 0);
    };
}

std::function<void()> Key(unsigned key)
{
    return [key] { GUIHandleKey(key, GUIKey); };
}

std::function<void()> Press(const std::string& name, ButtonEventType type)
{
    return [name, type] {
        const auto list = std::ranges::find_if(Modal->Children(), [](const GUIObject* child) {
            return dynamic_cast<const GUITextBox*>(child);
        });
        const auto& lines = static_cast<GUITextBox*>(*list)->Lines();
        const auto line = std::ranges::find(lines, name, &TextLine::Text);
        ASSERT_NE(line, lines.end()) << name;
        GUIDoMouseButtonEvent(
            (*list)->AbsoluteX() + 5,
            (*list)->AbsoluteY() + int(line - lines.begin()) * (*list)->LineHeightPixels(), type,
            0);
        GUIDoMouseButtonEvent(0, 0, ButtonEventType::LeftRelease, 0);
    };
}
std::function<void()> Click(const std::string& name)
{
    return Press(name, ButtonEventType::LeftPress);
}
std::function<void()> DoubleClick(const std::string& name)
{
    return [name] {
        Click(name)();
        Press(name, ButtonEventType::LeftDoubleClick)();
    };
}

struct FileRequestorTest : ToolkitTest {
    FileRequestorTest() : ToolkitTest(500, 400) {}
};

// The answer, if there is one.
std::optional<std::string> Ask(bool save, const Steps& steps)
{
    std::optional<std::string> answer;
    GUIFileRequestor({
        .Title = "Select Deck",
        .Filters = {{"Decks", "*.dec"}},
        .Folder = "Decks",
        .Save = save,
        .Answer = [&](const std::string& file) { answer = file; },
    });
    for (const auto& step : steps)
        step();
    return answer;
}

TEST_F(FileRequestorTest, GivesWhatThePlayerChooses)
{
    for (const char* file :
         {"decks/Red 2.dec", "decks/Red 10.DEC", "decks/notes.txt", "decks/old @ home/b&w.dec",
          "decks/\xE2\x82\xAC\xCE\xA9.dec", "top.dec"})
        folder.Write(file, "");
    std::filesystem::create_symlink("loop.dec", folder.Path("decks/loop.dec"));
    const struct {
        const char* name;
        bool save;
        Steps steps;
        std::string chosen;
    } cases[] = {
        {"a click and Enter", false, {Click("Red 2.dec"), Type("\n")}, "decks/Red 2.dec"},
        {"a double click", false, {DoubleClick("Red 10.DEC")}, "decks/Red 10.DEC"},
        {"a name in another case", false, {Type("red 10.dec\n")}, "decks/Red 10.DEC"},
        {"a name without its ending", false, {Type("red 10\n")}, "decks/Red 10.DEC"},
        {"keys",
         false,
         {Type("\t"), Key(GUIKeyDown), Key(GUIKeyDown), Type("\n")},
         "decks/Red 2.dec"},
        {"a folder, whose name has markup",
         false,
         {DoubleClick("old @@ home/"), DoubleClick("b&w.dec")},
         "decks/old @ home/b&w.dec"},
        {"letters that are not ours",
         false,
         {DoubleClick("\x80?.dec")},
         "decks/\xE2\x82\xAC\xCE\xA9.dec"},
        {"the folder above", false, {DoubleClick("../"), DoubleClick("top.dec")}, "top.dec"},
        {"Escape", false, {Click("Red 2.dec"), Key(GUIKeyEscape)}, ""},
        {"a name that may be new", true, {Type("new.dec\n")}, "decks/new.dec"},
    };
    const std::string running_folder = std::filesystem::current_path();
    for (const auto& [name, save, steps, chosen] : cases) {
        const std::optional<std::string> answer = Ask(save, steps);
        EXPECT_EQ(answer, chosen) << name;
        EXPECT_FALSE(Modal);
    }
    EXPECT_EQ(std::filesystem::current_path(), running_folder);
}

TEST_F(FileRequestorTest, SaysWhatIsMissingAndStaysOpen)
{
    folder.Write("decks/Red.dec", "");
    const struct {
        const char* typed;
        bool save;
        std::string_view said;
    } cases[] = {
        {"new.dec\n", false, "There is no file named @Ynew.dec@W."},
        {"x/new.dec\n", true, "There is no folder named @Ydecks/x@W."},
    };
    for (const auto& [typed, save, said] : cases) {
        const auto close_box = [&] {
            auto* const box = dynamic_cast<GUISimpleDialogBox*>(Modal.Get());
            ASSERT_TRUE(box) << typed;
            EXPECT_EQ(box->Dialog.Text, said);
            ClickOn(box->ButtonFor(DialogOnlyCloses));
        };
        const std::string backspaces(20, '\b');
        EXPECT_EQ(
            Ask(save, {Type(typed), close_box, Type(backspaces + "Red.dec\n")}), "decks/Red.dec");
    }
}

} // namespace
