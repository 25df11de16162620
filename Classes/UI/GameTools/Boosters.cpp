/*
 * Draws a random gift and builds booster icons for the screens that give boosters away.
 */
#include "Classes/UI/GameTools/Boosters.h"

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/OrvUtil.h"

s_boost_cfg drawBoosterGift(std::span<const s_boost_cfg> gifts) {
    s_boost_cfg gift = OrvUtil::pick(gifts);
    gift.count = OrvUtil::randomInt(gift.minimum, gift.maximum);
    return gift;
}

engine::Node* addBoosterIcon(engine::Node* parent, int type) {
    // The range test must come before the lookup, because the type is used directly as an index.
    if (!parent || type < 0 || type >= std::ssize(BOOST_CCBI))
        return nullptr;
    engine::Node* const icon = createFadingScene(BOOST_CCBI[type]);
    parent->addChild(icon);
    return icon;
}
