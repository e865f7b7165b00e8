#include "client/settings/avatar_panel.h"

#include "base/ticks.h"
#include "client/games/table_seats.h"
#include "client/settings/settings_page.h"
#include "gfx/font2.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/painting.h"
#include "preferences/picture_choice.h"
#include "session/login_session.h"

namespace {

constexpr int message_next = 0x40000064, message_previous = 0x40000065;

constexpr int width = 380, height = 225;
constexpr int portrait_width = 72, portrait_height = 68;
constexpr int table_x = 118, table_y = 35, figure_x = -8, figure_y = -19;
constexpr int pose = 1;
constexpr uint32_t frame_ticks = 20;

// The session counts avatars in thousands.
constexpr int avatar_unit = AvatarFrameNumber(1, 0, 0);

void DrawRoomPicture(int x, int y, int number)
{
    CurGfxDevice->CopyTMap(x, y, CurGfxDevice->LoadTexture(RoomPictureName(number)));
}

} // namespace

AvatarSelectionWindow::AvatarSelectionWindow()
    : GUIBackdropWindow(CurGfxDevice->LoadTexture(RoomBackgroundName(FloorNumber)), 0, 0)
{
    Width = width;
    Height = height;
    ShadowDepth = 8;
    Flags |= FlagRaisedBevel;

    constexpr int margin = 4, arrows_y = height / 2 - 15;
    GUIButton* const left =
        NewPictureButton(margin, arrows_y, "prefs/biglaro.tga", message_previous);
    GUIButton* const right = NewPictureButton(0, arrows_y, "prefs/bigraro.tga", message_next);
    right->X = Width - margin - right->Width;
    for (GUIButton* arrow : {left, right}) {
        arrow->ShadowDepth = 2;
        AddChild(arrow);
    }
}

std::optional<int> AvatarSelectionWindow::Chosen() const
{
    if (index_ >= Session.AnimAvatars.size())
        return {};
    return Session.AnimAvatars[index_];
}

void AvatarSelectionWindow::ShowMyAvatar()
{
    size_t mine = 0;
    for (size_t i = 0; i < Session.AnimAvatars.size(); ++i)
        if (Session.AnimAvatars[i] == Session.MyAvatar)
            mine = i;
    Show(mine);
}

void AvatarSelectionWindow::Show(size_t index)
{
    index_ = index;
    frame_ = FirstGestureFrame;
    frame_start_ = GetTimerCount();
    Redraw();
}

bool AvatarSelectionWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != message_next && message.Code != message_previous)
        return false;
    const Direction direction =
        message.Code == message_next ? Direction::Next : Direction::Previous;
    if (Chosen())
        Show(StepRound(index_, direction, Session.AnimAvatars.size()));
    return true;
}

void AvatarSelectionWindow::Animate()
{
    const uint32_t now = GetTimerCount();
    if (now - frame_start_ >= frame_ticks) {
        frame_ = frame_ == LastGestureFrame ? FirstGestureFrame : frame_ + 1;
        frame_start_ = now;
        Redraw();
    }
    CallAnimateAgainIn(int(frame_start_ + frame_ticks - now));
}

void AvatarSelectionWindow::DrawChildren(int x, int y)
{
    const NarrowClip inside(x, y, x + Width - 1, y + Height - 1);
    const int shown = Chosen().value_or(Session.MyAvatar);
    const int avatar = shown / avatar_unit;

    // The player's own greets him.
    const int first_frame = shown == Session.MyAvatar ? FirstGreetingFrame : 0;
    const int figure = AvatarFrameNumber(avatar, pose, first_frame + frame_);
    DrawRoomPicture(x + table_x, y + table_y, TableNumber(2));
    DrawRoomPicture(x + figure_x, y + figure_y, figure);
    for (const int overlay : {2, 1})
        if (Session.MyAvatarOverlayFlags & overlay)
            DrawRoomPicture(x + figure_x, y + figure_y, OverlayNumber(figure, overlay));

    const int portrait_x = x + Width - portrait_width - 2, portrait_y = y + 2;
    CurGfxDevice->TmapBlit(
        portrait_x, portrait_x + portrait_width - 1, portrait_y, portrait_y + portrait_height - 1,
        CurGfxDevice->LoadTexture(PortraitName(avatar)));
    GUIBackdropWindow::DrawChildren(x, y);
    MedFont->Print(x + 4, y + 4, "@Z@WSelect Avatar");
}
