#pragma once

void DrawMarkup();
void DrawWrappedTexts();
void DrawFonts();
