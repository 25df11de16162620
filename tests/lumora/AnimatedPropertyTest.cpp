/*
 * Plays small scenes and checks what an animated property does to a node at the start, on the way
 * and at the end. Many tests go through animate, which builds a scene with one child and two
 * keyframes one second apart; wait then moves the time on and the test reads the node. Others
 * build their own scene, for a path, a late first keyframe or several sequences, or call the ease
 * actions and ORVNodePropertyHelper directly. Where the log is compared, it has to be empty for
 * known names and hold exact lines for unknown ones.
 */
#include "engine/actions/Action.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/Tween.h"
#include "engine/base/EngineConfig.h"
#include "engine/sprite/VideoPlayer.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/ui/Control.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"
#include "engine_ext/sprite/KelmFrameActionSprite.h"
#include "lumora/actions/TimelineEases.h"
#include "lumora/timeline/ORVNodePropertyHelper.h"
#include "skeleton/SkeletonNode.h"
#include "tests/lumora/TimelineTest.h"
#include "tests/skeleton/SkeletonFixture.h"
#include "tests/tools/RecordingBridge.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::Vec2;

/// Checks a node's state while one property is animated between two values over one second.
class AnimatedPropertyTest : public TimelineTest {
protected:
    // Registers T under the node type "Animated", so that the root's one child becomes a T, and
    // shows the scene with its sequence playing by itself. The easing belongs to the first
    // keyframe and shapes the way to the second. The result is null if the child is not a T.
    template <typename T>
    T* animate(const std::string& property, const SceneValue& from, const SceneValue& to,
               SceneEasing easing = EasingType::Linear) {
        registerType<T>("Animated");
        SceneBuilder builder;
        const SceneSequence sequence = builder.sequence("change", 1);
        builder.autoPlay(sequence)
            .root("CCNode")
            .child("Animated")
            .animate(sequence, property, {{0, from, easing}, {1, to}});
        Node* const root = show(builder);
        return dynamic_cast<T*>(root->getChildren().front());
    }
};

TEST_F(AnimatedPropertyTest, EveryEasingBendsTheWay) {
    namespace tween = engine::tween;
    const auto line = [](float t) { return t; };
    // Pairs an easing type with the curve it has to follow. The 3 in the rate and elastic curves
    // is the parameter that the keyframes get below. The last entry is a number outside the known
    // types, which has to fall back to a straight line and be logged.
    const struct {
        EasingType type;
        float (*curve)(float);
    } cases[] = {
        {EasingType::Instant, [](float) { return 1.0f; }},
        {EasingType::Linear, line},
        {EasingType::RateIn, [](float t) { return tween::easeIn(t, 3); }},
        {EasingType::RateOut, [](float t) { return tween::easeOut(t, 3); }},
        {EasingType::RateInOut, [](float t) { return tween::easeInOut(t, 3); }},
        {EasingType::ElasticIn, [](float t) { return tween::elasticIn(t, 3); }},
        {EasingType::ElasticOut, [](float t) { return tween::elasticOut(t, 3); }},
        {EasingType::ElasticInOut, [](float t) { return tween::elasticInOut(t, 3); }},
        {EasingType::BounceIn, tween::bounceIn},
        {EasingType::BounceOut, tween::bounceOut},
        {EasingType::BounceInOut, tween::bounceInOut},
        {EasingType::BackIn, tween::backIn},
        {EasingType::BackOut, tween::backOut},
        {EasingType::BackInOut, tween::backInOut},
        {EasingType::SineIn, tween::sineIn},
        {EasingType::SineOut, tween::sineOut},
        {EasingType::SineInOut, tween::sineInOut},
        {EasingType::ExponentialIn, tween::exponentialIn},
        {EasingType::ExponentialOut, tween::exponentialOut},
        {EasingType::ExponentialInOut, tween::exponentialInOut},
        {EasingType::CircleIn, tween::circleIn},
        {EasingType::CircleOut, tween::circleOut},
        {EasingType::CircleInOut, tween::circleInOut},
        {EasingType::QuadraticIn, tween::quadraticIn},
        {EasingType::QuadraticOut, tween::quadraticOut},
        {EasingType::QuadraticInOut, tween::quadraticInOut},
        {EasingType::CubicIn, tween::cubicIn},
        {EasingType::CubicOut, tween::cubicOut},
        {EasingType::CubicInOut, tween::cubicInOut},
        {EasingType::QuarticIn, tween::quarticIn},
        {EasingType::QuarticOut, tween::quarticOut},
        {EasingType::QuarticInOut, tween::quarticInOut},
        {EasingType::QuinticIn, tween::quinticIn},
        {EasingType::QuinticOut, tween::quinticOut},
        {EasingType::QuinticInOut, tween::quinticInOut},
        {static_cast<EasingType>(36), line},
    };
    for (const auto& [type, curve] : cases) {
        SCOPED_TRACE(static_cast<int>(type));
        const Node* const node = animate<Node>("position", position(0, 0), position(100, 0), {type, 3});
        EXPECT_EQ(0, node->getPositionX());
        wait(0.3f);
        // After 0.3 of the second, x is the curve's value times 100: 30 for Linear, and already
        // 100 for Instant.
        EXPECT_NEAR(100 * curve(0.3f), node->getPositionX(), 0.001f);
        wait(0.7f);
        EXPECT_EQ(100, node->getPositionX());
    }
    EXPECT_EQ("ORVReader: Unknown easing type 36\n", log.text());

    // Four numbers instead of a type describe a cubic Bezier curve, here the one that CSS calls
    // ease. Halfway in time it has covered about 80 percent of the way.
    const Node* const node =
        animate<Node>("position", position(0, 0), position(100, 0), {0.25f, 0.1f, 0.25f, 1});
    wait(0.5f);
    EXPECT_NEAR(80.2f, node->getPositionX(), 0.1f);
}

