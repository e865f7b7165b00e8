#pragma once

#include "gui/backdrop_window.h"
#include "gui/text_box.h"

#include <span>

class ColumnarTextBox;

// What the two pages of My Games have in common: their ground, a tab and tables.
class RecordPage : public GUIBackdropWindow {
protected:
    explicit RecordPage(const char* tab_picture);
    ~RecordPage() override = default;

    struct Column {
        const char* Title;
        int Units; // of width
        LineOrder Compare = nullptr;
    };
    ColumnarTextBox* AddTable(std::span<const Column> columns, int unit);
};
