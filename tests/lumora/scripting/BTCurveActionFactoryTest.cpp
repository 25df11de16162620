/*
 * Checks the factory that wraps an action in an ease chosen by name. Each sample runs a fresh node
 * through a move of one unit in one second, so its x position is the progress of the curve and can
 * be compared with a formula. Names, and the rate or period that some curves take, are covered
 * separately.
 */
#include "lumora/scripting/BTCurveActionFactory.h"

#include <limits>

#include "engine/actions/ActionTransform.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/LogCapture.h"

namespace lumora {
namespace {

class BTCurveActionFactoryTest : public engine::EngineTest {
protected:
    /// Returns how far an eased action has come after the given part of its time.
    float progressAt(float time, const std::string& ease, float rate = 0) {
        engine::Node* const node = engine::Node::create();
        scene->addChild(node);
        node->runAction(
            BTCurveActionFactory::createEaseAction(engine::MoveTo::create(1, {1, 0}), ease, rate));
        step(1, time);
        return node->getPositionX();
    }
};

TEST_F(BTCurveActionFactoryTest, NamesChooseCurves) {
    // At a quarter of the time EaseIn gives 0.25^2 = 0.0625 and EaseOut gives 0.25^(1/2) = 0.5, so
    // a rate of 0 acts as 2. The last four names leave the progress linear and log nothing.
    const std::pair<const char*, float> cases[] = {
        {"EaseIn", 0.0625f},
        {"EaseOut", 0.5f},
        {"EaseInOut", 0.125f},
        {"EaseSineIn", 0.0761f},
        {"EasingBounceOut", 0.4727f},
        {"EaseQuadraticActionIn", 0.0625f},
        {"EaseQuadraticActionOut", 0.4375f},
        {"EaseCubicActionIn", 0.0156f},
        {"EaseQuarticActionInOut", 0.03125f},
        {"EaseQuinticActionOut", 0.7627f},
        {"EaseCircleActionIn", 0.0318f},
        {"EasingLinear", 0.25f},
        {"EasingInstant", 0.25f},
        {"EaseCustom", 0.25f},
        {"", 0.25f},
    };
    const LogCapture log;
    for (const auto& [ease, progress] : cases)
        EXPECT_NEAR(progressAt(0.25f, ease), progress, 0.0001f) << ease;
    EXPECT_EQ(log.text(), "");
    // Names are case-sensitive. An unknown one falls back to linear progress as well, but is named
    // in the log.
    for (const char* const typo : {"easeIn", "EasingSineIn"}) {
        EXPECT_EQ(progressAt(0.25f, typo), 0.25f);
        EXPECT_NE(log.text().find(typo), std::string::npos) << log.text();
    }
    EXPECT_FALSE(BTCurveActionFactory::createEaseAction(nullptr, "EaseIn", 0));
}

TEST_F(BTCurveActionFactoryTest, RatesAndPeriodsHaveLimits) {
    const float infinity = std::numeric_limits<float>::infinity();
    // Rate 3 gives 0.5^3 = 0.125. An infinite rate is replaced by 2, while finite ones are held
    // between 0.1 and 10.
    EXPECT_EQ(progressAt(0.5f, "EaseIn", 3), 0.125f);
    EXPECT_EQ(progressAt(0.5f, "EaseIn", infinity), progressAt(0.5f, "EaseIn", 2));
    EXPECT_EQ(progressAt(0.5f, "EaseIn", 50), progressAt(0.5f, "EaseIn", 10));
    EXPECT_EQ(progressAt(0.5f, "EaseIn", 0.05f), progressAt(0.5f, "EaseIn", 0.1f));
    // A period of -1 counts as 0.3, and 9 is cut to 5. The last check proves that the period
    // matters at all; otherwise the equalities would say nothing.
    EXPECT_EQ(progressAt(0.2f, "EasingElasticOut", -1), progressAt(0.2f, "EasingElasticOut", 0.3f));
    EXPECT_EQ(progressAt(0.2f, "EasingElasticOut", 9), progressAt(0.2f, "EasingElasticOut", 5));
    EXPECT_NE(progressAt(0.2f, "EasingElasticOut", 5), progressAt(0.2f, "EasingElasticOut", 0.3f));
}

}  // namespace
}  // namespace lumora
