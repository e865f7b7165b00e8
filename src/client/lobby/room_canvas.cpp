#include "client/lobby/room_canvas.h"

#include "base/ticks.h"
#include "client/chat/embedded_commands.h"
#include "client/games/table_seats.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/animation.h"
#include "gui/balloon_help.h"
#include "gui/event_routing.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"
#include "gui/web_pages.h"
#include "net/packet_types.h"
#include "session/number_packets.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr int reach_of_a_click = 4;      // pixels beside an item that still count
constexpr int help_without_picture = 20; // the size of its place
constexpr size_t help_size = 256;        // bytes, with the end

// Has the help of a picture, only where that is opaque.
class TableHelpObject : public GUITransparentHelpObject {
public:
    TableHelpObject(const RoomBitmapsWindow& canvas, const CanvasPicture& picture)
        : GUITransparentHelpObject(0, 0, 0, 0, picture.HelpText), canvas_(canvas), picture_(picture)
    {
        if (picture.Kind == PictureOfTable)
            Flags |= FlagHelpCentred;
    }

    bool HelpHitTest(int x, int y) const override
    {
        return GUITransparentHelpObject::HelpHitTest(x, y) &&
               canvas_.WhichItem(x, y, true) == &picture_.Item;
    }

private:
    const RoomBitmapsWindow& canvas_;
    const CanvasPicture& picture_;
};

bool IsSame(const RoomItem& a, const RoomItem& b)
{
    return std::tie(a.ID, a.Action, a.X, a.Y) == std::tie(b.ID, b.Action, b.X, b.Y);
}

} // namespace

RoomBitmapsWindow::RoomBitmapsWindow(GUIObject& lobby)
    : GUIBackdropWindow(0, 0, 1, 1, 0, 0, 0), lobby_(lobby)
{
}

void RoomBitmapsWindow::Show(
    const RoomHead& head, std::vector<BitmapItem> pictures, std::vector<TextItem> texts)
{
    Texture = CurGfxDevice->LoadTexture(RoomBackgroundName(int(head.Background)));
    stretched_ = head.Flags & RoomStretched;

    std::optional<BitmapItem> explained; // in the balloon
    for (CanvasPicture& picture : pictures_.Shown) {
        if (picture.Help && picture.Help == BalloonHelpObject)
            explained = picture;
        RemoveHelp(picture);
    }
    pictures_ = {};
    for (BitmapItem& picture : pictures) {
        picture.HelpText = ParseEmbeddedStringCommands(picture.HelpText, help_size).Text;
        pictures_.Add(std::move(picture));
    }
    pictures_.AdjustAvatarIdleTimes();
    for (CanvasPicture& picture : pictures_.Shown)
        AddHelp(picture);
    if (explained)
        KeepBalloon(*explained);
    texts_ = std::move(texts);
    FitToPictures();
}

// The balloon goes on standing when its picture is still there. A table and its chairs have one id
// and text, so it must also be the one that is pointed at.
void RoomBitmapsWindow::KeepBalloon(const BitmapItem& explained)
{
    const int x = CurMouseX - AbsoluteX() + ScrollX, y = CurMouseY - AbsoluteY() + ScrollY;
    for (const CanvasPicture& picture : Pictures())
        if (picture.Item.ID == explained.Item.ID && picture.HelpText == explained.HelpText &&
            picture.Help->HelpHitTest(x, y))
            BalloonHelpObject = picture.Help;
}

int RoomBitmapsWindow::CountMissingPictures() const
{
    const bool no_background = Texture && Texture->Attributes & TexturePlaceholder;
    return no_background + int(std::ranges::count(Pictures(), nullptr, &CanvasPicture::Texture));
}

void RoomBitmapsWindow::FitToPictures()
{
    missing_pictures_ = CountMissingPictures();
    // A missing background is one pixel, which would take long to tile.
    if (stretched_ || Texture->Attributes & TexturePlaceholder)
        Flags |= FlagStretchTexture;
    else
        Flags &= ~FlagStretchTexture;
    for (TextItem& text : texts_)
        if (text.Item.ID != 0)
            PlaceTiedText(text);
}

