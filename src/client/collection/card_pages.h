#pragma once

#include "client/collection/collection_rows.h"
#include "client/collection/titled_panel.h"

class Binder;
class CollectionTable;
class GUIButton;
struct CardFilter;

// The rows of a collection that pass a filter, as a binder or as a table, under a heading with the
// buttons that turn the pages and change the view. The parent hears what the player does with the
// cards (CollectionViewMessage). Main thread only.
class CardPages : public TitledPanel {
public:
    // The filter must outlive it.
    CardPages(const CardFilter& filter, bool shows_marks);

    // Selection, page and sorting stay. The text is for a binder without any rows.
    void SetRows(std::vector<CollectionRow> rows, std::string empty_text);
    void FilterHasChanged(); // back to the first page

    int NShownCopies() const;
    CollectionRow RowOf(int card_id) const; // an empty one for a card that isn't there
    void Select(int card_id);

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

protected:
    ~CardPages() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    GUIButton* AddButton(const char* picture, int message, std::string_view help);
    void ApplyFilter();
    void FillTable();
    void ChangeView();
    void TurnPages(int pages);

    const CardFilter& filter_;
    std::vector<CollectionRow> rows_, shown_;
    std::string empty_text_;
    int selected_ = 0;

    Binder* const binder_;
    GUIRef<CollectionTable> table_; // from the first time that it is shown
    bool shows_table_ = false;
    GUIButton *const back_, *const forth_, *const view_;
};
