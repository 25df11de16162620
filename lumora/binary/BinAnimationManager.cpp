/*
 * Turns the tracks of a binary scene into actions, immediate changes and sounds. Names found in a
 * table of particle settings are handled here, and every other name goes on to
 * ORVAnimationManager. getAction() and setAnimatedProperty() search the same table, so a setting
 * that can be tweened can also be set at once. A change with a tween becomes a temporary keyframe
 * and goes through getAction() as well.
 */
#include "lumora/binary/BinAnimationManager.h"

#include <string_view>
#include <utility>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/app/Director.h"
#include "engine/audio/AudioEngine.h"
#include "engine/base/EngineConfig.h"
#include "engine/events/EventDispatcher.h"
#include "lumora/actions/ParticleActions.h"
#include "lumora/timeline/KeyframeValues.h"

namespace lumora {
namespace {

using engine::FiniteTimeAction;
using engine::Node;

/// How timelines animate a setting of a particle system.
struct ParticleTrack {
    FiniteTimeAction* (*makeAction)(float duration, engine::Vec2 end);
    void (*set)(Node* node, engine::Vec2 pair);
};

// The lambdas capture nothing, which lets them convert to the plain function pointers of
// ParticleTrack. A Tween type must offer a static create(duration, end) and a static set(node,
// pair).
template <typename Tween>
constexpr ParticleTrack trackOf = {
    [](float duration, engine::Vec2 end) -> FiniteTimeAction* { return Tween::create(duration, end); },
    [](Node* node, engine::Vec2 pair) { Tween::set(node, pair); },
};

// The references point to constants that live as long as the process, so the pointer that
// findParticleTrack() returns stays valid.
constexpr std::pair<std::string_view, const ParticleTrack&> particleTracks[] = {
    {"posVar", trackOf<BinParticlePosVarTo>},
    {"gravity", trackOf<BinGravityTo>},
    {"speed", trackOf<BinParticleSpeedTo>},
    {"life", trackOf<BinParticleLifeTo>},
    {"startSize", trackOf<BinParticleStartSizeTo>},
    {"endSize", trackOf<BinParticleEndSizeTo>},
    {"startSpin", trackOf<BinParticleStartSpinTo>},
    {"endSpin", trackOf<BinParticleEndSpinTo>},
    {"angle", trackOf<BinParticleAngleTo>},
    {"tangentialAccel", trackOf<BinParticleTangentialAccelTo>},
    {"radialAccel", trackOf<BinParticleRadialAccelTo>},
    {"startRadius", trackOf<BinParticleStartRadiusTo>},
    {"endRadius", trackOf<BinParticleEndRadiusTo>},
    {"rotatePerSecond", trackOf<BinParticleRotatePerSecondTo>},
};

const ParticleTrack* findParticleTrack(const std::string& property) {
    for (const auto& [name, track] : particleTracks) {
        if (name == property)
            return &track;
    }
    return nullptr;
}

void playSound(const std::string& file) {
    if (!EngineConfig::getCCBAudioEnable())
        return;
    int id = engine::AudioEngine::play2d(EngineConfig::getCcbEfxPrefix() + file);
    // Listeners get the address of a local variable, so they must copy the id and not keep the
    // pointer. A sound that did not start sends no event.
    if (id != engine::AudioEngine::invalidId && EngineConfig::pushNotificationWhenCCBSoundPlayed())
        engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent("CCB_PLAY_SOUND", &id);
}

}  // namespace

FiniteTimeAction* BinAnimationManager::getAction(ORVKeyframe* from, ORVKeyframe* to,
                                                 const std::string& property, Node* node) {
    // Without `from`, time counts from 0: keyframes at 0.5 and 2 give 1.5 seconds, and a lone one
    // at 0.3 gives 0.3.
    if (const ParticleTrack* const track = findParticleTrack(property))
        return track->makeAction(to->getTime() - (from ? from->getTime() : 0), pointOf(to->getValue()));
    return ORVAnimationManager::getAction(from, to, property, node);
}

FiniteTimeAction* BinAnimationManager::getNodeAniByName(const char* sequenceName, Node* node,
                                                        engine::Vec2 offset) {
    return combineTracks(sequenceName, node, offset);
}

void BinAnimationManager::setAnimatedProperty(const std::string& name, Node* node, const engine::Value& value,
                                              engine::RefCounted* object, float tween) {
    if (tween > 0) {
        const auto end = engine::adopt(new ORVKeyframe());
        end->setValue(value);
        end->setObject(object);
        // As there is no first keyframe, a particle action lasts exactly this long.
        end->setTime(tween);
        end->setEasingType(EasingType::Linear);
        if (FiniteTimeAction* const action = getAction(nullptr, end.get(), name, node))
            runOnNode(node, action);
    } else if (const ParticleTrack* const track = findParticleTrack(name)) {
        track->set(node, pointOf(value));
    } else {
        ORVAnimationManager::setAnimatedProperty(name, node, value, object, tween);
    }
}

FiniteTimeAction* BinAnimationManager::makeSoundAction(const engine::Value& sound) {
    // The file name is copied into the callback now, but playSound() reads the audio settings when
    // the sound is due.
    return engine::CallFunc::create([file = entryOf(sound, 0).asString()] { playSound(file); });
}

engine::Action* BinAnimationManager::makeCompletionTimer(engine::ActionInterval* timer) {
    // Scales the timer like the tracks: at speed 2, a timer of 3 seconds ends after 1.5.
    engine::Speed* const action = engine::Speed::create(timer, getAnimationSpeed());
    action->setTag(trackTag);
    return action;
}

}  // namespace lumora
