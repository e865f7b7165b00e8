#pragma once

#include "build_folders.h"
#include "gallery/png_file.h"
#include "gfx/gfx_device.h"

#include <gtest/gtest.h>

#include <cstdlib>

// Compares the screen with a picture in SUBJECT/stored. With RENEW_PICTURES set, it becomes that
// picture.
inline void ExpectStoredPicture(const std::string& subject, const std::string& name)
{
    const std::string stored = TestsFolder + "/" + subject + "/stored/" + name + ".png";
    const auto screen = CurGfxDevice->ScreenCapture();
    if (std::getenv("RENEW_PICTURES")) {
        EXPECT_TRUE(WritePng(*screen, stored));
    }
    if (screen->RGBData == ReadImage(stored).RGBData)
        return;
    const std::string changed = WorldFolder + "/changed_" + name + ".png";
    EXPECT_TRUE(WritePng(*screen, changed));
    ADD_FAILURE() << "Compare " << changed;
}
