/*
 * Builds runnable actions from the keyframes of a scene's timelines. The channel functions turn
 * callback, sound and effect keyframes into a sequence through makeChannelAction(), which supplies
 * the waiting times and leaves each step to the function passed in. Node tracks take another path:
 * getNodeAniByName() calls combineTracks(), which makes a segment for each pair of neighbouring
 * keyframes, wraps it with getEaseAction() and joins the tracks in one Spawn. A null action means
 * that there is nothing to do, and the builders leave null steps out.
 */
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/events/EventDispatcher.h"
#include "lumora/actions/EffectActions.h"
#include "lumora/actions/TimelineEases.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/reader/SelectorLookup.h"
#include "lumora/timeline/KeyframeValues.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/timeline/ORVNodePropertyHelper.h"

namespace lumora {
namespace {

using engine::FiniteTimeAction;
using engine::Node;
using engine::RefCounted;
using engine::RefPtr;
using engine::RefVector;
using engine::Value;

// `data` travels as a std::any, so a receiver has to ask for exactly the type that was put in.
void sendEvent(const std::string& name, std::any data = {}) {
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(name, std::move(data));
}

// No steps give null instead of an empty sequence; callers test for it or pass it on.
FiniteTimeAction* makeSequence(const RefVector<FiniteTimeAction>& steps) {
    return steps.empty() ? nullptr : engine::Sequence::create(steps);
}

/// Returns an action that runs `makeStep`'s action for each keyframe at the keyframe's time. A keyframe is
/// skipped if its value has fewer than `entryCount` entries or `makeStep` returns null.
template <typename MakeStep>
FiniteTimeAction* makeChannelAction(const ORVSequenceProperty* channel, size_t entryCount,
                                    MakeStep makeStep) {
    RefVector<FiniteTimeAction> steps;
    float time = 0;
    for (const ORVKeyframe* const keyframe : channel->getKeyframes()) {
        // Each delay covers the gap since the previous keyframe, so the keyframes must be in
        // ascending order. Times of 0.5, 0.5 and 2 s give: wait 0.5, step, step, wait 1.5, step.
        // Steps that took time themselves would push the later ones back.
        if (keyframe->getTime() > time)
            steps.pushBack(engine::DelayTime::create(keyframe->getTime() - time));
        // Advances for skipped keyframes too, because their delay has already been added. If the
        // keyframe at 1 s is skipped, the one at 3 s still waits 2 s more and runs on time.
        time = keyframe->getTime();
        const Value& value = keyframe->getValue();
        // Drops incomplete keyframes, whose missing entries would otherwise read as null or zero.
        // An `entryCount` of 0 lets every value through.
        if (value.asValueVector().size() < entryCount)
            continue;
        if (FiniteTimeAction* const step = makeStep(value))
            steps.pushBack(step);
    }
    // If all keyframes were skipped, this is a sequence of delays alone, or null if they were all
    // at time 0.
    return makeSequence(steps);
}

FiniteTimeAction* makeEventStep(const std::string& name) {
    // `mutable` makes &text a std::string* and not a const std::string*, which std::any treats as
    // a different type. The string lives in the action's function object, so a listener that needs
    // it after the action is gone must copy it.
    return engine::CallFunc::create([text = name]() mutable {
        sendEvent("ORVAnimationManager_ActionForCallbackChannel_OrvWiseEvent", &text);
    });
}

/// Returns an action that calls the target's handler `name`, or null if there is none, which is logged.
/// `root` is the node that the action will run on. The action retains the target unless it is the root.
FiniteTimeAction* makeCallbackStep(const std::string& sceneFile, const std::string& name, RefCounted* target,
                                   const engine::WeakPtr<engine::Node>& root) {
    // A missing target or name gives null without a report. Only a name that the target cannot
    // resolve is reported below.
    if (!target || name.empty())
        return nullptr;
    // A target that does not implement ORVSelectorResolver counts as having no handler.
    ORVSelectorResolver* const resolver = dynamic_cast<ORVSelectorResolver*>(target);
    const CallFuncSelector selector =
        resolver ? resolver->onResolveORVCCCallFuncSelector(target, name.c_str()) : nullptr;
    if (!selector) {
        reportMissingHandler(sceneFile, name);
        return nullptr;
    }
    // The root's own action must not retain the root, or a scene that is never shown would leak.
    const RefPtr<RefCounted> holder = root.get() == target ? nullptr : target;
    // Everything is captured by copy, including the weak reference `root`, because the action
    // outlives this call.
    return engine::CallFuncN::create([=](Node* node) {
        // `receiver` keeps the target alive while its handler runs. The root is looked up only now
        // and is null if it has been destroyed; the event is still sent then, but no handler is
        // called.
        const RefPtr<RefCounted> receiver = holder ? holder : root.get();
        sendEvent("__CCCallFuncSelector__" + name);
        if (receiver)
            (receiver.get()->*selector)(node);
    });
}

// Looks up without inserting, so asking for a sequence in which the node has no tracks leaves the
// data unchanged. The static empty map allows a reference to be returned in that case.
const ORVAnimationManager::Tracks& tracksOf(const ORVAnimationManager::NodeTracks& ofNode, int sequenceId) {
    static const ORVAnimationManager::Tracks none;
    const auto found = ofNode.find(sequenceId);
    return found == ofNode.end() ? none : found->second;
}

}  // namespace

// combineTracks() and LumoraAnim::getAction() come here for the properties that they do not handle
// themselves. LumoraAnim passes a null node.
FiniteTimeAction* ORVAnimationManager::getAction(ORVKeyframe* from, ORVKeyframe* to,
                                                 const std::string& property, Node* node) {
    return ORVNodePropertyHelper::getAction(this, from, to, property, node);
}

// Wraps the action in an ease, or returns it unchanged if it is null or not an ActionInterval. The
// Rate and Elastic kinds read options[0], BezierByTime reads options[0] to options[3] and the
// other kinds read none, so `options` must fit `type`.
FiniteTimeAction* ORVAnimationManager::getEaseAction(FiniteTimeAction* action, EasingType type,
                                                     const ORVKeyframe::EasingOptions& options) {
    engine::ActionInterval* const inner = dynamic_cast<engine::ActionInterval*>(action);
    // A Sequence here is a delay followed by an instant action, so there is nothing to ease.
    if (!inner || dynamic_cast<engine::Sequence*>(action))
        return action;
    // There is no default case, so compilers that check enum switches can point out a kind that is
    // added to EasingType but not here.
    switch (type) {
        case EasingType::Instant:
            return ORVEaseInstant::create(inner);
        case EasingType::Linear:
            return action;
        case EasingType::RateIn:
            return engine::EaseIn::create(inner, options[0]);
        case EasingType::RateOut:
            return engine::EaseOut::create(inner, options[0]);
        case EasingType::RateInOut:
            return engine::EaseInOut::create(inner, options[0]);
        case EasingType::ElasticIn:
            return engine::EaseElasticIn::create(inner, options[0]);
        case EasingType::ElasticOut:
            return engine::EaseElasticOut::create(inner, options[0]);
        case EasingType::ElasticInOut:
            return engine::EaseElasticInOut::create(inner, options[0]);
        case EasingType::BounceIn:
            return engine::EaseBounceIn::create(inner);
        case EasingType::BounceOut:
            return engine::EaseBounceOut::create(inner);
        case EasingType::BounceInOut:
            return engine::EaseBounceInOut::create(inner);
        case EasingType::BackIn:
            return engine::EaseBackIn::create(inner);
        case EasingType::BackOut:
            return engine::EaseBackOut::create(inner);
        case EasingType::BackInOut:
            return engine::EaseBackInOut::create(inner);
        case EasingType::SineIn:
            return engine::EaseSineIn::create(inner);
        case EasingType::SineOut:
            return engine::EaseSineOut::create(inner);
        case EasingType::SineInOut:
            return engine::EaseSineInOut::create(inner);
        case EasingType::ExponentialIn:
            return engine::EaseExponentialIn::create(inner);
        case EasingType::ExponentialOut:
            return engine::EaseExponentialOut::create(inner);
        case EasingType::ExponentialInOut:
            return engine::EaseExponentialInOut::create(inner);
        case EasingType::CircleIn:
            return engine::EaseCircleIn::create(inner);
        case EasingType::CircleOut:
            return engine::EaseCircleOut::create(inner);
        case EasingType::CircleInOut:
            return engine::EaseCircleInOut::create(inner);
        case EasingType::QuadraticIn:
            return engine::EaseQuadraticIn::create(inner);
        case EasingType::QuadraticOut:
            return engine::EaseQuadraticOut::create(inner);
        case EasingType::QuadraticInOut:
            return engine::EaseQuadraticInOut::create(inner);
        case EasingType::CubicIn:
            return engine::EaseCubicIn::create(inner);
        case EasingType::CubicOut:
            return engine::EaseCubicOut::create(inner);
        case EasingType::CubicInOut:
            return engine::EaseCubicInOut::create(inner);
        case EasingType::QuarticIn:
            return engine::EaseQuarticIn::create(inner);
        case EasingType::QuarticOut:
            return engine::EaseQuarticOut::create(inner);
        case EasingType::QuarticInOut:
            return engine::EaseQuarticInOut::create(inner);
        case EasingType::QuinticIn:
            return engine::EaseQuinticIn::create(inner);
        case EasingType::QuinticOut:
            return engine::EaseQuinticOut::create(inner);
        case EasingType::QuinticInOut:
            return engine::EaseQuinticInOut::create(inner);
        case EasingType::BezierByTime: {
            EaseBezierByTimeAction* const ease = EaseBezierByTimeAction::create(inner);
            ease->setBezierParamer(options[0], options[1], options[2], options[3]);
            return ease;
        }
    }
    // Reached by numbers that match no enumerator, such as 99. The action then runs without an
    // ease, just as for Linear.
    engine::log("ORVReader: Unknown easing type %d", static_cast<int>(type));
    return action;
}

// A keyframe value lists a handler or event name, then a CallbackTarget number. The lambda can
// capture `this` because makeChannelAction() calls it before returning; the functions inside the
// finished steps do not capture the manager.
FiniteTimeAction* ORVAnimationManager::actionForCallbackChannel(ORVSequenceProperty* channel) {
    return makeChannelAction(channel, 2, [this](const Value& value) -> FiniteTimeAction* {
        const std::string name = entryOf(value, 0).asString();
        // A number outside the enum matches no case and reaches the null below, which drops the
        // keyframe.
        switch (static_cast<CallbackTarget>(entryOf(value, 1).asInt())) {
            case CallbackTarget::DocumentRoot:
                // Target and `root` are the same node here, so the step holds it only weakly.
                return makeCallbackStep(getORVFileName(), name, getRootNode(), rootNode_);
            case CallbackTarget::Owner:
                return makeCallbackStep(getORVFileName(), name, getOwner(), rootNode_);
            case CallbackTarget::Event:
                // Works without a root node or an owner, since the name is sent to event
                // listeners.
                return makeEventStep(name);
        }
        return nullptr;
    });
}

// Steps come from the virtual makeSoundAction(), so a subclass can change how sounds play while
// the timing stays the same.
FiniteTimeAction* ORVAnimationManager::actionForSoundChannel(ORVSequenceProperty* channel) {
    return makeChannelAction(channel, 4, [this](const Value& value) { return makeSoundAction(value); });
}

FiniteTimeAction* ORVAnimationManager::makeSoundAction(const Value& sound) {
    return ORVSoundEffect::actionWithSoundFile(entryOf(sound, 0).asString(), entryOf(sound, 1).asFloat(),
                                               entryOf(sound, 2).asFloat(), entryOf(sound, 3).asFloat());
}

// The fourth of the five entries is itself a list and is passed on whole.
FiniteTimeAction* ORVAnimationManager::actionForWiseChannel(ORVSequenceProperty* channel) {
    return makeChannelAction(channel, 5, [](const Value& value) {
        return ORVWiseEffect::actionWithConfig(entryOf(value, 0).asString(), entryOf(value, 1).asString(),
                                               entryOf(value, 2).asBool(), entryOf(value, 3).asValueVector(),
                                               entryOf(value, 4).asInt());
    });
}

FiniteTimeAction* ORVAnimationManager::actionForShakeChannel(ORVSequenceProperty* channel) {
    return makeChannelAction(channel, 2, [](const Value& value) {
        return ORVShakeEffect::create(entryOf(value, 0).asInt(), entryOf(value, 1).asInt());
    });
}

// The value is read as one string and not as a list, so the entry count is 0 and no keyframe is
// dropped for its size.
FiniteTimeAction* ORVAnimationManager::actionForShake2Channel(ORVSequenceProperty* channel) {
    return makeChannelAction(channel, 0,
                             [](const Value& value) { return ORVShake2Effect::create(value.asString()); });
}

FiniteTimeAction* ORVAnimationManager::getNodeAniByName(const char* sequenceName, Node* node,
                                                        engine::Vec2 offset) {
    // combineTracks() gives null both for a node without tracks in the sequence and for one whose
    // tracks cannot be played, and `isAnimated` tells the two apart. A node whose only track has a
    // single keyframe gets a Spawn that does nothing; a node without tracks gets null.
    FiniteTimeAction* const animation = combineTracks(sequenceName, node, offset);
    const bool isAnimated = !tracksOf(getTracks(node), getSequenceId(sequenceName)).empty();
    // A spawn needs at least one member.
    return animation || !isAnimated ? animation : engine::Spawn::create({engine::DelayTime::create(0)});
}

FiniteTimeAction* ORVAnimationManager::combineTracks(const char* sequenceName, Node* node,
                                                     engine::Vec2 offset) {
    // `from` supplies only the start time. The move begins wherever the node is when the step
    // starts, so the position in the first keyframe is not applied.
    const auto makeMove = [&](const ORVKeyframe& from, const ORVKeyframe& to) {
        // The third entry of the base position tells how the keyframes' x and y are to be read. It
        // applies to the whole track, and reads as 0 if missing.
        const auto type =
            static_cast<ORVReader::PositionType>(entryOf(getBaseValue(node, "position"), 2).asInt());
        // A node without a parent is measured against the root container size, because
        // getContainerSize() then receives null.
        const engine::Vec2 end = getAbsolutePosition(pointOf(to.getValue()), type,
                                                     getContainerSize(node->getParent()), "position");
        // The offset is added after the conversion, so the position type does not affect it. It
        // applies to position tracks only.
        return engine::MoveTo::create(to.getTime() - from.getTime(), end + offset);
    };
    RefVector<FiniteTimeAction> actions;
    for (const auto& [property, track] : tracksOf(getTracks(node), getSequenceId(sequenceName))) {
        const RefVector<ORVKeyframe>& keyframes = track->getKeyframes();
        // A single keyframe has no second one to form a segment with.
        if (keyframes.size() < 2)
            continue;
        RefVector<FiniteTimeAction> steps;
        // Keeps the track in time with the others. Keyframes at 0.5, 1 and 3 s give a wait of 0.5
        // s, then segments of 0.5 s and 2 s.
        if (keyframes.front()->getTime() > 0)
            steps.pushBack(engine::DelayTime::create(keyframes.front()->getTime()));
        for (size_t i = 0; i + 1 < keyframes.size(); ++i) {
            ORVKeyframe* const from = keyframes.at(i);
            ORVKeyframe* const to = keyframes.at(i + 1);
            FiniteTimeAction* const action =
                property == "position" ? makeMove(*from, *to) : getAction(from, to, property, node);
            if (action)
                steps.pushBack(getEaseAction(action, from->getEasingType(), from->getEasingOpt()));
        }
        if (FiniteTimeAction* const action = makeSequence(steps))
            actions.pushBack(action);
    }
    // Null if no track gave a step; getNodeAniByName() then decides what its caller receives.
    return actions.empty() ? nullptr : engine::Spawn::create(actions);
}

}  // namespace lumora
