/*
 * Turns an effect kind into a new effect that has not been started. A kind with its own class
 * needs no arguments, while the three colour bomb kinds that share EfxRainbowLight tell it which
 * one they are. The caller still has to call start().
 */
#include "Classes/effects/clear/EfxCandyDieFactory.h"

#include "Classes/effects/clear/EfxCandyBigBomb.h"
#include "Classes/effects/clear/EfxCandyBomb.h"
#include "Classes/effects/clear/EfxCandyCross.h"
#include "Classes/effects/clear/EfxCandyLine.h"
#include "Classes/effects/clear/EfxCandyVMonster.h"
#include "Classes/effects/clear/EfxRainbowLight.h"
#include "Classes/effects/clear/EfxRainbowLightKillAll.h"

EfxCandyDie* EfxCandyDieFactory::create(EFX_TYPE kind) {
    switch (kind) {
        case EFX_TYPE_V:
            return engine::create<EfxCandyV>();
        case EFX_TYPE_BOMB:
            return engine::create<EfxCandyBomb>();
        case EFX_TYPE_SMALL_CROSS:
            return engine::create<EfxCandySmallCross>();
        case EFX_TYPE_BIG_CROSS:
            return engine::create<EfxCandyBigCross>();
        case EFX_TYPE_BIG_BOMB:
            return engine::create<EfxCandyBigBomb>();
        case EFX_TYPE_RAINBOW:
        case EFX_TYPE_RAINBOW_BOMB:
        case EFX_TYPE_RAINBOW_HV:
            // The constructor takes the kind, whereas engine::create() hands its arguments to
            // init(), so this one is built with new and pooled here.
            return engine::poolIfInitialised(new EfxRainbowLight(kind), true);
        case EFX_TYPE_RAINBOW_ALL:
            return engine::create<EfxRainbowLightKillAll>();
        case EFX_TYPE_MONSTER_BOMB:
            return engine::create<EfxCandyBombMonster>();
        case EFX_TYPE_MONSTER_V:
            return engine::create<EfxCandyVMonster>();
        // EFX_TYPE_H has no case of its own and is served here.
        default:
            return engine::create<EfxCandyH>();
    }
}
