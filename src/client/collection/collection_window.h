#pragma once

#include "client/collection/collection_rows.h"
#include "gui/gui_object.h"

class CardFilterBar;
class CardPages;
class GUIButton;
class LargeCardWindow;

// The browser for a collection, a tab that fills the main window: the filter on top, at the left
// the large card and the buttons for the selected one, and beside them the binder or the table.
// Derived classes say what can be done with a card. Main thread only.
class CollectionWindow : public GUIObject {
public:
    // What its binder and its table tell it. P1 the card id, or the character.
    enum Message {
        MessageCardPointedAt = 0x40002338,
        MessageCardSelected,
        MessageCardDoubleClicked, // it is selected by then
        MessageKeyTyped,
    };

    LargeCardWindow* const LargeCard; // the one last pointed at or selected

    // Shows the collection as it is now. Selection, page and sorting stay.
    void BuildFilterList();

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

protected:
    // It is hidden at first. The collection is not read before BuildFilterList.
    CollectionWindow(
        GUIObject* parent, const CardCollection& cards, const char* icon, bool shows_marks);
    ~CollectionWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

    static constexpr int Margin = 4; // between the parts

    // What the buttons are about; its CardID is 0 when no card is selected.
    CollectionRow Selected() const;
    void Select(int card_id);

    // A button for the selected card; they stand two in a row. Its message has P2 1 with Shift.
    GUIButton* AddAction(std::string_view label, int message, std::string_view help);
    void AddAction(GUIButton* button);
    static void Allow(GUIButton* button, bool allowed);

    // Enables the buttons anew, and says under the selected card's name how it stands.
    void UpdateActions();
    virtual std::string ReviewSelection(const CollectionRow& row) = 0;

    // Whether the filter or something else shows it.
    virtual bool IsSeen(const CollectionRow& row) const;

    virtual void ActOnDoubleClick() = 0;
    virtual std::string EmptyText() const = 0;

    // Places what stands below the cards, from `x` on or in the whole width where it stays below
    // `free_from`. The result is where it begins.
    virtual int LayOutFoot(int /*x*/, int /*free_from*/) { return Height; }

private:
    void SetDatabaseWindowTitle(std::string_view name, int count);
    void UpdateTitle();
    void FilterHasChanged();

    const CardCollection& cards_;
    CardFilterBar* const filter_bar_;
    CardPages* const pages_;

    int selected_ = 0;
    class Plate;
    Plate* const plate_;
};
