#pragma once

// Gallery pages of what the drawing device does.

void DrawPhotographs(); // from a PNG, a JPEG, a TIFF and a Targa file
void DrawCopies();
void DrawRunLengthPicture();
void DrawBoxes();
void DrawPie();
