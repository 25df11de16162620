#include "tests/tools/FreshProgress.h"

#include <memory>

#include "Classes/game/CtlLifeCD.h"
#include "Classes/game/PlayerData.h"

FreshProgress::FreshProgress() {
    restart();
}

FreshProgress::~FreshProgress() {
    CtlLifeCD::getInstance()->stop();
}

void FreshProgress::restart() {
    CtlLifeCD::getInstance()->stop();
    // The singleton cannot be replaced, so it is destroyed and reconstructed in place.
    PlayerData* const player = PlayerData::getInstance();
    std::destroy_at(player);
    std::construct_at(player);
}