// A picture that has been downloaded has another size than what stood in for it.
void RoomBitmapsWindow::HandleTimerTick()
{
    if (missing_pictures_ > 0 && CountMissingPictures() != missing_pictures_) {
        FitToPictures();
        Parent->LayoutChildren();
        Redraw();
    }
    GUIBackdropWindow::HandleTimerTick();
}

void RoomBitmapsWindow::PlaceTiedText(TextItem& text) const
{
    RoomItem& item = text.Item;
    const auto picture = std::ranges::find_if(Pictures(), [&](const CanvasPicture& shown) {
        return shown.Item.ID == item.ID && shown.Texture();
    });
    if (picture == Pictures().end())
        return;
    const TextureMap& texture = *picture->Texture();
    const int left = picture->Item.X + texture.LeftMargin;
    const int right = picture->Item.X + texture.Width - texture.RightMargin;
    const int top = picture->Item.Y + texture.TopMargin;
    const int bottom = picture->Item.Y + texture.Height - texture.BottomMargin;
    const int width = TextFont().TextWidth(text.Text), height = TextFont().LineHeight;

    if (item.Flags & TextCentred)
        item.X = int16_t((left + right - width) / 2);
    else if (item.Flags & TextToTheLeft)
        item.X = int16_t(left - width);
    else if (item.Flags & TextToTheRight)
        item.X = int16_t(right);

    if (item.Flags & TextAtBottom)
        item.Y = int16_t(bottom);
    else if (item.Flags & TextAtMiddle)
        item.Y = int16_t(top + (bottom - top) / 2 - height / 2);
    else if (item.Flags & TextAbove)
        item.Y = int16_t(top - height);
}

void RoomBitmapsWindow::AddHelp(CanvasPicture& picture)
{
    if (picture.HelpText.empty())
        return;
    picture.Help = new TableHelpObject(*this, picture);
    AddChildToHead(picture.Help);
    PlaceHelp(picture);
}

void RoomBitmapsWindow::RemoveHelp(CanvasPicture& picture)
{
    if (picture.Help && picture.Help == BalloonHelpObject)
        KillBalloonHelp();
    Destroy(picture.Help);
}

void RoomBitmapsWindow::PlaceHelp(const CanvasPicture& picture) const
{
    GUIObject* const help = picture.Help;
    if (!help)
        return;
    const TextureMap* const texture = picture.Texture();
    const auto [x, y] = PlaceOf(picture.Item);
    help->PlaceAt(
        {x, y, texture ? texture->Width : help_without_picture,
         texture ? texture->Height : help_without_picture});
}

RoomBitmapsWindow::Point RoomBitmapsWindow::PlaceOf(const RoomItem& item) const
{
    if (item.Flags & ItemCentredOnCanvas)
        return {centre_.X + item.X, centre_.Y + item.Y};
    return {item.X, item.Y};
}

ScreenRectangle RoomBitmapsWindow::BoxOf(const TextItem& text) const
{
    const int width = TextFont().TextWidth(text.Text), height = TextFont().LineHeight;
    const bool free = text.Item.ID == 0;
    auto [x, y] = PlaceOf(text.Item);
    if (free && text.Item.Flags & TextCentred)
        x -= width / 2;
    if (free && text.Item.Flags & TextAtBottom)
        y -= height;
    return {x, y, x + width - 1, y + height - 1};
}

void RoomBitmapsWindow::LayoutChildren()
{
    // Tables keep their place on the background, as if that filled the canvas.
    const double full_width = std::max(Texture ? Texture->Width : Width, 1);
    const double full_height = std::max(Texture ? Texture->Height : Height, 1);
    const auto scale = [](double value, int size, double full) {
        return int(std::clamp<double>(value * size / full, INT16_MIN, INT16_MAX));
    };
    for (RoomSpreadSheet* table : Tables.All())
        table->PlaceAt(
            {scale(table->Item.X, Width, full_width), scale(table->Item.Y, Height, full_height),
             scale(table->Item.First, Width, full_width),
             scale(table->Item.Second, Height, full_height)});

    // No picture may lie where scrolling doesn't reach.
    centre_ = {Width / 2, Height / 2};
    for (const CanvasPicture& picture : Pictures())
        centre_ = {std::max(centre_.X, -picture.Item.X), std::max(centre_.Y, -picture.Item.Y)};
    for (const CanvasPicture& picture : Pictures())
        PlaceHelp(picture);
    GUIBackdropWindow::LayoutChildren();
}

