#pragma once

class TextLine;

// Orders the lines of a table by a time in their Data4, where 0 is later than all others. A
// comparison for ColumnarTextBox::AddColumn.
int TimeCompare(const TextLine& a, const TextLine& b);