TEST_F(AnimatedPropertyTest, AJumpShowsInTheFrameThatReachesItsKeyframe) {
    SceneBuilder builder;
    const SceneSequence sequence = builder.sequence("jump", 1);
    builder.autoPlay(sequence).root("CCNode").animate(
        sequence, "position", {{0.5f, position(0, 0), EasingType::Instant}, {1, position(100, 0)}});
    const Node* const node = show(builder);
    wait(0.25f);
    EXPECT_EQ(0, node->getPositionX());
    wait(0.25f);
    EXPECT_EQ(100, node->getPositionX());
}

/// An action that moves x from 0 to a distance in one second. Its reverse moves the other way.
class Slide : public engine::ActionInterval {
public:
    bool init(float distance) {
        distance_ = distance;
        return initWithDuration(1);
    }
    // Negating the distance makes the reverse run from 0 to -distance, so the sign of x tells
    // which of the two is playing.
    Slide* reverse() const override { return engine::create<Slide>(-distance_); }
    void update(float progress) override { target_->setPositionX(distance_ * progress); }

private:
    float distance_ = 0;
};

TEST_F(AnimatedPropertyTest, EasesRunBackwardsWhereTheirActionDoes) {
    // Runs the reverse on a new node and returns its x after a quarter of the second, so that no
    // earlier run can have moved the node.
    const auto placeOfReverse = [&](const engine::ActionInterval* ease) {
        Node* const node = Node::create();
        scene->addChild(node);
        node->runAction(ease->reverse());
        wait(0.25f);
        return node->getPositionX();
    };
    // Instant is at its end at once, in reverse too, hence the full -100 after a quarter of the
    // time.
    EXPECT_EQ(-100, placeOfReverse(ORVEaseInstant::create(engine::create<Slide>(100.0f))));
    EaseBezierByTimeAction* const curve = EaseBezierByTimeAction::create(engine::create<Slide>(100.0f));
    curve->setBezierParamer(0.1f, 0.2f, 0.3f, 0.4f);
    // Running backwards swaps the ends of the curve, so its four numbers count in the opposite
    // order: 0.1, 0.2, 0.3, 0.4 becomes 0.4, 0.3, 0.2, 0.1.
    EXPECT_FLOAT_EQ(-100 * engine::tween::bezierByTime(0.4f, 0.3f, 0.2f, 0.1f, 0.25f), placeOfReverse(curve));

    // Around a DelayTime neither ease has a reverse. The result is null, so a caller has to check
    // it before running it.
    EXPECT_FALSE(ORVEaseInstant::create(engine::DelayTime::create(1))->reverse());
    EXPECT_FALSE(EaseBezierByTimeAction::create(engine::DelayTime::create(1))->reverse());
}

