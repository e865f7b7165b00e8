#include "gui/time_compare.h"

#include "gui/columnar_text_box.h"

int TimeCompare(const TextLine& a, const TextLine& b)
{
    const auto time = [](const TextLine& line) { return line.Data4 ? line.Data4 : INT32_MAX; };
    const int order = (time(a) > time(b)) - (time(a) < time(b));
    return ColumnSortDir ? order : -order;
}
