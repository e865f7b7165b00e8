#include "bench/client/bench_player.h"

#include "base/files.h"
#include "bench/cards/invented_cards.h"
#include "cards/attributes.h"
#include "cards/card_database.h"
#include "client/session/login_session.h"
#include "practice/world/cards/card_packer.h"
#include "practice/world/updates/list_writer.h"

#include <algorithm>
#include <filesystem>

namespace {

// In the player's folder it hides the world's.
constexpr char card_file[] = "cards.dat";

// The client reads its cards anew on the way.
void ReturnToSignIn(Player& player)
{
    Session.LogOut();
    player.Settle();
}

// The practice cards stay, since the server deals them.
void FillUpCardFile(int count)
{
    std::vector<AttrList> records;
    int last_number = 0;
    for (const auto& card : CardData) {
        records.push_back(CloneAttributeList(*card));
        last_number = std::max(last_number, BaseCardNumber(GetAttrValue(ATTR_CARD_ID, 0, *card)));
    }
    const int missing = std::max(count - int(records.size()), 0);
    std::ranges::move(InventCards(missing, last_number + 1), std::back_inserter(records));
    if (!SaveFile(card_file, PackCards(records)))
        Fail("%s cannot be written", card_file);
}

} // namespace

Player& SignInAnew(const BenchSetting& setting)
{
    static Player player;
    static int sign_ins = 0;

    // The world's lists would have the invented cards replaced by its own.
    for (const char* list : {"master.lst", "updated.lst"})
        if (!SaveFile(list, AsBytes(WriteFileList({}))))
            Fail("%s cannot be written", list);
    std::filesystem::remove(card_file);
    ReturnToSignIn(player);
    if (setting.Cards) {
        FillUpCardFile(setting.Cards);
        ReturnToSignIn(player);
    }
    player.StartServer(setting.Server);
    player.SignIn("bencher" + std::to_string(++sign_ins));
    player.Resize(setting.Width, setting.Height);
    return player;
}