TEST_F(AnimatedPropertyTest, PlainNodesMoveTurnAndFade) {
    // The middle column tells how a property gets from one value to the other. Numbers blend, as
    // opacity does from 200 over 150 to 100. visible has nothing in between and stays 0 until its
    // keyframe. rotation goes from 350 to 10 through 180, by the plain numbers and not by the
    // short way over 0. Pairs are read by their second number, so a mix-up with the first would
    // show.
    const struct {
        const char* name;
        SceneValue from;
        SceneValue to;
        std::function<float(const Node&)> get;
        float start;
        float middle;
        float end;
    } cases[] = {
        {"color", color3(0, 0, 0), color3(0, 100, 0), [](const Node& n) { return float(n.getColor().g); }, 0,
         50, 100},
        {"opacity", values::byte(200), values::byte(100), [](const Node& n) { return float(n.getOpacity()); },
         200, 150, 100},
        {"visible", check(false), check(true), [](const Node& n) { return float(n.isVisible()); }, 0, 0, 1},
        {"rotation", degrees(350), degrees(10), [](const Node& n) { return n.getRotation(); }, 350, 180, 10},
        {"rotationX", degrees(0), degrees(10), [](const Node& n) { return n.getRotationSkewX(); }, 0, 5, 10},
        {"rotationY", degrees(0), degrees(10), [](const Node& n) { return n.getRotationSkewY(); }, 0, 5, 10},
        {"position", position(1, 2), position(3, 4), [](const Node& n) { return n.getPositionY(); }, 2, 3, 4},
        {"scale", scaleLock(1, 2), scaleLock(1, 4), [](const Node& n) { return n.getScaleY(); }, 2, 3, 4},
        {"skew", floatXY(1, 2), floatXY(1, 4), [](const Node& n) { return n.getSkewY(); }, 2, 3, 4},
    };
    for (const auto& [name, from, to, get, start, middle, end] : cases) {
        SCOPED_TRACE(name);
        const Node& node = *animate<Node>(name, from, to);
        EXPECT_EQ(start, get(node));
        wait(0.5f);
        EXPECT_NEAR(middle, get(node), 0.001f);
        wait(0.5f);
        EXPECT_EQ(end, get(node));
    }
    EXPECT_EQ("", log.text());
}

TEST_F(AnimatedPropertyTest, ParticleSettingsMoveWithTheirVariance) {
    using System = PyrelEngineParticleSystemQuad;
    const struct {
        const char* name;
        std::function<Vec2(const System&)> get;
    } cases[] = {
        {"posVar", [](const System& s) { return s.getPosVar(); }},
        {"gravity", [](const System& s) { return s.getGravity(); }},
        {"speed", [](const System& s) { return Vec2(s.getSpeed(), s.getSpeedVar()); }},
        {"life", [](const System& s) { return Vec2(s.getLife(), s.getLifeVar()); }},
        {"startSize", [](const System& s) { return Vec2(s.getStartSize(), s.getStartSizeVar()); }},
        {"endSize", [](const System& s) { return Vec2(s.getEndSize(), s.getEndSizeVar()); }},
        {"startSpin", [](const System& s) { return Vec2(s.getStartSpin(), s.getStartSpinVar()); }},
        {"endSpin", [](const System& s) { return Vec2(s.getEndSpin(), s.getEndSpinVar()); }},
        {"angle", [](const System& s) { return Vec2(s.getAngle(), s.getAngleVar()); }},
        {"tangentialAccel",
         [](const System& s) { return Vec2(s.getTangentialAccel(), s.getTangentialAccelVar()); }},
        {"radialAccel", [](const System& s) { return Vec2(s.getRadialAccel(), s.getRadialAccelVar()); }},
        {"startRadius", [](const System& s) { return Vec2(s.getStartRadius(), s.getStartRadiusVar()); }},
        {"endRadius", [](const System& s) { return Vec2(s.getEndRadius(), s.getEndRadiusVar()); }},
        {"rotatePerSecond",
         [](const System& s) { return Vec2(s.getRotatePerSecond(), s.getRotatePerSecondVar()); }},
    };
    for (const auto& [name, get] : cases) {
        SCOPED_TRACE(name);
        // Both halves have to move: the value from 2 over 3 to 4 and the variance from 0.5 over 1
        // to 1.5. These numbers are exact in binary, so the comparison needs no tolerance.
        const System& system = *animate<System>(name, floatVar(2, 0.5f), floatVar(4, 1.5f));
        EXPECT_EQ(Vec2(2, 0.5f), get(system));
        wait(0.5f);
        EXPECT_EQ(Vec2(3, 1), get(system));
        wait(0.5f);
        EXPECT_EQ(Vec2(4, 1.5f), get(system));
    }
}

