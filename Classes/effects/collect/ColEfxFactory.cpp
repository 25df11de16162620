/*
 * Chooses the class of flight for a kind of goal and hangs the new flight on the level screen. The
 * flight does nothing until the caller starts it, but it counts as being in the air from its
 * construction. Each one therefore has to be started, or the count stays up until it is reset.
 */
#include "Classes/effects/collect/ColEfxFactory.h"

#include "Classes/board/LevelScreen.h"
#include "Classes/effects/collect/ColEfxBall.h"
#include "Classes/effects/collect/ColEfxBell.h"
#include "Classes/effects/collect/ColEfxCandyFilbert.h"
#include "Classes/effects/collect/ColEfxCandyjar.h"
#include "Classes/effects/collect/ColEfxCoin.h"
#include "Classes/effects/collect/ColEfxDoughnut.h"
#include "Classes/effects/collect/ColEfxGift.h"
#include "Classes/effects/collect/ColEfxPenguin.h"
#include "Classes/effects/collect/ColEfxPiggy.h"
#include "Classes/effects/collect/ColEfxRabbit.h"
#include "Classes/effects/collect/ColEfxToast.h"
#include "Classes/effects/collect/ColEfxUfo.h"
#include "Classes/effects/collect/ColEfxWindmill.h"
#include "Classes/game/game.h"

namespace {

// Kinds without a journey of their own fall to the default, the plain picture flight. That
// includes the kinds which ColEfx counts at once without flying.
ColEfx* createFlight(WIN_CANDY kind) {
    switch (kind) {
        case WIN_CANDY_DROP_1:
        case WIN_CANDY_DROP_2:
        case WIN_CANDY_DROP_3:
        case WIN_CANDY_DROP_4:
        case WIN_CANDY_DROP_5:
        case WIN_CANDY_DROP_6:
        case WIN_CANDY_DROP_7:
        case WIN_CANDY_DROP_8:
            return engine::create<ColEfxCandyFilbert>();
        case WIN_CANDY_DROP_BIG_1:
        case WIN_CANDY_DROP_BIG_2:
        case WIN_CANDY_DROP_BIG_3:
            // This class adds no behaviour: the flight reads the size from the piece's side, and
            // picks its speed and springs by that.
            return engine::create<ColEfxCandyFilbertBig>();
        case WIN_CANDY_RABBIT:
            return engine::create<ColEfxRabbit>();
        case WIN_CANDY_DOUGHNUT:
        case WIN_CANDY_CANDYJAR:
        case WIN_CANDY_PEARL:
            return engine::create<ColEfxDoughnut>();
        case WIN_CANDY_PIGGY:
            return engine::create<ColEfxPiggy>();
        case WIN_CANDY_TOAST:
            return engine::create<ColEfxToast>();
        case WIN_CANDY_UFO:
            return engine::create<ColEfxUfo>();
        case WIN_CANDY_DIAMOND:
            return engine::create<ColEfxWindmill>();
        case WIN_CANDY_COIN:
            return engine::create<ColEfxCoin>();
        case WIN_CANDY_BELL:
            return engine::create<ColEfxBell>();
        case WIN_CANDY_EGG:
            return engine::create<ColEfxPenguin>();
        case WIN_CANDY_GIFT:
            return engine::create<ColEfxGift>();
        case WIN_CANDY_NEST:
            return engine::create<ColEfxCandyjar>();
        case WIN_CANDY_BALL:
            return engine::create<ColEfxBall>();
        default:
            return engine::create<ColEfx>();
    }
}

}  // namespace

ColEfx* ColEfxFactory::create(WIN_CANDY kind) {
    ColEfx* const flight = createFlight(kind);
    // The parent keeps the flight alive until its landing removes it. Without an owner, the
    // carrier's weak pointers would find no flight, and the goal would not be counted down.
    game::_lyGame->addChild(flight);
    // A caller that wants a forced flight has to call setForceFly() before startFlyAnim(), because
    // subclasses choose their target as they start.
    return flight;
}
