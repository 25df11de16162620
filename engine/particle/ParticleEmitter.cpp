/*
 * Simulates the particles of one system. Each update() emits new ones, ages all and removes the
 * dead, moves the rest by the rules of the emitter mode, changes their colours and shapes, and
 * then lets a subclass build its geometry. The live particles fill the slots from 0 to
 * particleCount_ - 1: addParticles() appends behind them, and removeDeadParticles() closes gaps
 * from the end. Values that change over a life are turned into rates per second at birth, so that
 * later steps only add.
 */
#include "engine/particle/ParticleEmitter.h"

#include <algorithm>
#include <cmath>

#include "engine/base/EngineConfig.h"
#include "engine/particle/ParticleMath.h"
#include "engine/texture/Texture.h"

namespace engine {

namespace {

constexpr int defaultParticles = 150;
// Runs after the actions and most other updates, so that particles start at the emitter's position
// in this frame.
constexpr int updatePriority = 1;

void advance(float* values, const float* changes, int count, float dt) {
    for (int i = 0; i < count; i++)
        values[i] += changes[i] * dt;
}

// Alpha stays as it is: with a factor of 0.5, a red of 0.8 becomes 0.4.
Color4F faded(const Color4F& color, float factor) {
    return {color.r * factor, color.g * factor, color.b * factor, color.a};
}

}  // namespace

ParticleEmitter::ParticleEmitter(ParticleKind& kind) : kind_(kind) {}
ParticleEmitter::~ParticleEmitter() = default;

bool ParticleEmitter::init() {
    return initWithTotalParticles(defaultParticles);
}

bool ParticleEmitter::initWithTotalParticles(int count) {
    // Checked before anything changes, so a refused count leaves the system as it was.
    if (count < 0 || count > maxParticles)
        return false;
    allocateParticles(count);
    particleCount_ = 0;
    totalParticles_ = count;
    positionType_ = positionFree;
    emitterMode_ = gravityMode;
    autoRemoveOnFinish_ = false;
    blend_ = BlendFunc::premultiplied;
    active_ = true;
    return true;
}

// ---- Emission

void ParticleEmitter::resetSystem() {
    active_ = true;
    elapsed_ = 0;
    // If they waited for the next update to die, the living would be drawn once more, maybe at another place,
    // and take up the room of a short burst.
    particleCount_ = 0;
}

void ParticleEmitter::stopSystem() {
    active_ = false;
    elapsed_ = duration_;
    // Time saved up before the stop must not produce particles after a restart. resetSystem()
    // leaves the counter alone, so a burst that was requested before it is kept.
    emitCounter_ = 0;
}

void ParticleEmitter::setEmitFirstFrameEnabled(bool enabled) {
    // The counter holds seconds, not particles, so the burst is the square of the rate: 900 particles at 30
    // per second. That fills most systems at once. Scenes with a lower rate are made for the smaller burst.
    if (enabled)
        emitCounter_ = emissionRate_;
}

void ParticleEmitter::addParticles(int count) {
    if (emissionsPaused_)
        return;
    Variation variation;
    const int first = particleCount_;
    // The bound is the storage, not getParticleLimit(). With a capacity of 150 and 140 live
    // particles, a count of 20 adds 10; a negative count adds none.
    const int end = first + std::clamp(count, 0, static_cast<int>(particles_.getCapacity()) - first);
    particleCount_ = end;

    const ParticleData& p = particles_;
    const auto fill = [=](float* values, auto makeValue) {
        for (int i = first; i < end; i++)
            values[i] = makeValue(i);
    };
    const auto vary = [&](float* values, float value, float variance) {
        fill(values, [&](int) { return variation.around(value, variance); });
    };
    const auto varyChannel = [&](float* values, float value, float variance) {
        fill(values, [&](int) { return toFraction(variation.around(value, variance)); });
    };
    // Expects the end values in `ends` and replaces them with rates: from 0.2 to 0.8 in 3 seconds
    // is 0.2 per second. A life of 0 makes the rate infinite or NaN, but update() removes such a
    // particle before it applies any rate.
    const auto changeTo = [&](float* ends, const float* starts) {
        fill(ends, [&](int i) { return (ends[i] - starts[i]) / p.timeToLive[i]; });
    };

    // The lifetimes come first, because changeTo() divides by them.
    fill(p.timeToLive, [&](int) { return notNegative(variation.around(life_, lifeVar_)); });
    vary(p.x, sourcePosition_.x, posVar_.x);
    vary(p.y, sourcePosition_.y, posVar_.y);

    // The fading is fixed at birth. If the opacity changes later, live particles keep their
    // colours.
    const Colors colors = getFadedColors();
    varyChannel(p.red, colors.start.r, colors.startVar.r);
    varyChannel(p.green, colors.start.g, colors.startVar.g);
    varyChannel(p.blue, colors.start.b, colors.startVar.b);
    varyChannel(p.alpha, colors.start.a, colors.startVar.a);
    // The change arrays hold the end colours until changeTo() turns them into rates, for which the
    // start colours must already be there.
    varyChannel(p.redChange, colors.end.r, colors.endVar.r);
    varyChannel(p.greenChange, colors.end.g, colors.endVar.g);
    varyChannel(p.blueChange, colors.end.b, colors.endVar.b);
    varyChannel(p.alphaChange, colors.end.a, colors.endVar.a);
    changeTo(p.redChange, p.red);
    changeTo(p.greenChange, p.green);
    changeTo(p.blueChange, p.blue);
    changeTo(p.alphaChange, p.alpha);

    fill(p.size, [&](int) { return notNegative(variation.around(startSize_, startSizeVar_)); });
    if (endSize_ == sameAsStart) {
        fill(p.sizeChange, [](int) { return 0.0f; });
    } else {
        fill(p.sizeChange, [&](int) { return notNegative(variation.around(endSize_, endSizeVar_)); });
        changeTo(p.sizeChange, p.size);
    }

    vary(p.rotation, startSpin_, startSpinVar_);
    vary(p.rotationChange, endSpin_, endSpinVar_);
    changeTo(p.rotationChange, p.rotation);

    // One start position serves the whole batch. It is stored per particle, so that those emitted
    // earlier keep theirs when the node moves.
    const Vec2 start = getEmitterPosition();
    fill(p.startX, [&](int) { return start.x; });
    fill(p.startY, [&](int) { return start.y; });

    if (emitterMode_ == gravityMode) {
        vary(p.radialAccel, radialAccel_, radialAccelVar_);
        vary(p.tangentialAccel, tangentialAccel_, tangentialAccelVar_);
        for (int i = first; i < end; i++) {
            // The direction is a velocity: an angle of 90 degrees and a speed of 100 give about
            // (0, 100).
            const float angle = degreesToRadians(variation.around(angle_, angleVar_));
            const float speed = variation.around(speed_, speedVar_);
            p.directionX[i] = std::cos(angle) * speed;
            p.directionY[i] = std::sin(angle) * speed;
        }
        // The sign is turned because atan2() measures counter-clockwise and the rotation
        // clockwise: a particle that flies along (0, 1) gets -90 degrees. This replaces only the
        // start value; the rate computed above stays.
        if (rotationIsDir_)
            fill(p.rotation,
                 [&](int i) { return -radiansToDegrees(std::atan2(p.directionY[i], p.directionX[i])); });
    } else {
        // In this mode moveByRadius() overwrites the x and y from above before they are first
        // drawn by update().
        vary(p.radius, startRadius_, startRadiusVar_);
        fill(p.angle, [&](int) { return degreesToRadians(variation.around(angle_, angleVar_)); });
        fill(p.angleChange,
             [&](int) { return degreesToRadians(variation.around(rotatePerSecond_, rotatePerSecondVar_)); });
        if (endRadius_ == sameAsStart) {
            fill(p.radiusChange, [](int) { return 0.0f; });
        } else {
            vary(p.radiusChange, endRadius_, endRadiusVar_);
            changeTo(p.radiusChange, p.radius);
        }
    }
}

Vec2 ParticleEmitter::getEmitterPosition() const {
    switch (positionType_) {
        case positionFree:
            return convertToWorldSpace({});
        case positionRelative:
            return getPosition();
        // In the node's own space the emitter is the origin. Unknown position types end up here
        // too.
        default:
            return {};
    }
}

// ---- Scene lifecycle

void ParticleEmitter::onEnter() {
    Node::onEnter();
    // An onEnter() further down the tree may have removed this node again.
    if (!isRunning())
        return;
    scheduleUpdateWithPriority(updatePriority);
    kind_.running.pushBack(this);
}

void ParticleEmitter::onExit() {
    // Keeps the system alive to the end of this method, even if notifyExit() or the removal from
    // the list drops the last other reference.
    const RefPtr<ParticleEmitter> holder(this);
    notifyExit();
    unscheduleUpdate();
    Node::onExit();
    kind_.running.eraseObject(this);
}

void ParticleEmitter::setVisible(bool visible) {
    const bool restarts = kind_.alwaysRestartsWhenShown || EngineConfig::getParticleVisibleReset();
    // Compared before Node::setVisible() below changes the state. Showing a system that is already
    // visible does not restart it.
    if (restarts && visible != isVisible()) {
        if (visible)
            resetSystem();
        else
            stopSystem();
    }
    Node::setVisible(visible);
}

void ParticleEmitter::updateDisplayedOpacity(uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    if (EngineConfig::getParticleOpacity())
        fadingOpacity_ = parentOpacity;
}

ParticleEmitter::Colors ParticleEmitter::getFadedColors() const {
    const float factor = fadingOpacity_ / 255.0f;
    return {faded(colors_.start, factor), faded(colors_.startVar, factor), faded(colors_.end, factor),
            faded(colors_.endVar, factor)};
}

void ParticleEmitter::update(float dt) {
    // A hidden system then stands still: it neither emits nor ages, and goes on from the same
    // state when shown.
    if (EngineConfig::isParticleUpdateOptimize() && !isVisible())
        return;
    emit(dt);
    // After false the system has left its parent and may be destroyed, so no member may be touched
    // any more.
    if (!ageParticles(dt))
        return;
    if (emitterMode_ == gravityMode) {
        accelerate(gravity_, dt);
        moveByDirection(dt);
    } else {
        moveByRadius(dt);
    }
    changeColors(dt);
    changeShapes(dt);
    updateParticleQuads();
    if (isVisible())
        postStep();
}

int ParticleEmitter::getParticleLimit() const {
    // The capacity is passed along because setTotalParticles() can raise the total without new
    // storage. A total of 100 and a factor of 0.5 give 50.
    return cutToWhole(static_cast<float>(totalParticles_) * kind_.countFactor,
                      static_cast<int>(particles_.getCapacity()));
}

int ParticleEmitter::getRoom() const {
    // The count may exceed the limit if the limit was lowered.
    return std::max(0, getParticleLimit() - particleCount_);
}

void ParticleEmitter::emit(float dt) {
    // A rate of 0 would divide by zero below. The emission's clock stands still as well, so the
    // duration does not run out.
    if (!active_ || emissionRate_ == 0)
        return;
    const float secondsEach = 1 / emissionRate_;
    const int room = getRoom();
    // A full system saves up no time; otherwise it would release a burst as soon as particles die.
    if (room > 0)
        emitCounter_ = notNegative(emitCounter_ + dt);
    // At 10 particles per second each takes 0.1 seconds, so a counter of 0.25 gives 2 births and
    // keeps 0.05 for the next update.
    const int births = cutToWhole(emitCounter_ / secondsEach, room);
    addParticles(births);
    // Charged even if addParticles() did nothing because of a pause, so that the skipped particles
    // are not made up for later.
    emitCounter_ -= secondsEach * static_cast<float>(births);
    // Must come last: it may call stopSystem(), which zeroes the counter, and the subtraction
    // would then make it negative.
    countEmissionTime(dt);
}

void ParticleEmitter::countEmissionTime(float dt) {
    elapsed_ = notNegative(elapsed_ + dt);
    // A duration of 0 ends with the first update that advances time, after that update's births.
    if (duration_ != endless && duration_ < elapsed_)
        stopSystem();
}

void ParticleEmitter::removeDeadParticles() {
    // Written as a negation so that a NaN lifetime counts as dead too.
    const auto isDead = [timeToLive = particles_.timeToLive](int i) { return !(timeToLive[i] > 0); };
    for (int i = 0; i < particleCount_; i++) {
        if (!isDead(i))
            continue;
        // The last live particle moves into the gap.
        do {
            // With the lifetimes 1, 0, 2, 0, slot 1 is a gap. The count drops to 3, then past the
            // dead slot 3 to 2, and slot 2 is copied into slot 1. The order of the particles is
            // not kept. If nothing live is left behind the gap, the count ends at i and nothing is
            // copied.
            particleCount_--;
        } while (particleCount_ > i && isDead(particleCount_));
        if (particleCount_ > i)
            copyParticle(particleCount_, i);
    }
}

bool ParticleEmitter::ageParticles(float dt) {
    const int before = particleCount_;
    for (int i = 0; i < before; i++)
        particles_.timeToLive[i] -= dt;
    removeDeadParticles();
    // A system that had no particles before this update stays, so one that still waits for its
    // first birth is not removed.
    if (before == 0 || particleCount_ > 0 || !autoRemoveOnFinish_)
        return true;
    unscheduleUpdate();
    removeFromParentAndCleanup(true);
    return false;
}

void ParticleEmitter::accelerate(Vec2 acceleration, float dt) {
    // A particle closer to the emitter than this has no radial direction.
    constexpr float shortest = 2e-37f;
    const ParticleData& p = particles_;
    for (int i = 0; i < particleCount_; i++) {
        const float distance = std::sqrt(p.x[i] * p.x[i] + p.y[i] * p.y[i]);
        const float outwards = distance > shortest ? 1 / distance : 0;
        // The unit vector away from the start position; turned by 90 degrees counter-clockwise it
        // gives the tangential direction. At (3, 4) the distance is 5, the radial direction (0.6,
        // 0.8) and the tangential one (-0.8, 0.6).
        const float radialX = p.x[i] * outwards;
        const float radialY = p.y[i] * outwards;
        p.directionX[i] +=
            (radialX * p.radialAccel[i] - radialY * p.tangentialAccel[i] + acceleration.x) * dt;
        p.directionY[i] +=
            (radialY * p.radialAccel[i] + radialX * p.tangentialAccel[i] + acceleration.y) * dt;
    }
}

void ParticleEmitter::moveByDirection(float dt) {
    const float step = dt * static_cast<float>(yCoordFlipped_);
    // Uses the velocity that accelerate() has just changed for this update.
    advance(particles_.x, particles_.directionX, particleCount_, step);
    advance(particles_.y, particles_.directionY, particleCount_, step);
}

void ParticleEmitter::moveByRadius(float dt) {
    const ParticleData& p = particles_;
    const float flip = static_cast<float>(yCoordFlipped_);
    for (int i = 0; i < particleCount_; i++) {
        p.angle[i] += p.angleChange[i] * dt;
        p.radius[i] += p.radiusChange[i] * dt;
        // The position is computed anew from angle and radius, not added up. The minus signs put
        // the particle opposite its angle: angle 0 and radius 10 give x = -10.
        p.x[i] = -std::cos(p.angle[i]) * p.radius[i];
        p.y[i] = -std::sin(p.angle[i]) * p.radius[i] * flip;
    }
}

void ParticleEmitter::changeColors(float dt) {
    const ParticleData& p = particles_;
    // No clamping is needed: the rates reach the end colour just when the life is over, and dead
    // particles are already gone.
    advance(p.red, p.redChange, particleCount_, dt);
    advance(p.green, p.greenChange, particleCount_, dt);
    advance(p.blue, p.blueChange, particleCount_, dt);
    advance(p.alpha, p.alphaChange, particleCount_, dt);
}

void ParticleEmitter::changeShapes(float dt) {
    const ParticleData& p = particles_;
    advance(p.rotation, p.rotationChange, particleCount_, dt);
    advance(p.size, p.sizeChange, particleCount_, dt);
    // Rounding may push a size that shrinks to 0 slightly below it.
    for (int i = 0; i < particleCount_; i++)
        p.size[i] = notNegative(p.size[i]);
}

// ---- Texture and blending

void ParticleEmitter::setTexture(Texture* texture) {
    if (texture_ == texture)
        return;
    texture_ = texture;
    // The blending depends on whether the new texture has premultiplied alpha.
    updateBlendFunc();
}

// Only the texture is used here; the other parameters have no effect unless a subclass overrides
// this.
void ParticleEmitter::setTextureWithRect(Texture* texture, const Rect&, bool, Vec2, const Size&) {
    setTexture(texture);
}

BlendFunc ParticleEmitter::getBlendFunc() const {
    // Faint particles would barely be visible without additive blending.
    constexpr uint8_t additiveBelow = 100;
    // blend_ itself stays unchanged, so it takes effect again once the opacity is back at 100 or
    // more.
    return fadingOpacity_ < additiveBelow ? BlendFunc::additive : blend_;
}

void ParticleEmitter::setBlendFunc(BlendFunc blend) {
    // A caller may pass back the temporary additive function from getBlendFunc(); it must
    // not become permanent.
    if (blend == getBlendFunc())
        return;
    blend_ = blend;
    updateBlendFunc();
}

// Without a texture, premultiplied is assumed; updateBlendFunc() corrects that when setTexture()
// brings one that is not.
void ParticleEmitter::setBlendAdditive(bool additive) {
    if (additive)
        blend_ = BlendFunc::additive;
    else
        blend_ = !texture_ || texture_->hasPremultipliedAlpha() ? BlendFunc::premultiplied
                                                                : BlendFunc::nonPremultiplied;
}

void ParticleEmitter::updateBlendFunc() {
    if (!texture_)
        return;
    opacityModifyRGB_ = blend_ == BlendFunc::premultiplied && texture_->hasPremultipliedAlpha();
    // With premultiplied blending, the flag is false only if the texture has straight alpha, so
    // the blend function must follow the texture.
    if (blend_ == BlendFunc::premultiplied && !opacityModifyRGB_)
        blend_ = BlendFunc::nonPremultiplied;
}

}  // namespace engine