TEST_F(AnimatedPropertyTest, SpritesChangeTheirPictureAtTheKeyframe) {
    // The two pictures differ in size, so the sprite's width tells which one it shows: 2 or 4.
    folder.paint("a.png", 2, 2, [](int, int) { return engine::red; });
    folder.paint("b.png", 4, 4, [](int, int) { return engine::red; });

    const auto* const sprite =
        animate<engine::Sprite>("displayFrame", spriteFrame("a.png"), spriteFrame("b.png"));
    EXPECT_EQ(2, sprite->getContentSize().width);
    wait(0.9f);
    EXPECT_EQ(2, sprite->getContentSize().width);
    wait(0.1f);
    EXPECT_EQ(4, sprite->getContentSize().width);

    const auto* const counter = animate<KelmFrameActionSprite>("frameIndex", byte(0), byte(10));
    wait(0.55f);
    // Fractions are cut off, not rounded: 0.55 of the way to 10 is 5.5 and gives frame 5.
    EXPECT_EQ(5, counter->getFrameIndex());
    wait(0.45f);
    EXPECT_EQ(10, counter->getFrameIndex());

    const auto* const shaded = animate<engine::Sprite>("useMaterial", check(true), check(false));
    EXPECT_TRUE(shaded->getMaterialEnable());
    wait(1);
    EXPECT_FALSE(shaded->getMaterialEnable());
}

TEST_F(AnimatedPropertyTest, LabelsControlsAndVideos) {
    const auto* const label = animate<engine::Label>("string", text("one"), text("two"));
    // The first keyframe's text arrives with the first step of time, unlike the numbers in
    // PlainNodesMoveTurnAndFade, which are there at once.
    EXPECT_EQ("", label->getString()) << "the file's own text";
    wait(0.5f);
    EXPECT_EQ("one", label->getString());
    wait(0.5f);
    EXPECT_EQ("two", label->getString());

    const auto* const control = animate<engine::Control>("enabled", check(true), check(false));
    EXPECT_TRUE(control->isEnabled());
    wait(1);
    EXPECT_FALSE(control->isEnabled());

    // The first flag keeps the aspect ratio and the second one loops. Both differ between the
    // keyframes, so the change has to carry the whole setting and not just the file name.
    const auto* const video =
        animate<engine::VideoPlayer>("videoConfig", videoConfig("a", true), videoConfig("b", false, true));
    EXPECT_EQ("a", video->getFileName());
    EXPECT_TRUE(video->isKeepAspectRatioEnabled());
    wait(1);
    EXPECT_EQ("b", video->getFileName());
    EXPECT_TRUE(video->isLooping());
}

TEST_F(AnimatedPropertyTest, ALabelGoesBackToItsTranslation) {
    const auto older = localization("older");
    const auto newer = localizationV2("newer", "texts.plist");
    // A label can have a stored text and up to two translations. The expected key shows their
    // rank: localizationV2 goes before localization, and that before the stored text.
    const struct {
        const char* type;
        std::vector<std::pair<const char*, SceneValue>> translations;
        const char* key;
    } cases[] = {
        {"CCLabelTTF", {}, "stored"},
        {"CCLabelTTF", {{"localization", older}}, "older"},
        {"CCLabelTTF", {{"localization", older}, {"localizationV2", newer}}, "newer"},
        {"CCLabelPlus", {{"localization", older}}, "older"},
        {"CCOrvLabel", {{"localizationV2", newer}}, "newer"},
    };
    for (const auto& [type, translations, key] : cases) {
        SCOPED_TRACE(std::string(type) + " " + key);
        SceneBuilder builder;
        const SceneSequence change = builder.sequence("change", 1);
        // Has no keyframes for the text, so playing it has to undo what "change" left behind.
        builder.sequence("rest", 1);
        const SceneNode node = builder.root("CCNode").child(type).set("string", text("stored"));
        for (const auto& [name, value] : translations)
            node.set(name, value);
        node.animate(change, "string", {{0.5f, text("one")}, {1, text("two")}});
        const Node* const shown = show(builder)->getChildren().front();
        // The label is either the shown node itself or its first child, depending on the type.
        const Node* const first = shown->getChildren().empty() ? shown : shown->getChildren().front();
        const engine::Label& label = dynamic_cast<const engine::Label&>(*first);

        player().runAnimations("change");
        // The first keyframe comes at 0.5, so the label still has its own key when "change"
        // starts.
        EXPECT_EQ(key, label.getLocalizationKey());
        wait(1);
        EXPECT_EQ("two", label.getLocalizationKey());
        player().runAnimations("rest");
        EXPECT_EQ(key, label.getLocalizationKey());
    }
}

