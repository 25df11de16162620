/*
 * Lets a pooled bee leap up from the piece's place and then make for the goal, on a carrier that
 * stays hidden at first. Where the piece sits decides both the animations and the path: from the
 * middle columns the bee darts straight, and from the others it glides along a jump that may dip.
 */
#include "Classes/effects/collect/ColEfxToast.h"

#include "Classes/board/BoardView.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/collect/FlightParts.h"
#include "Classes/game/game.h"

using namespace engine;

namespace {

constexpr float beeScale = 0.9f * 1.15f;
constexpr float hiddenSeconds = 1.0f / 3;
constexpr float fadeSeconds = 0.1f;

// Both ends are absolute positions, hence the added hive. The leap comes down 100 above it, and
// the climb goes on to 190, where the path takes over.
FiniteTimeAction* createRise(const Vec2& hive) {
    constexpr float leapSeconds = 0.5f;
    constexpr float leapHeight = 180;
    constexpr float leapRate = 1.3f;
    constexpr Vec2 leapEnd{0, 100};
    constexpr float climbSeconds = 0.2f;
    constexpr Vec2 climbEnd{0, 190};
    return Sequence::create(
        {EaseOut::create(JumpTo::create(leapSeconds, hive + leapEnd, leapHeight, 1), leapRate),
         MoveTo::create(climbSeconds, hive + climbEnd)});
}

}  // namespace

void ColEfxToast::fly(const GameCandy& /*candy*/) {
    const Vec2 target = aimAtGoal();
    Node* const carrier = addCarrier(getKindZOrder());
    carrier->setVisible(false);
    // The callback below runs later, so it holds a counted reference that keeps the bee alive
    // until then.
    const RefPtr bee(addSkeleton("bee", carrier));
    bee->setScale(beeScale);
    // The animations are named for the side that the bee comes from.
    const std::string from =
        std::string(isInMiddle() ? "middle_" : "") + (target.x > start_.x ? "left" : "right");
    playHitSound("sound_candy_fish_swim.mp3", hiddenSeconds);
    carrier->runAction(Sequence::create({
        DelayTime::create(hiddenSeconds),
        Show::create(),
        CallFunc::create([bee, from] { playOnFlight(bee.get(), "debut_" + from, "goal_" + from); }),
        createRise(start_),
        createPath(target),
        FadeOut::create(fadeSeconds),
        createLanding(),
    }));
}

// The middle is three columns wide, or four on a board of even width.
bool ColEfxToast::isInMiddle() const {
    // Dividing as a float keeps the half. Columns 0 to 8 give 4, so 3 to 5 match, and columns 0 to
    // 7 give 3.5, so 2 to 5 match.
    const auto middle =
        static_cast<float>(game::_IG_TileMap->getMapMinX() + game::_IG_TileMap->getMapMaxX()) / 2;
    return cell_.x > middle - 2 && cell_.x < middle + 2;
}

FiniteTimeAction* ColEfxToast::createPath(const Vec2& target) const {
    constexpr Pace pace{2.0f / 3, 2.0f / 15};
    constexpr float dartShare = 2.0f / 3;
    constexpr float dartRate = 2.5f;
    constexpr float glideRate = 1.1f;
    constexpr float dip = 100;
    constexpr float dipPerRow = 20;
    const float seconds = getSecondsTo(target, pace) + randomBetween(0, 10) / 60;
    if (isInMiddle())
        return EaseIn::create(MoveTo::create(seconds * dartShare, target), dartRate);
    // Height 0 makes the jump a straight line. A negative one bends it downwards, by 100 + 20 * 4
    // = 180 from row 4.
    const float height = OrvUtil::randomInt(0, 1) == 1 ? 0 : -dip - dipPerRow * cell_.y;
    return EaseOut::create(JumpTo::create(seconds, target, height, 1), glideRate);
}
