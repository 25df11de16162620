/*
 * Defines how timelines animate each property, as a pair of functions: one builds the action for a
 * segment between two keyframes, the other applies a value at once. The two entry points at the
 * end look the property up by name, pack their arguments into a Segment or a Change, and call the
 * matching function. Interpolated properties get an action that lasts the whole segment, while
 * stepwise ones wait through Segment::atEnd and switch at the end keyframe. Properties of stacked
 * labels carry a label number in their name and are matched by prefix instead of by table key. An
 * unknown name is logged and has no other effect.
 */
#include "lumora/timeline/ORVNodePropertyHelper.h"

#include <string_view>
#include <unordered_map>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"
#include "engine/base/Log.h"
#include "engine/label/Label.h"
#include "engine/sprite/Sprite.h"
#include "engine/sprite/VideoPlayer.h"
#include "engine/texture/SpriteFrame.h"
#include "engine_ext/clipping/PolygonClippingNode.h"
#include "engine_ext/sprite/KelmFrameActionSprite.h"
#include "engine_ext/sprite/SpriteI18n.h"
#include "lumora/actions/BezierEqualPointsAction.h"
#include "lumora/actions/ContentActions.h"
#include "lumora/actions/LabelPlusActions.h"
#include "lumora/actions/ORVAnimation.h"
#include "lumora/actions/ORVFrameIndexTo.h"
#include "lumora/actions/ORVPolygonVertsAction.h"
#include "lumora/actions/ParticleActions.h"
#include "lumora/actions/RotateActions.h"
#include "lumora/actions/SpineActionInstant.h"
#include "lumora/actions/SwitchActions.h"
#include "lumora/reader/AbsoluteLayout.h"
#include "lumora/timeline/KeyframeValues.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "skeleton/SkeletonNode.h"

namespace lumora {
namespace {

using engine::FiniteTimeAction;
using engine::Node;
using engine::RefCounted;
using engine::Value;

/// The part of a track between two consecutive keyframes.
struct Segment {
    // The pointers and references are borrowed for the duration of the makeAction call. An action
    // that needs a value later must take a copy.
    ORVAnimationManager* manager;
    Node* node;
    const std::string& property;
    /// The start keyframe. Same as `to` if the segment has no start keyframe.
    const ORVKeyframe& from;
    const ORVKeyframe& to;
    // In seconds. It is zero if both ends are the same keyframe, and then an action from atEnd has
    // nothing to wait for.
    float duration;

