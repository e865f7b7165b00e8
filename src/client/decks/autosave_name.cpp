#include "client/decks/autosave_name.h"

#include "base/text_format.h"
#include "session/login_session.h"

std::string AutosaveName(uint32_t game_id)
{
    constexpr uint32_t tournament_bit = 0x80000000;
    return SPrintF("autosave/%i%i.dec", Session.MyUserID, game_id & ~tournament_bit);
}
