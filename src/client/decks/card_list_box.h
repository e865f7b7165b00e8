#pragma once

#include "gui/columnar_text_box.h"

#include <set>
#include <vector>

class ValdrinCardList;
struct CardGroup;
struct ValdrinCardEntry;

// A card list as a table with a row for each CardGroup, of which a row keeps only the key. Its
// parent hears what it would of any table, and of presses and drags (DeckEditorWindow::Message).
class ValdrinCardListBox : public ColumnarTextBox {
public:
    // The list must outlive it. Typed characters go to the editor.
    ValdrinCardListBox(ValdrinCardList& list, GUIObject* editor);

    // Makes all rows anew. The first one shown stays, if it is still there.
    void Refresh();

    // Rewrites, adds and drops the rows of these name tokens, and leaves the others alone.
    void SpeedyLineUpdate(const std::set<int>& names);

    // The first copy that a row stands for, or null.
    ValdrinCardEntry* FindMostMatchingEntry(const TextLine& row) const;
    std::vector<TextLine*> SelectedRows() const;

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

protected:
    ~ValdrinCardListBox() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void AddRow(const CardGroup& group);
    void SortAndShowFrom(intptr_t top_key);

    ValdrinCardList& list_;
    const GUIRef<GUIObject> editor_;
    int press_x_ = 0, press_y_ = 0; // on the screen
};