    const Value& end() const { return to.getValue(); }
    /// Returns an action that waits until the segment ends and then runs `action`, or null if that is null.
    FiniteTimeAction* atEnd(FiniteTimeAction* action) const {
        // For keyframes at 1 and 1.5 s this waits 0.5 s and then switches. Until then the node
        // keeps the start value, without any blending.
        return action ? engine::Sequence::create({engine::DelayTime::create(duration), action}) : nullptr;
    }
};

/// A property value to apply immediately.
struct Change {
    // As in Segment, everything is borrowed and valid only while show runs.
    ORVAnimationManager* manager;
    Node* node;
    const std::string& property;
    const Value& value;
    /// The sprite frame of a sprite-frame value.
    RefCounted* object;
};

/// How timelines animate a property.
struct AnimatedProperty {
    // May return null if the node cannot be animated this way; the player then leaves the segment
    // out of the track.
    FiniteTimeAction* (*makeAction)(const Segment& segment);
    void (*show)(const Change& change);
};

// ---- Positions. Keyframes use the reference corner and units of the node's base position.

engine::Vec2 toAbsolute(ORVAnimationManager* manager, Node* node, engine::Vec2 point) {
    // A keyframe stores only the point. The base value supplies the rest: entry 2 is the reference
    // corner, and entries 3 and 4 are the units. The container size is read at the time of the
    // call, so a move that has already been built does not follow a later resize.
    const Value& base = manager->getBaseValue(node, "position");
    return getAbsolutePosition(1, point, static_cast<PositionReferenceCorner>(entryOf(base, 2).asInt()),
                               static_cast<PositionUnit>(entryOf(base, 3).asInt()),
                               static_cast<PositionUnit>(entryOf(base, 4).asInt()),
                               manager->getContainerSize(node->getParent()));
}

FiniteTimeAction* makeMove(const Segment& segment) {
    std::vector<engine::Vec2> path;
    // The path belongs to the start keyframe and describes the way to the next one.
    for (const engine::Vec2 point : segment.from.getEqualPoints())
        path.push_back(toAbsolute(segment.manager, segment.node, point));
    // A path replaces the straight move entirely: the end keyframe's own position is not
    // consulted, so the path's points alone decide where the node goes.
    if (!path.empty())
        return BezierEqualPointsAction::create(segment.duration, std::move(path), false);
    return engine::MoveTo::create(segment.duration,
                                  toAbsolute(segment.manager, segment.node, pointOf(segment.end())));
}

// ---- Skeletons

FiniteTimeAction* makeSkeletonAnimation(const Segment& segment) {
    // On any other kind of node the track produces no action.
    if (!dynamic_cast<skeleton::SkeletonNode*>(segment.node))
        return nullptr;
    return segment.atEnd(
        SpineActionInstant::create({.animation = entryOf(segment.end(), "animation").asString(),
                                    .loop = entryOf(segment.end(), "loop").asBool()}));
}

/// Poses the skeleton at the start of the animation without playing it.
void handleSkeletonAnimation(skeleton::SkeletonNode& node, const std::string& name) {
    // An empty name means that no animation is shown, so the tracks are emptied with no mixing
    // time.
    if (SkeletonFrame{name}.isEmpty()) {
        node.setEmptyAnimations(0);
        node.update(0);
        return;
    }
    // Removes what was playing, so that it cannot mix into the new pose.
    node.clearTrack(0);
    node.setAnimation(0, name, false);
    // An update by zero seconds applies the first frame to the skeleton without advancing the
    // animation.
    node.update(0);
    // Clearing the track leaves the skeleton in the pose just applied, with nothing left to play.
    node.clearTrack(0);
}

void setSkin(Node* node, const std::string& name) {
    if (skeleton::SkeletonNode* const skeleton = dynamic_cast<skeleton::SkeletonNode*>(node))
        skeleton->setSkin(name);
}

// ---- Other properties that need special handling

engine::SpriteFrame* frameOf(RefCounted* object) {
    // Gives null both for a null object and for one that is not a sprite frame.
    return dynamic_cast<engine::SpriteFrame*>(object);
}

/// Shows the frame, or the language's own in place of the one that the file stores for all languages.
void showFrame(const Change& change) {
    setSpriteFrame(change.node, frameOf(change.object));
    SpriteI18n* const sprite = dynamic_cast<SpriteI18n*>(change.node);
    // The comparison is by pointer with the object of the node's base value. A keyframe that
    // brings a different frame therefore keeps it in all languages.
    if (sprite && change.object == change.manager->getObject(change.node, change.property))
        sprite->showImageOfLanguage();
}

/// Shows the first frame of a sequence of an embedded scene.
void showSubTimeline(const Change& change) {
    // The node must be the root of an embedded scene with a player of its own; otherwise there is
    // nothing to show.
    ORVAnimationManager* const player = ORVAnimationManager::fromNode(change.node);
    if (!player)
        return;
    const int id = change.value.asInt();
    // Both -1 and -2 stand for the embedded scene's auto-play sequence: if that is 4, a value of
    // -1 shows the first frame of sequence 4, and a value of 3 shows that of sequence 3. This also
    // stops whatever the embedded player was running.
    player->refreshStatusOnFirstFream(id == -1 || id == -2 ? player->getAutoPlaySequenceId() : id, 0);
}

std::vector<engine::Vec2> pointsOf(const Value& list) {
    std::vector<engine::Vec2> points;
    for (const Value& point : list.asValueVector())
        points.push_back(pointOf(point));
    return points;
}

OrvBakeNodeFrame bakeFrameOf(const Value& value) {
    return {.animationName = entryOf(value, 0).asString(), .loop = entryOf(value, 2).asBool()};
}

void showVideo(const Change& change) {
    // Only configures the player; playback is not started here. The entries have the same order as
    // in the action for videoConfig.
    if (engine::VideoPlayer* const player = dynamic_cast<engine::VideoPlayer*>(change.node)) {
        player->setFileName(entryOf(change.value, 0).asString());
        player->setKeepAspectRatioEnabled(entryOf(change.value, 1).asBool());
        player->setLooping(entryOf(change.value, 2).asBool());
    }
}

/// Returns the single-digit label index in a property name such as "opacity_2".
int labelNumberOf(const std::string& property) {
    // For "opacity_2" the underscore is at 7, so the digit is at 8 and the result is 2. A name
    // that ends with the underscore gives -1. The name must contain an underscore, which the
    // prefixes checked in findAnimatedProperty guarantee.
    const size_t digit = property.find('_') + 1;
    return digit < property.size() ? property[digit] - '0' : -1;
}

// ---- The table

template <typename Turn, void (Node::*set)(float)>
constexpr AnimatedProperty angleProperty = {
    [](const Segment& s) -> FiniteTimeAction* { return Turn::create(s.duration, s.end().asFloat()); },
    [](const Change& c) { (c.node->*set)(c.value.asFloat()); },
};

// For particle values stored as a pair of numbers. Each Tween class has to provide both `create`
// for the segment and a static `set` for immediate changes.
template <typename Tween>
constexpr AnimatedProperty particleProperty = {
    [](const Segment& s) -> FiniteTimeAction* { return Tween::create(s.duration, pointOf(s.end())); },
    [](const Change& c) { Tween::set(c.node, pointOf(c.value)); },
};

// The keys are views, so they must refer to strings that outlive the table, as literals do. In
// each entry the first function builds the segment's action and the second applies a value at
// once.
const std::unordered_map<std::string_view, AnimatedProperty> animatedProperties = {
    {"color",
     {[](const Segment& s) -> FiniteTimeAction* {
          return engine::TintTo::create(s.duration, colorOf(s.end()));
      },
      [](const Change& c) { c.node->setColor(colorOf(c.value)); }}},
    {"opacity",
     {[](const Segment& s) -> FiniteTimeAction* {
          return engine::FadeTo::create(s.duration, s.end().asByte());
      },
      [](const Change& c) { c.node->setOpacity(c.value.asByte()); }}},
    {"visible",
     {[](const Segment& s) {
          // Show and Hide are different types; passing each through atEnd gives both branches the
          // same return type.
          return s.end().asBool() ? s.atEnd(engine::Show::create()) : s.atEnd(engine::Hide::create());
      },
      [](const Change& c) { c.node->setVisible(c.value.asBool()); }}},
    {"rotation", angleProperty<ORVRotateTo, &Node::setRotation>},
    {"rotationX", angleProperty<ORVRotateXTo, &Node::setRotationSkewX>},
    {"rotationY", angleProperty<ORVRotateYTo, &Node::setRotationSkewY>},
    {"displayFrame",
     {[](const Segment& s) { return s.atEnd(ORVSetSpriteFrame::create(frameOf(s.to.getObject()))); },
      showFrame}},
    {"position",
     {makeMove,
      [](const Change& c) { c.node->setPosition(toAbsolute(c.manager, c.node, pointOf(c.value))); }}},
    {"scale",
     {[](const Segment& s) -> FiniteTimeAction* {
          const engine::Vec2 scale = pointOf(s.end());
          return engine::ScaleTo::create(s.duration, scale.x, scale.y);
      },
      [](const Change& c) {
          c.node->setScaleX(pointOf(c.value).x);
          c.node->setScaleY(pointOf(c.value).y);
      }}},
    {"skew",
     {[](const Segment& s) -> FiniteTimeAction* {
          const engine::Vec2 skew = pointOf(s.end());
          return engine::SkewTo::create(s.duration, skew.x, skew.y);
      },
      [](const Change& c) {
          c.node->setSkewX(pointOf(c.value).x);
          c.node->setSkewY(pointOf(c.value).y);
      }}},
    {"frame",
     {makeSkeletonAnimation,
      [](const Change& c) {
          if (skeleton::SkeletonNode* const node = dynamic_cast<skeleton::SkeletonNode*>(c.node))
              handleSkeletonAnimation(*node, entryOf(c.value, "animation").asString());
      }}},
    {"animation",
     {[](const Segment& s) { return s.atEnd(ORVAnimation::create(s.end().asInt())); }, showSubTimeline}},
    {"frameIndex",
     {[](const Segment& s) -> FiniteTimeAction* {
          // Gets the start index as well as the end, so the result does not depend on the frame
          // that the sprite shows when the segment begins.
          return ORVFrameIndexTo::create(s.duration, s.from.getValue().asByte(), s.end().asByte());
      },
      [](const Change& c) {
          // The property has no effect on nodes of other types.
          if (KelmFrameActionSprite* const sprite = dynamic_cast<KelmFrameActionSprite*>(c.node))
              sprite->setFrameIndex(c.value.asByte());
      }}},
    {"posVar", particleProperty<ORVParticlePosVarTo>},
    {"gravity", particleProperty<ORVGravityTo>},
    {"speed", particleProperty<ORVParticleSpeedTo>},
    {"life", particleProperty<ORVParticleLifeTo>},
    {"startSize", particleProperty<ORVParticleStartSizeTo>},
    {"endSize", particleProperty<ORVParticleEndSizeTo>},
    {"startSpin", particleProperty<ORVParticleStartSpinTo>},
    {"endSpin", particleProperty<ORVParticleEndSpinTo>},
    {"angle", particleProperty<ORVParticleAngleTo>},
    {"tangentialAccel", particleProperty<ORVParticleTangentialAccelTo>},
    {"radialAccel", particleProperty<ORVParticleRadialAccelTo>},
    {"startRadius", particleProperty<ORVParticleStartRadiusTo>},
    {"endRadius", particleProperty<ORVParticleEndRadiusTo>},
    {"rotatePerSecond", particleProperty<ORVParticleRotatePerSecondTo>},
    {"enabled",
     {[](const Segment& s) {
          return s.end().asBool() ? s.atEnd(Enable::create()) : s.atEnd(Disable::create());
      },
      [](const Change& c) { setControlEnabled(c.node, c.value.asBool()); }}},
    {"string",
     {[](const Segment& s) { return s.atEnd(ORVLabelString::actionWithText(s.end().asString())); },
      // Applies the base value and ignores the first keyframe's text.
      [](const Change& c) {
          resetLocalizationString(c.node, c.manager->getBaseValue(c.node, "string").asString());
      }}},
    {"useMaterial",
     {[](const Segment& s) {
          return s.end().asBool() ? s.atEnd(EnableMaterial::create()) : s.atEnd(DisableMaterial::create());
      },
      [](const Change& c) { setMaterialEnabled(c.node, c.value.asBool()); }}},
    {"bakeAnimation",
     {[](const Segment& s) { return s.atEnd(OrvBakeAnimationInstantAction::create(bakeFrameOf(s.end()))); },
      [](const Change& c) {
          if (OrvBakeNode* const node = dynamic_cast<OrvBakeNode*>(c.node))
              node->setBakeFrame(bakeFrameOf(c.value));
      }}},
    {"lumoraTimelineEvent",
     {[](const Segment& s) {
          // The event number is copied into the callback, because the Segment no longer exists
          // when the callback runs. The immediate variant below fires the event too, so putting a
          // node on its first frame or restoring its base value also triggers it.
          return s.atEnd(engine::CallFuncN::create(
              [event = s.end().asInt()](Node* node) { node->triggerLumoraTimelineEvent(event); }));
      },
      [](const Change& c) { c.node->triggerLumoraTimelineEvent(c.value.asInt()); }}},
    {"skin",
     {[](const Segment& s) {
          // The skin name is captured by value for the same reason: the callback runs long after
          // the Segment is gone.
          return s.atEnd(
              engine::CallFuncN::create([skin = s.end().asString()](Node* node) { setSkin(node, skin); }));
      },
      [](const Change& c) { setSkin(c.node, c.value.asString()); }}},
    {"polygonVerts",
     {[](const Segment& s) -> FiniteTimeAction* {
          // Both outlines are converted to new lists here, so the action does not refer to the
          // keyframes' own data.
          return ORVPolygonVertsAction::create(s.duration, pointsOf(s.from.getValue()), pointsOf(s.end()));
      },
      [](const Change& c) {
          if (PolygonClippingNode* const node = dynamic_cast<PolygonClippingNode*>(c.node))
              node->setPolygonVerts(pointsOf(c.value));
      }}},
    {"videoConfig",
     {[](const Segment& s) {
          return s.atEnd(MediaActionInstant::create(
              entryOf(s.end(), 0).asString(), entryOf(s.end(), 1).asBool(), entryOf(s.end(), 2).asBool()));
      },
      showVideo}},
};

// Serves every name that starts with "opacity_". The label is not part of this entry; it is worked
// out from the property name on each call.
constexpr AnimatedProperty stackedLabelOpacity = {
    [](const Segment& s) -> FiniteTimeAction* {
        return LabelPlusOpacityAction::create(s.duration, s.end().asByte(), labelNumberOf(s.property));
    },
    [](const Change& c) {
        // A node without a label of this number is left unchanged.
        if (engine::Label* const label = getStackedLabel(c.node, labelNumberOf(c.property)))
            label->setOpacity(c.value.asByte());
    },
};

// The counterpart for names that start with "color_", with the label number found in the same way.
constexpr AnimatedProperty stackedLabelColor = {
    [](const Segment& s) -> FiniteTimeAction* {
        return LabelPlusColorAction::create(s.duration, colorOf(s.end()), labelNumberOf(s.property));
    },
    [](const Change& c) {
        if (engine::Label* const label = getStackedLabel(c.node, labelNumberOf(c.property)))
            label->setColor(colorOf(c.value));
    },
};

const AnimatedProperty* findAnimatedProperty(const std::string& name) {
    // Exact names come first, so plain "opacity" is found here and animates the whole node, while
    // "opacity_1" falls through to the prefixes and animates a single label. The returned pointer
    // refers to constant data that lasts as long as the program, so callers need not copy it.
    const auto found = animatedProperties.find(name);
    if (found != animatedProperties.end())
        return &found->second;
    if (name.starts_with("opacity_"))
        return &stackedLabelOpacity;
    return name.starts_with("color_") ? &stackedLabelColor : nullptr;
}

}  // namespace

FiniteTimeAction* ORVNodePropertyHelper::getAction(ORVAnimationManager* manager, ORVKeyframe* from,
                                                   ORVKeyframe* to, const std::string& property, Node* node) {
    const AnimatedProperty* const animated = findAnimatedProperty(property);
    if (!animated) {
        engine::log("ORVReader: Failed to create animation for property: %s", property.c_str());
        // The player skips null steps, so an unknown property does not affect the node's other
        // tracks.
        return nullptr;
    }
    // Keyframes at 1 and 1.5 s give a duration of 0.5 s. Without a start keyframe, the end
    // keyframe serves as both ends and the duration is counted from the start of the sequence, so
    // an end at 1.5 s gives 1.5 s. `to` must not be null.
    return animated->makeAction(
        {manager, node, property, from ? *from : *to, *to, to->getTime() - (from ? from->getTime() : 0)});
}

void ORVNodePropertyHelper::setAnimatedProperty(ORVAnimationManager* manager, const std::string& property,
                                                Node* node, const Value& value, RefCounted* object) {
    const AnimatedProperty* const animated = findAnimatedProperty(property);
    if (!animated) {
        engine::log("unsupported property name is %s", property.c_str());
        return;
    }
    // The Change refers to the caller's name and value and exists only for this call, so show
    // functions must not keep references to them.
    animated->show({manager, node, property, value, object});
}

}  // namespace lumora