TEST_F(AnimatedPropertyTest, EachKeyframeStartsItsVideoOnce) {
    RecordingBridge app;
    app.answer("open", true);
    SceneBuilder builder;
    const SceneSequence sequence = builder.sequence("films", 3);
    builder.autoPlay(sequence)
        .root("CCNode")
        .child("CCVideoPlayer")
        .animate(sequence, "videoConfig",
                 {{0, videoConfig("/a", true)}, {1, videoConfig("/b")}, {2, videoConfig("/c", false, true)}});
    show(builder);
    // Many small steps and not one long wait, so that a keyframe applied again in a later frame
    // would show as a second opening.
    step(200);
    std::string opened;
    for (const RecordingBridge::Call& call : app.callsOf("open"))
        opened += std::get<std::string>(call.arguments[1]);
    EXPECT_EQ("/a/b/c", opened);
    // The second and the third video replace the one before, which is closed. The third is still
    // open.
    EXPECT_EQ(2u, app.callsOf("close").size());
}

/// A LabelPlus with three labels.
class ThreeLabels : public LabelPlus {
public:
    static ThreeLabels* create() { return engine::create<ThreeLabels>(); }
    bool init() override {
        LabelPlus::init();
        setLabelConfigs(std::vector<STLabelConfig>(3));
        return true;
    }
};

TEST_F(AnimatedPropertyTest, OneLabelOfAStack) {
    // The number after the underscore picks the label, counted from 0. Halfway from 255 to 0 lies
    // 127.5, which is cut to 127, while the neighbour at index 1 keeps its 255.
    const auto* labels = animate<ThreeLabels>("opacity_2", byte(255), byte(0));
    wait(0.5f);
    EXPECT_EQ(127, labels->getLabels().at(2)->getOpacity());
    EXPECT_EQ(255, labels->getLabels().at(1)->getOpacity());

    labels = animate<ThreeLabels>("color_1", color3(9, 9, 9), color3(0, 255, 0));
    EXPECT_EQ(9, labels->getLabels().at(1)->getColor().r);
    wait(1);
    EXPECT_EQ((engine::Color3B{0, 255, 0}), labels->getLabels().at(1)->getColor());

    // Indices past the last label, a letter and a missing number. There is nothing to compare:
    // such names simply have to be survived.
    for (const char* const name : {"opacity_3", "opacity_x", "opacity_", "color_9"}) {
        animate<ThreeLabels>(name, byte(1), byte(1));
        wait(1);
    }
}

/// A skeleton with an arm along the x axis, which the animation "swing" rotates upwards, and
/// an optional glove.
class Arm : public skeleton::SkeletonNode {
public:
    static Arm* create() { return engine::create<Arm>(); }
    bool init() override { return initWithData(skeleton::readSkeleton(skeleton::armSkeleton).get()); }
    // The hand is bone 1, and its origin carried through the bone's matrix gives its place. At
    // rest the arm lies flat, so the height is 0.
    float getHandHeight() const { return getSkeleton().getBoneMatrix(1).apply({0, 0}).y; }
    // Needs an attachment at index 1, as the pointer is followed directly.
    std::string_view getHandPicture() const { return getSkeleton().getAttachment(1)->picture; }
};

