#pragma once

#include <span>

class GUIObject;

// The pages of the gallery: what the program can draw and what its windows do, for people to look
// at and for tests to compare with stored pictures. A new page is a function and a line in the
// table.

struct GalleryPage {
    const char* Name;
    void (*Draw)() = nullptr;                // paints it, whatever its size
    void (*Fill)(GUIObject& page) = nullptr; // or puts windows on it
    bool IsStored = true;
    int Width = 0, Height = 0; // that show all of it; 0 where any size does
};
extern const std::span<const GalleryPage> GalleryPages;
extern const std::span<const GalleryPage> CardPages; // they need PrepareCards

// Makes the page the only thing that the toolkit shows.
void ShowPage(const GalleryPage& page);

// The same on a screen of the page's own size, and draws it until all its pictures are there.
void ShowWholePage(const GalleryPage& page);
