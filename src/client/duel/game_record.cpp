#include "client/duel/game_record.h"

#include "base/log.h"
#include "base/text_format.h"
#include "gfx/gfx_device.h"
#include "gfx/true_color_bitmap.h"

GameRecord GameRecordMode = GameRecord::Off;

namespace {

int GameRecordFrameNumber = 1;

} // namespace

void NoteStateForGameRecord()
{
    if (GameRecordMode == GameRecord::Armed)
        GameRecordMode = GameRecord::PictureIsDue;
}

void SaveGameRecordPicture()
{
    if (GameRecordMode != GameRecord::PictureIsDue)
        return;
    GameRecordMode = GameRecord::Armed;
    const std::string name = StringPrintF("scn%.4d.tga", GameRecordFrameNumber++);
    if (!CurGfxDevice->ScreenCapture()->WriteTGAFile(name))
        Log("could not write %s", name.c_str());
}
