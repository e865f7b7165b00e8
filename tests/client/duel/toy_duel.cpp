#include "client/duel/toy_duel.h"

#include "client/duel/prompt_bar.h"

PlayerOptions Holding(std::initializer_list<practice::ToyCard> cards)
{
    std::string hand;
    for (const practice::ToyCard card : cards)
        hand += (hand.empty() ? "" : ",") + std::to_string(card);
    return {.Server = {"--duel", "play", "--hand", hand}, .Width = 1280, .Height = 800};
}

ValdrinCardWindow* CardIn(int card_id, ZoneKind kind, int seat)
{
    for (const ValdrinThing& thing : TheDuel().ZoneWindows().Window(kind, seat).Content.Things)
        if (thing.Value(ATTR_CARD_ID) == card_id && !thing.LinkCopy)
            return CardOfThing(thing.ThingId);
    return nullptr;
}

ValdrinCardWindow* InHand(int card_id)
{
    return CardIn(card_id, ZoneKind::Hand);
}

ValdrinCardWindow* Theirs(int card_id)
{
    return CardIn(card_id, ZoneKind::InPlay, 1);
}

void GoOnUntilAsked(Player& player, std::string_view text)
{
    constexpr int most_questions = 100;
    for (int questions = 0; questions < most_questions; ++questions) {
        LetCardsLand(player);
        if (player.The<PromptingWindow>()->Shown().Text.starts_with(text))
            return;
        player.Click("OK");
    }
    player.GiveUp("the game never asks that");
}

void BeginToyGame(Player& player)
{
    player.SignIn();
    player.Click("No");
    Resolve(player);
}

void Resolve(Player& player)
{
    GoOnUntilAsked(player, "Play a land");
}

void GoToNextTurn(Player& player)
{
    player.Click("OK");
    Resolve(player);
}
