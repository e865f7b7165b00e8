#include "gallery/pages.h"

#include "gallery/contact_sheet.h"
#include "gallery/drawing_pages.h"

namespace {

constexpr GalleryPage pages[] = {
    {"photographs", DrawPhotographs},
    {"copies", DrawCopies},
    {"runs", DrawRunLengthPicture},
    {"boxes", DrawBoxes},
    {"pie", DrawPie},
    {"contact_sheet", DrawContactSheet, false}, // changes with the art
};

} // namespace

const std::span<const GalleryPage> GalleryPages = pages;
const char* const GalleryFolder = GALLERY_FOLDER;
