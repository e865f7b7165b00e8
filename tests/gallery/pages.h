#pragma once

#include <span>

// The pages of the gallery: what the program can draw, for people to look at and for tests to
// compare with stored pictures. A new page is a function and a line in the table.

struct GalleryPage {
    const char* Name;
    void (*Draw)(); // fills the page of CurGfxDevice, whatever its size
    bool IsStored = true;
};
extern const std::span<const GalleryPage> GalleryPages;

// A program or test runs in this folder to find the pages' pictures and the practice world's art.
extern const char* const GalleryFolder;
