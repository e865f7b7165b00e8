#include "bench/client/bench_player.h"

#include "base/files.h"
#include "bench/cards/invented_cards.h"
#include "cards/attributes.h"
#include "cards/card_database.h"
#include "practice/world/cards/card_packer.h"
#include "practice/world/updates/list_writer.h"
#include "session/login_session.h"

#include <algorithm>
#include <filesystem>

namespace {

// In the player's folder they hide the world's.
constexpr char card_file[] = "cards.dat";
constexpr const char* file_lists[] = {"master.lst", "updated.lst"};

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

    // The world's lists would have the invented cards replaced by its own.
    for (const char* list : file_lists)
        if (!SaveFile(list, AsBytes(WriteFileList({}))))
            Fail("%s cannot be written", list);
}

} // namespace

Player& StartAnew(const BenchSetting& setting)
{
    static Player player;

    std::filesystem::remove(card_file);
    for (const char* list : file_lists)
        std::filesystem::remove(list);
    ReturnToSignIn(player);
    if (setting.Cards) {
        FillUpCardFile(setting.Cards);
        ReturnToSignIn(player);
    }
    player.StartServer(setting.Server);
    return player;
}

Player& SignInAnew(const BenchSetting& setting)
{
    static int sign_ins = 0;

    Player& player = StartAnew(setting);
    player.SignIn("bencher" + std::to_string(++sign_ins));
    player.Resize(setting.Width, setting.Height);
    return player;
}
