#include "client/tournaments/record_page.h"

#include "gfx/gfx_device.h"
#include "gui/columnar_text_box.h"

RecordPage::RecordPage(const char* tab_picture)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menublue.tga"), 0, 0)
{
    Icon = CurGfxDevice->LoadTexture(tab_picture);
}

ColumnarTextBox* RecordPage::AddTable(std::span<const Column> columns, int unit)
{
    auto* const table = new ColumnarTextBox(0, 0, 0, 0);
    table->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    AddChild(table);
    for (const auto& [title, units, compare] : columns)
        table->AddColumn(title, units * unit, compare);
    return table;
}
