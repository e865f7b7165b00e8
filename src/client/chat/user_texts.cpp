#include "client/chat/user_texts.h"

#include "base/text_format.h"
#include "session/login_session.h"

#include <ctime>

void UpdateNameStringPrivilege(std::string& name, uint16_t privilege)
{
    constexpr const char* level_pictures[] = {"", "", "{i}", "{l}", "{w}", "{t}", "{h}", ""};
    constexpr uint16_t judge = 0x8000;
    StrAppend(name, level_pictures[privilege & PrivilegeLevelBits]);
    if (privilege & judge)
        StrAppend(name, "{j}");
}

std::string NameWithID(std::string_view name, uint32_t user_id)
{
    if (Session.AccountFlags & AccountSeesUserIDs)
        return SPrintF("%s @B(%d)@W", name, user_id);
    return std::string(name);
}

std::string WithPaleColours(std::string_view name)
{
    std::string pale(name);
    for (size_t at = pale.find('@'); at != pale.npos; at = pale.find('@', at + 2)) {
        char& code = pale[at + 1];
        code = code == 'B' ? 'S' : code == 'y' ? 'Y' : code;
    }
    return pale;
}

std::string KillEndSymbols(std::string_view name, std::string_view letters)
{
    for (;;) {
        const size_t brace = name.rfind('{');
        if (brace == name.npos || brace + 1 == name.size() ||
            letters.find(name[brace + 1]) == letters.npos)
            return std::string(name);
        name = name.substr(0, brace);
    }
}

std::string LogInTimeText(uint32_t time)
{
    const std::time_t seconds = time;
    std::string text = std::ctime(&seconds);
    KillNewLine(text);
    return text;
}
