#include "gui/animation.h"
#include "gui/file_requestor.h"
#include "gui/text_box.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <algorithm>
#include <functional>

namespace {

// What a player does in the window that asks for a file.
using Steps = std::vector<std::function<void()>>;

// Takes a step in each pass of the main loop.
class Player : public GUIObject {
public:
    explicit Player(const Steps& steps) : GUIObject(0, 0, 0, 0), steps_(steps) {}

    void Animate() override
    {
        ASSERT_LT(next_, steps_.size()) << "the window should have gone";
        GUITick();
        steps_[next_++]();
        platform::Wake();
    }
    void HandleTimerTick() override { ADD_FAILURE() << "only the window ticks"; }

protected:
    ~Player() override = default;

private:
    const Steps steps_;
    size_t next_ = 0;
};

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
    return Press(name, ButtonEventType::LeftDoubleClick);
}

struct FileRequestorTest : ToolkitTest {};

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
        {"a name that isn't there", false, {Type("new.dec\n"), Key(GUIKeyEscape)}, ""},
        {"but may be new", true, {Type("new.dec\n")}, "decks/new.dec"},
        {"in a folder that isn't there", true, {Type("x/new.dec\n"), Key(GUIKeyEscape)}, ""},
        {"the window is destroyed", false, {[] { Destroy(Modal); }}, ""},
    };
    const std::string running_folder = std::filesystem::current_path();
    for (const auto& [name, save, steps, chosen] : cases) {
        auto* const player = new Player(steps);
        Root->AddChild(player);
        Modal = KeyOwner = Root;
        const FileRequest request = {
            .Title = "Select Deck",
            .Filters = {{"Decks", "*.dec"}},
            .Folder = "Decks",
            .Save = save,
        };
        EXPECT_EQ(GUIFileRequestor(request), chosen) << name;
        EXPECT_EQ(Modal, Root);
        EXPECT_EQ(KeyOwner, Root);
        Destroy(player);
    }
    EXPECT_EQ(std::filesystem::current_path(), running_folder);
}

} // namespace
