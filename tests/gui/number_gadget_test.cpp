#include "gui/buttons.h"
#include "gui/number_gadget.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_fixture.h"

namespace {

struct NumberGadgetTest : ToolkitTest {};

// Each click is "+" or "-"; after each the field shows the next text.
TEST_F(NumberGadgetTest, TheArrowsGoAsFarAsTheRange)
{
    const struct {
        int value, maximum, minimum, step;
        std::optional<int> wrap_value;
        std::string clicks;
        std::vector<std::string> shown;
    } cases[] = {
        {-3, 1, 0, 1, {}, "-++-", {" 0", " 0", " 1", " 1", " 0"}},
        {10, 12, 0, 5, {}, "++--", {"10", "15", "15", "10", " 5"}},
        {9, 10, 1, 1, 99, "+++--", {" 9", "10", "99", "99", "10", " 9"}},
        {-4, -3, -20, 1, {}, "++", {" -4", " -3", " -3"}},
    };
    for (const auto& [value, maximum, minimum, step, wrap_value, clicks, shown] : cases) {
        int bound = 0;
        auto* const number = new GUINumberGadget(0, 0, value, maximum, minimum);
        number->Step = step;
        number->WrapValue = wrap_value;
        number->Bound = &bound;
        number->LayoutChildren();
        Root->AddChild(number);
        EXPECT_EQ(number->Field->Text(), shown[0]);
        for (size_t i = 0; i < clicks.size(); ++i) {
            const GUIButton* const arrow = clicks[i] == '+' ? number->Up : number->Down;
            const int x = arrow->X + 5, y = arrow->Y + 5;
            GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftPress, 0);
            GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftRelease, 0);
            EXPECT_EQ(number->Field->Text(), shown[i + 1]) << clicks << " " << i;
            if (i > 0 || shown[0] != shown[1]) {
                EXPECT_EQ(bound, number->Value);
            }
        }
        Destroy(number);
    }
}

} // namespace
