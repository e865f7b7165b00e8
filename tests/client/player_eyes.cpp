// What the Player sees.
#include "client/player.h"
#include "client/screen_texts.h"
#include "gui/simple_dialog.h"
#include "gui/text_box.h"

#include <algorithm>

namespace {

std::vector<SeenText> ReadScreenWithin(const GUIObject* within, std::string_view part = {})
{
    std::vector<SeenText> seen = ReadScreen(part);
    if (within)
        std::erase_if(seen, [&](const SeenText& text) { return !LiesOn(text.Point, within); });
    return seen;
}

int SquaredDistance(ScreenPoint point, const GUIObject& object)
{
    const int left = object.AbsoluteX(), top = object.AbsoluteY();
    const int dx = std::max({left - point.X, 0, point.X - (left + object.Width)});
    const int dy = std::max({top - point.Y, 0, point.Y - (top + object.Height)});
    constexpr int across_lines = 4; // what stands in the same line belongs together
    return dx * dx + across_lines * across_lines * dy * dy;
}

} // namespace

bool Player::Shows(std::string_view text, const GUIObject* within)
{
    return !ReadScreenWithin(within, text).empty();
}

void Player::UntilShown(std::string_view text, Caller caller)
{
    Until([&] { return Shows(text); }, platform::seconds(60), caller);
}

Player::Texts Player::ShownTexts(const GUIObject* within)
{
    Texts texts;
    for (const SeenText& seen : ReadScreenWithin(within))
        texts.push_back(seen.Text);
    return texts;
}

Player::Texts Player::Boxes() const
{
    Texts texts;
    for (const GUISimpleDialogBox* box : All<GUISimpleDialogBox>())
        texts.insert(texts.begin(), Words(box->Dialog.Text));
    return texts;
}

Player::Texts Player::LinesOf(const GUITextBox* list) const
{
    Texts texts;
    for (const TextLine* line : list->Lines())
        if (!line->Continuation)
            texts.push_back(
                Words(line->TextBeforeWrap.empty() ? line->Text : line->TextBeforeWrap));
    return texts;
}

GUIObject* Player::WithHelp(std::string_view text, Caller caller)
{
    std::vector<GUIObject*> objects = All<GUIObject>();
    std::erase_if(objects, [&](const GUIObject* object) {
        return Words(object->HelpText()).find(text) == std::string::npos;
    });
    return Only(objects, caller);
}

std::vector<GUIObject*> Player::Objects(const GUIObject* within, bool (*is)(const GUIObject*))
{
    std::vector<GUIObject*> objects = ShownObjects(within ? *within : *GUIObjList[0]);
    std::erase_if(objects, std::not_fn(is));
    return objects;
}

GUIObject* Player::Only(const std::vector<GUIObject*>& objects, Caller caller)
{
    if (objects.size() != 1)
        GiveUp(std::to_string(objects.size()) + " such objects are shown, not one", caller);
    return objects[0];
}

GUIObject* Player::Nearest(const std::vector<GUIObject*>& objects, const Spot& spot)
{
    if (objects.empty())
        GiveUp("no such object is shown", spot.From);
    const ScreenPoint point = Find(spot);
    return *std::ranges::min_element(
        objects, {}, [&](const GUIObject* object) { return SquaredDistance(point, *object); });
}
