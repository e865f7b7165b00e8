#pragma once

#include "client/collection/collection_rows.h"
#include "gui/columnar_text_box.h"

#include <unordered_set>

// The rows of a collection as a table. It keeps a line for each of them, in their sorted order,
// and a filter only chooses among these: that is quick enough for each letter that is typed. The
// parent hears what the player does (CollectionViewMessage). Main thread only.
class CollectionTable : public ColumnarTextBox {
public:
    explicit CollectionTable(bool with_paper);

    const bool HasPaperColumn;

    // All rows, and those of them that are to be seen. Selection and sorting stay. SetRows also
    // keeps the view; ShowOnly begins at the top.
    void SetRows(std::span<const CollectionRow> all, std::span<const CollectionRow> shown);
    void ShowOnly(std::span<const CollectionRow> shown);

    void Select(int card_id); // and brings it into view

    void Sort() override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

protected:
    ~CollectionTable() override = default;
    void Leaving() override;

private:
    std::string TextOf(const CollectionRow& row) const;
    void NoteShown(std::span<const CollectionRow> shown);
    void ChooseLines();
    void TellOfSelection();

    std::vector<TextLine*> all_lines_; // their Data is the card id
    std::unordered_set<int> shown_;    // card ids
    int selected_ = 0;
    int fitted_width_ = 0;
};
