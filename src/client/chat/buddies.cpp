#include "client/chat/buddies.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/chat/user_texts.h"
#include "gui/columnar_text_box.h"

namespace {

constexpr struct {
    BuddyStatus Bit;
    const char* Text;
} activities[] = {
    {BuddyIsTrading, "trading"},
    {BuddyIsDrafting, "drafting"},
    {BuddyPlaysSealed, "playing sealed-deck"},
    {BuddyPlaysConstructed, "playing constructed"},
};

std::string TimeText(const Buddy& buddy)
{
    if (!buddy.LogInTime)
        return ".";
    return SPrintF(
        GetFormat(buddy.Status ? " since %s" : ".  Last login time: %s."),
        LogInTimeText(buddy.LogInTime));
}

} // namespace

std::vector<Buddy> ReadBuddies(ByteView packet)
{
    std::vector<Buddy> buddies;
    ByteReader reader(packet);
    for (int count = reader.At(12).U8(); count > 0; --count) {
        Buddy buddy = {
            .ID = reader.U32(),
            .LogInTime = reader.U32(),
            .Name = reader.Part(reader.U8()).Text(),
            .Rating = reader.U16(),
            .Status = reader.U16(),
            .Privilege = reader.U16(),
        };
        if (!reader.Ok())
            break;
        buddies.push_back(std::move(buddy));
    }
    return buddies;
}

std::string BuddyRow(const Buddy& buddy)
{
    std::string name = CellText(buddy.Name);
    UpdateNameStringPrivilege(name, buddy.Privilege);
    if (!buddy.Status)
        return SPrintF(
            "@A%s&@A%d&@A%s%s", name, buddy.Rating, GetString("Not logged in"), TimeText(buddy));

    std::string status = SPrintF("%s%s", GetString("Logged in"), TimeText(buddy));
    for (const auto& [bit, text] : activities)
        if (buddy.Status & bit)
            StrAppend(status, "; " + GetString(text));
    const char* const colour = buddy.Status & BuddyIsYellow    ? "@y"
                               : buddy.Status & BuddyIsPlaying ? "@R"
                                                               : "@K";
    return SPrintF("%s%s&@K%d&@K%s.", colour, name, buddy.Rating, status);
}
