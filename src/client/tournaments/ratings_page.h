#pragma once

#include "client/tournaments/record_page.h"

#include <array>

class GUIButton;

// The lines of the constructed, the limited and the composite list.
using RatingLists = std::array<std::vector<std::string>, 3>;

// In the server's text each line ends in a newline, and a $ stands between the lists.
RatingLists ReadRatingLists(std::string_view text);

// The three rating lists, the composite one at the top. Main thread only.
class RatingDisplayWindow : public RecordPage {
public:
    explicit RatingDisplayWindow(int width);

    void LoadRatingInfo(std::string_view text);

    void LayoutChildren() override;
    void DrawChildren(int x, int y) override;

protected:
    ~RatingDisplayWindow() override = default;

private:
    std::array<ColumnarTextBox*, 3> tables_{}; // in the order of the lists
    GUIButton* const help_;
};
