#include "client/duel/zone_window.h"

#include "client/duel/duel_card.h"
#include "client/duel/play_window.h"
#include "client/duel/question.h"
#include "client/duel/zone_frames.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "preferences/preferences.h"

#include <algorithm>

namespace {

constexpr int arrow_cursor = 1, cross_cursor = 2;
constexpr int bevel = 4, highlight = 2; // pixels

// Of a card in a pile its name shows.
std::array<int, NCardSizes> StackSteps()
{
    std::array<int, NCardSizes> steps;
    for (int size = 0; size < NCardSizes; ++size) {
        const int name_height = CardHeights[size] * 16 / CardPlace::UnitsDown;
        const auto font = std::find_if(
            CardTextRenderingFonts.begin(), CardTextRenderingFonts.end() - 1,
            [&](const Font2* candidate) { return candidate->LineHeight <= name_height; });
        steps[size] = (*font)->LineHeight + 2;
    }
    return steps;
}

} // namespace

Area PlaceOnScreen(const GUIObject& window)
{
    return {window.AbsoluteX(), window.AbsoluteY(), window.Width, window.Height};
}

PlayAreaWindow::PlayAreaWindow(const Zone& content, const Seating& seats, CardListener& listener)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture(RulesOf(content.Kind).Backdrop), 0, 0),
      Content(content), Seats(seats), Cards(listener), Prefs(RulesOf(content.Kind).Prefs)
{
}

void PlayAreaWindow::CleanGrid()
{
    for (ValdrinCardWindow* card : std::exchange(card_windows_, {}))
        Destroy(card);
}

void PlayAreaWindow::LayoutChildren()
{
    const CardGrid grid = LayOutCards(
        Content.Things, {
                            .ZoneFlags = Content.Flags,
                            .Prefs = Prefs,
                            .Width = Width,
                            .Height = Height,
                            .PanelWidth = PanelWidth(),
                            .StackSteps = StackSteps(),
                            .GroupNoncreatures = GlobalPrefs.GroupNoncreatures != 0,
                            .EnchantedOnTop = GlobalPrefs.EnchantedOnTop != 0,
                            .Overflow = overflow_,
                        });
    overflow_ = grid.Overflow;
    CleanGrid();
    MakeCardWindows(grid);
    DetermineActiveArea();
    ScrollTo(ScrollX, ScrollY);
    Cards.CardsWereLaidOut(*this);
}

// They lie behind whatever else is in the window.
void PlayAreaWindow::MakeCardWindows(const CardGrid& grid)
{
    for (const GridCard& card : grid.Cards)
        card_windows_.emplace_back(new ValdrinCardWindow(*this, card, grid.CardSize));
    for (auto card = card_windows_.rbegin(); card != card_windows_.rend(); ++card)
        AddChild(*card);

    for (const ValdrinThing& half : Content.Things)
        if (const int whole = half.Value(ATTR_ATTACHED_TO))
            for (ValdrinCardWindow* card : card_windows_)
                if (card->ThingID == whole)
                    card->ReplaceHalf(*half.Attributes);
}

void PlayAreaWindow::DetermineActiveArea()
{
    content_width_ = Width;
    content_height_ = Height;
    for (const ValdrinCardWindow* card : card_windows_) {
        // There is room for a card that may still turn.
        const int turned = Prefs.TappedCards ? 0 : std::max(card->Width, card->Height);
        const int beyond = card->ShadowDepth - 1 + bevel;
        content_width_ = std::max(content_width_, card->X + std::max(card->Width, turned) + beyond);
        content_height_ =
            std::max(content_height_, card->Y + std::max(card->Height, turned) + beyond);
    }
}

void PlayAreaWindow::ScrollTo(int x, int y)
{
    ScrollX = std::clamp(x, 0, std::max(content_width_ - Width, 0));
    ScrollY = std::clamp(y, 0, std::max(content_height_ - Height, 0));
    Redraw();
}

void PlayAreaWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (MouseOwner != this) {
        for (GUIObject* child : EachChild()) {
            const bool fixed = child->Flags & FlagFixed;
            const int at_x = fixed ? x : x + ScrollX, at_y = fixed ? y : y + ScrollY;
            if (child->HitTest(at_x, at_y))
                return child->DoButtonEvent(type, at_x - child->X, at_y - child->Y, modifiers);
        }
    }
    if (IsAnyLeftPress(type)) {
        grab_x_ = x;
        grab_y_ = y;
        MouseOwner = this;
    } else if (type == ButtonEventType::LeftRelease && MouseOwner == this) {
        MouseOwner = nullptr;
    } else if (type == ButtonEventType::RightPress && Content.Kind == ZoneKind::InPlay) {
        Send(Parent, {.Code = DuelCommands::MessageOpenGameMenu, .P1 = X + x, .P2 = Y + y});
    }
}

bool PlayAreaWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != PileZoneWindow::MessageSelectPile + Content.Seat)
        return false;
    return Send(
        Frame->Parent, {.Code = ValdrinPlayWindow::MessagePromptAnswered,
                        .P1 = PromptPile,
                        .P2 = Content.Seat + 1});
}

void PlayAreaWindow::DoMouseMovement(int x, int y, unsigned)
{
    ScrollTo(ScrollX - (x - std::exchange(grab_x_, x)), ScrollY - (y - std::exchange(grab_y_, y)));
}

int PlayAreaWindow::CursorType(int, int)
{
    return content_width_ > Width || content_height_ > Height ? cross_cursor : arrow_cursor;
}

int PlayAreaWindow::GUIObjectType(int x, int y)
{
    return Frame ? Frame->GUIObjectType(x, y) : 0;
}

void PlayAreaWindow::Draw(int x, int y)
{
    x += X;
    y += Y;
    const NarrowClip clip(x, y, x + Width - 1, y + Height - 1);
    if (clip.IsEmpty())
        return;
    const Area content = {
        x - ScrollX, y - ScrollY, std::max(content_width_, Width),
        std::max(content_height_, Height)};
    if (scaled_backdrop_)
        DrawScaledBackdrop(content);
    else
        TileTexture(Texture, content.X, content.Y, x + Width - 1, y + Height - 1);
    DrawBevel(content);
    DrawChildren(content.X, content.Y);
}

// It keeps its proportions, and what is too much is cut off on both sides.
void PlayAreaWindow::DrawScaledBackdrop(const Area& content) const
{
    int width = Texture->Width, height = Texture->Height;
    if (width < content.Width) {
        height = Texture->Height * content.Width / Texture->Width;
        width = content.Width;
    }
    if (height < content.Height) {
        width = std::max(width, Texture->Width * content.Height / Texture->Height);
        height = content.Height;
    }
    const int left = content.X - (width - content.Width) / 2;
    const int top = content.Y - (height - content.Height) / 2;
    CurGfxDevice->TmapBlit(left, left + width, top, top + height, Texture);
}

void PlayAreaWindow::DrawBevel(const Area& content) const
{
    for (int ring = 0; ring < bevel; ++ring) {
        const int x = content.X + ring, y = content.Y + ring;
        const int width = content.Width - 2 * ring, height = content.Height - 2 * ring;
        const Area lit[] = {{x, y, 1, height}, {x, y, width, 1}};
        const Area shaded[] = {{x + width - 1, y, 1, height}, {x, y + height - 1, width, 1}};
        if (highlighted_ && ring < highlight)
            for (const Area& edge : {lit[0], lit[1], shaded[0], shaded[1]})
                CurGfxDevice->ClearRegion(
                    0, 180, 0, edge.X, edge.Y, edge.Right() - 1, edge.Bottom() - 1);
        for (const Area& edge : lit)
            CurGfxDevice->LightenRect(edge.X, edge.Y, edge.Width, edge.Height);
        for (const Area& edge : shaded)
            CurGfxDevice->DarkenRect25Percent(edge.X, edge.Y, edge.Width, edge.Height);
    }
}