int RoomBitmapsWindow::TotalVerticalElements() const
{
    int bottom = 0;
    for (const CanvasPicture& picture : Pictures())
        if (const TextureMap* const texture = picture.Texture())
            bottom = std::max(bottom, PlaceOf(picture.Item).Y + texture->Height);
    for (const auto& [item, text] : texts_)
        bottom = std::max(bottom, item.Y + (item.Flags & TextAtBottom ? 0 : TextFont().LineHeight));
    return bottom;
}

int RoomBitmapsWindow::TotalHorizontalElements() const
{
    int right = 0;
    for (const CanvasPicture& picture : Pictures())
        if (const TextureMap* const texture = picture.Texture())
            right = std::max(right, PlaceOf(picture.Item).X + texture->Width);
    for (const auto& [item, text] : texts_) {
        const int width = TextFont().TextWidth(text);
        right = std::max(right, item.X + width - (item.Flags & TextCentred ? width / 2 : 0));
    }
    return right;
}

void RoomBitmapsWindow::Draw(int x, int y)
{
    const NarrowClip clip(x + X, y + Y, x + X + Width - 1, y + Y + Height - 1);
    if (clip.IsEmpty())
        return;
    GUIBackdropWindow::Draw(x, y);
    x += X - ScrollX;
    y += Y - ScrollY;
    for (const CanvasPicture& picture : Pictures()) {
        const Point place = PlaceOf(picture.Item);
        picture.Draw(x + place.X, y + place.Y);
    }
    for (const TextItem& text : texts_) {
        const ScreenRectangle box = BoxOf(text);
        TextFont().Print(x + box.x1, y + box.y1, text.Text);
    }
}

void RoomBitmapsWindow::RedrawPicture(const CanvasPicture& picture)
{
    const Point place = PlaceOf(picture.Item);
    const auto area = picture.DrawnArea(place.X - ScrollX, place.Y - ScrollY);
    if (!area || area->x2 < 0 || area->y2 < 0 || area->x1 >= Width || area->y1 >= Height)
        return;
    RedrawRegion(
        std::max(area->x1, 0), std::max(area->y1, 0), std::min(area->x2, Width - 1),
        std::min(area->y2, Height - 1));
}

void RoomBitmapsWindow::Animate()
{
    const uint32_t now = GetTimerCount();
    for (auto picture = pictures_.Shown.begin(); picture != pictures_.Shown.end();) {
        const CanvasPicture::Step step = picture->StepAt(now);
        if (step.Ended) {
            RedrawPicture(*picture);
            RemoveHelp(*picture);
            if (CanvasPicture* const next = pictures_.ShowSuccessorOf(picture->Item.ID)) {
                AddHelp(*next);
                RedrawPicture(*next);
                CallAnimateAgainIn(1); // it may stand where this walk has been
            }
            picture = pictures_.Shown.erase(picture);
            continue;
        }
        if (step.Frame != picture->Frame) {
            RedrawPicture(*picture);
            picture->Frame = step.Frame;
            RedrawPicture(*picture);
        }
        if (step.TicksLeft > 0)
            CallAnimateAgainIn(int(step.TicksLeft));
        ++picture;
    }
}

void RoomBitmapsWindow::ScrollToTable(uint32_t game_id)
{
    // The id of a tournament's table is negative in all its 64 bits.
    const auto id = uint64_t(int64_t(int32_t(game_id)));
    for (const CanvasPicture& picture : Pictures())
        if (picture.Kind == PictureOfTable && picture.Item.ID == id && picture.Texture())
            return MakeBMVisible(picture);
}

