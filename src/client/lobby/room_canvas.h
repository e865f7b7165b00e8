#pragma once

#include "client/lobby/canvas_pictures.h"
#include "client/lobby/room_tables.h"
#include "gui/backdrop_window.h"

// The picture of the room: its background, the pictures that move on it, its texts and the tables
// that lie on it. A click on a picture or text does what the server has given it to do. Its parent,
// the room display, has its scroll bars. Main thread only.
//
// Places are those of its content, which the scroll offsets shift.
class RoomBitmapsWindow : public GUIBackdropWindow {
public:
    // The lobby gets the commands that open windows.
    explicit RoomBitmapsWindow(GUIObject& lobby);

    // Replaces all that it shows.
    void Show(const RoomHead& head, std::vector<BitmapItem> pictures, std::vector<TextItem> texts);
    RoomTableList Tables;

    const std::list<CanvasPicture>& Pictures() const { return pictures_.Shown; }

    struct Point {
        int X, Y;
    };
    Point PlaceOf(const RoomItem& item) const;

    // The topmost item with an action or, for help, the lowest picture with a help text. Null when
    // there is none.
    const RoomItem* WhichItem(int x, int y, bool for_help = false) const;

    // Scroll a picture to the middle, if it is there and the canvas is shown.
    void ScrollToTable(uint32_t game_id);
    void ScrollToPerson(uint32_t user_id);

    void Draw(int x, int y) override;
    void Animate() override;
    void LayoutChildren() override;
    void HandleTimerTick() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

    int TotalVerticalElements() const override;
    int NDisplayedVerticalElements() const override { return Height; }
    int FirstDisplayedVerticalElement() const override { return ScrollY; }
    int TotalHorizontalElements() const override;
    int NDisplayedHorizontalElements() const override { return Width; }
    int FirstDisplayedHorizontalElement() const override { return ScrollX; }

protected:
    ~RoomBitmapsWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    int CountMissingPictures() const;
    void FitToPictures();
    void PlaceTiedText(TextItem& text) const;
    void AddHelp(CanvasPicture& picture);
    void RemoveHelp(CanvasPicture& picture);
    void PlaceHelp(const CanvasPicture& picture) const;
    void KeepBalloon(const BitmapItem& explained);

    ScreenRectangle BoxOf(const TextItem& text) const;
    void RedrawPicture(const CanvasPicture& picture);
    void MakeBMVisible(const CanvasPicture& picture);

    const RoomItem* ItemNear(int x, int y) const;
    void DoAction(RoomItem item);

    GUIObject& lobby_;
    CanvasPictures pictures_;
    std::vector<TextItem> texts_;
    bool stretched_ = false;
    int missing_pictures_ = 0; // when it was last fitted to them
    Point centre_{};           // is added to the places of centred items

    // A copy: a new state may come before the release.
    std::optional<RoomItem> pressed_;
};
