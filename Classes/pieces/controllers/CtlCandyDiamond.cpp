/*
 * Steps each windmill to the next colour code found in the level's first spawn rule.
 */
#include "Classes/pieces/controllers/CtlCandyDiamond.h"

#include <algorithm>

#include "Classes/board/level/CtlLevelData.h"

namespace {

bool isLevelColor(CANDY_COLOR color) {
    const SpawnRule& rule = CtlLevelData::getInstance()->getFirstRule();
    return std::any_of(rule.begin(), rule.end(),
                       [color](const s_drop_candy_mes& entry) { return entry.color == color; });
}

}  // namespace

void CtlCandyDiamond::startCandyDiamond() {
    for (const auto& windmill : getPieces()) {
        CANDY_COLOR color = windmill->getColor();
        // The tries cover each code from 1 to CANDY_COLOR_PINK once, the windmill's own last.
        // Without a match it keeps its colour. After CANDY_COLOR_PINK the remainder is 0, so the
        // search resumes at 1.
        for (int tries = 0; tries < CANDY_COLOR_PINK; tries++) {
            color = static_cast<CANDY_COLOR>(color % CANDY_COLOR_PINK + 1);
            if (isLevelColor(color)) {
                windmill->setColor(color);
                break;
            }
        }
    }
}
