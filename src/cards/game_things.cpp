#include "cards/game_things.h"

std::vector<GameThing*> GThingList;
std::vector<ContinuousEffect*> ContinuousEffectList;

GameThing::GameThing()
{
    GThingList.push_back(this);
}

GameThing::~GameThing()
{
    while (!Effects.empty())
        delete Effects.back(); // which takes itself out
    std::erase(GThingList, this);
}

ContinuousEffect::ContinuousEffect(GameThing* owner) : Owner(owner)
{
    if (Owner)
        Owner->Effects.push_back(this);
    ContinuousEffectList.push_back(this);
}

ContinuousEffect::~ContinuousEffect()
{
    if (Owner)
        std::erase(Owner->Effects, this);
    std::erase(ContinuousEffectList, this);
}