TEST_F(AnimatedPropertyTest, SkeletonsPlayAndDress) {
    const Arm* arm = animate<Arm>("frame", skelFrame("swing"), skelFrame("Null"));
    // Showing the scene does not start the animation yet. The step of length 0 brings the first
    // keyframe into effect, so that the following half second belongs to "swing".
    EXPECT_FALSE(arm->getState().getCurrent(0));
    wait(0);
    wait(0.5f);
    EXPECT_GT(arm->getHandHeight(), 5);
    wait(0.5f);
    // "Null" ends the swing and puts the arm back to rest.
    EXPECT_NEAR(0, arm->getHandHeight(), 0.001f);

    arm = animate<Arm>("skin", spineSkin("plain"), spineSkin("glove"));
    EXPECT_EQ("square", arm->getHandPicture());
    wait(1);
    EXPECT_EQ("lying", arm->getHandPicture());
}

TEST_F(AnimatedPropertyTest, PositionsAreMeasuredAsTheNodesOwn) {
    SceneBuilder builder;
    const SceneSequence sequence = builder.sequence("slide", 1);
    builder.autoPlay(sequence)
        .root("CCNode")
        .set("contentSize", size(200, 100))
        .child("CCNode")
        .set("position", position(0, 0, PositionReferenceCorner::TopLeft, PositionUnit::Percent))
        .animate(
            sequence, "position",
            {{0, position(10, 0), EasingType::Linear, {{10, 0}, {20, 50}, {10, 100}}}, {1, position(50, 0)}});
    const Node* const node = show(builder)->getChildren().front();

    // Percent of the parent's 200 by 100, measured from the top left: 10 and 0 percent give x =
    // 200 * 0.1 = 20 and y = 100 - 0 = 100.
    EXPECT_EQ(Vec2(20, 100), node->getPosition());
    wait(0.5f);
    // Half the time leads to the path's middle point, 20 and 50 percent: x = 40 and y = 100 - 50 =
    // 50.
    EXPECT_EQ(Vec2(40, 50), node->getPosition());
    wait(0.5f);
    // The path ends at 10 and 100 percent, which is (20, 0). The second keyframe's 50 percent
    // would have given x = 100.
    EXPECT_EQ(Vec2(20, 0), node->getPosition()) << "a path counts more than the next keyframe";
}

TEST_F(AnimatedPropertyTest, ShortValuesAndOtherNodesAreHarmless) {
    const auto timelines = engine::adopt(new ORVAnimationManager());
    const auto keyframe = engine::adopt(new ORVKeyframe());
    Node* const node = Node::create();
    scene->addChild(node);
    for (const char* const name :
         {"color",     "opacity",      "visible",     "rotation",      "rotationX",
          "rotationY", "displayFrame", "position",    "scale",         "skew",
          "frame",     "animation",    "frameIndex",  "gravity",       "life",
          "enabled",   "string",       "useMaterial", "bakeAnimation", "lumoraTimelineEvent",
          "skin",      "polygonVerts", "videoConfig", "opacity_1",     "color_1"}) {
        SCOPED_TRACE(name);
        // An empty value meets a plain node, which is no sprite, label, skeleton or particle
        // system. The helper has to bear both without a word in the log.
        ORVNodePropertyHelper::setAnimatedProperty(timelines.get(), name, node, engine::Value(), nullptr);
        engine::FiniteTimeAction* const action =
            ORVNodePropertyHelper::getAction(timelines.get(), nullptr, keyframe.get(), name, node);
        // "frame" is the one name here for which a plain node gets no action. The others yield
        // one, which must also be able to run.
        EXPECT_EQ(std::string_view(name) == "frame", action == nullptr);
        if (action) {
            node->runAction(action);
            wait(0.1f);
        }
    }
    EXPECT_EQ("", log.text());

    // An unknown name is treated differently from an unsuitable node: it yields no action and is
    // logged.
    ORVNodePropertyHelper::setAnimatedProperty(timelines.get(), "mood", node, engine::Value(), nullptr);
    EXPECT_FALSE(
        ORVNodePropertyHelper::getAction(timelines.get(), keyframe.get(), keyframe.get(), "mood", node));
    EXPECT_EQ(
        "unsupported property name is mood\n"
        "ORVReader: Failed to create animation for property: mood\n",
        log.text());
}

}  // namespace
}  // namespace lumora