void RoomBitmapsWindow::ScrollToPerson(uint32_t user_id)
{
    for (const CanvasPicture& picture : Pictures())
        if (picture.Kind == PictureOfPerson && picture.Item.LowID() == user_id && picture.Texture())
            return MakeBMVisible(picture);
}

void RoomBitmapsWindow::MakeBMVisible(const CanvasPicture& picture)
{
    if (Flags & FlagDisabled)
        return;
    const Point place = PlaceOf(picture.Item);
    const TextureMap& texture = *picture.Texture();
    ScrollX = place.X - (Width - texture.Width) / 2;
    ScrollY = place.Y - (Height - texture.Height) / 2;
    Parent->LayoutChildren(); // which keeps it within what there is
    Redraw();
}

const RoomItem* RoomBitmapsWindow::WhichItem(int x, int y, bool for_help) const
{
    const RoomItem* found = nullptr;
    for (const CanvasPicture& picture : Pictures()) {
        if (for_help ? picture.HelpText.empty() : picture.Item.Action == ActionNone)
            continue;
        const Point place = PlaceOf(picture.Item);
        TextureMap* const texture = picture.Texture();
        if (!texture || texture->IsTransparentPixel(x - place.X, y - place.Y))
            continue;
        found = &picture.Item;
        if (for_help)
            break;
    }
    if (for_help)
        return found;
    for (const TextItem& text : texts_) {
        if (text.Item.Action == ActionNone)
            continue;
        const ScreenRectangle box = BoxOf(text);
        if (x >= box.x1 && x <= box.x2 && y >= box.y1 && y <= box.y2)
            found = &text.Item;
    }
    return found;
}

const RoomItem* RoomBitmapsWindow::ItemNear(int x, int y) const
{
    if (const RoomItem* const item = WhichItem(x, y))
        return item;
    for (int dy = -reach_of_a_click; dy <= reach_of_a_click; ++dy)
        for (int dx = -reach_of_a_click; dx <= reach_of_a_click; ++dx)
            if (const RoomItem* const item = WhichItem(x + dx, y + dy))
                return item;
    return nullptr;
}

void RoomBitmapsWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    x += ScrollX;
    y += ScrollY;
    if (type == ButtonEventType::LeftPress) {
        MouseOwner = this;
        pressed_.reset();
        if (const RoomItem* const item = ItemNear(x, y))
            pressed_ = *item;
        if (WhichItem(x, y))
            ActivateWindowAndOrBeep(nullptr, "sounds/click.wav");
    } else if (type == ButtonEventType::LeftRelease) {
        MouseOwner = nullptr;
        const std::optional<RoomItem> pressed = std::exchange(pressed_, {});
        const RoomItem* const item = pressed ? ItemNear(x, y) : nullptr;
        if (item && IsSame(*item, *pressed) && !IsHidden())
            DoAction(*item);
    }
    GUIBackdropWindow::DoButtonEvent(type, x, y, modifiers);
}

// A copy of the item, since a question about a deck lets new states in.
void RoomBitmapsWindow::DoAction(RoomItem item)
{
    switch (item.Action) {
    case ActionNewGame:
        Send(&lobby_, {.Code = LobbyGames::MessageNewGame});
        break;
    case ActionJoin:
        Send(&lobby_, {LobbyGames::MessageJoinByPicture, item.First, item.Second, &item});
        break;
    case ActionWatch:
        SendNumber(PacketWatchGame, item.First);
        break;
    case ActionGoTo:
        SendNumber(PacketChangeRoom, uint16_t(item.First));
        break;
    case ActionNewTournament:
        Send(&lobby_, {.Code = RoomWindow::MessageNewTournament});
        break;
    case ActionItemCommand:
        SendNumber(PacketRoomItemAction, item.LowID());
        break;
    case ActionLink:
        if (item.Link.find("http:") != item.Link.npos || item.Link.find("file:") != item.Link.npos)
            ShowURL(item.Link);
        break;
    }
}

bool RoomBitmapsWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageShowFromRow && message.Code != MessageShowFromColumn)
        return false;
    (message.Code == MessageShowFromRow ? ScrollY : ScrollX) = int(message.P1);
    Redraw();
    return true;
}
