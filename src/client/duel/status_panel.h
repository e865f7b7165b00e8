#pragma once

#include "client/duel/game_state.h"
#include "client/duel/life_counter.h"
#include "client/duel/table_layout.h"
#include "gui/gui_object.h"

class GUINumberGadget;

// The corner of a seat's area: the player's face with his name and life, his mana, and how many
// cards he has in library, hand and graveyard. It tells the duel window what is pressed.
class PlayerStatusWindow : public GUIObject {
public:
    PlayerStatusWindow(const Seating& seats, int seat);

    const int Seat;

    // One whose pictures are missing becomes the first.
    void SetAvatar(int avatar);

    void TakeStatus(const SeatStatus& status, bool is_active);
    void SetMana(const ManaAmounts& mana);

    // Lights the kinds of mana that a question with these flags asks for.
    void OfferMana(uint32_t prompt_flags);

    // While the player chooses. The table's marks set them, and redraw it when they are others.
    struct PanelMarks {
        bool FaceIsDark = false, GraveyardIsLit = false;
        ManaAmounts ExtraMana{}; // shown with what is in the pool

        bool operator==(const PanelMarks&) const = default;
    } Marks;

    // A child on the face, or null.
    GUIRef<GUINumberGadget> Field;
    void SetField(GUINumberGadget* field);

    PanelSize Size() const { return size_; }
    Area FaceOnScreen() const;

    void Place(const SeatLayout& layout);

    // In each pass of the main loop, also while it is hidden.
    void UpdateLifeAnimsAndSounds();
    std::optional<int> ShownLife() const { return look_.ShownLife; }

    void Draw(int x, int y) override;
    void Animate() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    int GUIObjectType(int x, int y) override;

protected:
    ~PlayerStatusWindow() override = default;
    void Leaving() override;

private:
    int ItemAt(int x, int y) const;
    std::string FacePicture() const;
    Font2& NameFont(std::string_view name, int room) const;
    void DrawFace(int x, int y) const;
    void DrawMana(int x, int y, Font2& font) const;
    void DrawCounts(int x, int y, Font2& font) const;
    void DrawLife(int x, int y, int name_height) const;

    const Seating& seats_;
    int avatar_ = 1;
    SeatStatus status_;
    bool is_active_ = false;
    ManaAmounts mana_{};
    uint32_t prompt_flags_ = 0;
    LifeCounter life_;
    LifeCounter::Look look_;

    PanelSize size_ = SmallPanel;
    bool face_on_top_ = false;
    TextureMap* pool_; // the picture behind mana and counts
    GUIObject *library_help_, *hand_help_, *graveyard_help_;
};

// By PanelSize
std::array<PictureSize, 2> PanelPictureSizes();
