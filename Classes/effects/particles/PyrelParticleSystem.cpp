/*
 * Simulates particles on top of the engine's emitter, with expansion_ holding the extra values of
 * each slot in the engine's arrays. A frame starts with emit(), then ages, moves, colours and
 * shapes the particles, and ends with updateParticleQuads(). At birth a particle gets its start
 * values and the whole change it will make. Later frames work out size, alpha and curve-driven
 * rotation from these and the percent of life passed, instead of adding up small steps.
 */
#include "Classes/effects/particles/PyrelParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Classes/effects/particles/NoiseModule.h"
#include "Classes/effects/particles/TextureSheetAnimationModule.h"
#include "engine/particle/ParticleMath.h"
#include "engine/render/GLProgramState.h"

using namespace engine;

namespace {

constexpr float framesOverLife = -1;
constexpr float wholeLife = ParticleCurve::lastPercent;
/// Descriptions give some changes for each frame, and count on this many frames a second.
constexpr float framesPerSecond = 60;

// Returns `value` modulo `period`, from 0 up to the period even if the value is negative. NaN becomes 0.
float wrapped(float value, int period) {
    const auto length = static_cast<float>(period);
    const float rest = std::fmod(value, length);
    // fmod keeps the sign of its first argument, so -3 modulo 10 is -3 at this point and becomes
    // 7.
    return notNegative(rest < 0 ? rest + length : rest);
}

}  // namespace

PyrelParticleSystem::~PyrelParticleSystem() = default;

PyrelParticleSystem* PyrelParticleSystem::createWithJsonFile(const std::string& file) {
    return createWith<PyrelParticleSystem>(&PyrelParticleSystem::initWithJsonFile, file);
}

PyrelParticleSystem* PyrelParticleSystem::createWithJsonString(const std::string& text) {
    return createWith<PyrelParticleSystem>(&PyrelParticleSystem::initWithJsonString, text);
}

void PyrelParticleSystem::addModule(std::unique_ptr<ParticleSystemModule>&& module) {
    if (!module || getModule(module->flag))
        return;
    // Has to come before the move below, which leaves `module` empty.
    module->owner = this;
    modules_.emplace(module->flag, std::move(module));
}

ParticleSystemModule* PyrelParticleSystem::getModule(ParticleSystemModuleFlag flag) const {
    const auto found = modules_.find(flag);
    return found == modules_.end() ? nullptr : found->second.get();
}

const TextureSheetAnimationModule* PyrelParticleSystem::getSheetModule() const {
    return dynamic_cast<TextureSheetAnimationModule*>(
        getModule(ParticleSystemModuleFlag::textureSheetAnimation));
}

void PyrelParticleSystem::SetColorPower(float power) {
    // Kept even if there is no state yet, since UpdateGLProgramState() in the drawing class passes
    // it on to the state it creates.
    colorPower_ = power;
    if (GLProgramState* const state = getGLProgramState())
        state->setUniformFloat("color_power", power);
}

void PyrelParticleSystem::allocateParticles(int count) {
    expansion_.init(count);
    ParticleSystem::allocateParticles(count);
}

void PyrelParticleSystem::copyParticle(int from, int to) {
    // A slot number means the same particle in both sets of arrays. Copying only one of them would
    // give a particle the life, size and frames of another.
    expansion_.copyParticle(from, to);
    ParticleSystem::copyParticle(from, to);
}

void PyrelParticleSystem::resetSystem() {
    hasBurst_ = false;
    ParticleSystem::resetSystem();
}

void PyrelParticleSystem::notifyExit() {
    if (exitCallback_ && !file_.empty()) {
        particleCount_ = 0;
        // Call a copy, because the callback may replace itself.
        const ExitCallback callback = exitCallback_;
        callback(file_, this);
    }
    ParticleSystem::notifyExit();
}

// ---- Birth

float PyrelParticleSystem::SizeRange::pickStartSize(Variation& variation) const {
    return notNegative(variation.around(start, startVar));
}

float PyrelParticleSystem::SizeRange::pickSizeChange(float startSize, Variation& variation) const {
    // The change counts from the size that this particle really got: with an end of 20 and no
    // variance, one that started at 12 changes by 8. The end is cut at 0 before the subtraction,
    // so a particle shrinks by its start size at most.
    return notNegative(variation.around(end == sameAsStart ? startSize : end, endVar)) - startSize;
}

void PyrelParticleSystem::addParticles(int count) {
    if (emissionsPaused_)
        return;
    const int first = particleCount_;
    ParticleSystem::addParticles(count);

    Variation variation;
    const TextureSheetAnimationModule* const sheet = getSheetModule();
    const int startFrames = !sheet || sheet->useRandomStartFrame ? std::max(1, getSpriteFrameCount()) : 1;
    for (int i = first; i < particleCount_; i++) {
        // With 4 frames, a draw of -0.6 gives 2.4 and so frame 2. A draw of 1 would give 4, one
        // past the end, and is cut to 3.
        const int frame =
            cutToWhole(std::abs(variation.next()) * static_cast<float>(startFrames), startFrames - 1);
        expansion_.frameIndex[i] = expansion_.startFrame[i] = static_cast<float>(frame);
        completeParticle(i, variation);
    }
    if (positionType_ == positionFree)
        spreadAlongPath(first);
}

// Adds what the engine's emitter does not know to a particle that it has just emitted.
void PyrelParticleSystem::completeParticle(int slot, Variation& variation) {
    const ParticleData& p = particles_;
    const PyrelParticleDataExpansion& e = expansion_;
    e.life[slot] = p.timeToLive[slot];
    e.lifeRate[slot] = wholeLife / e.life[slot];
    e.lifePercent[slot] = 0;

    e.depth[slot] = variation.next() * depthVar_;
    e.depthSpeedFactor[slot] = variation.next() * maxDepthSpeedFactor_;
    e.speedBoost[slot] = speedBoost_;
    e.previousX[slot] = e.previousY[slot] = 0;

    e.startAlpha[slot] = p.alpha[slot];
    // The engine's change is per second, while the curve needs the change over the whole life:
    // -0.5 a second for 2 seconds makes -1.
    e.alphaChange[slot] = p.alphaChange[slot] * e.life[slot];
    e.width[slot] = e.startWidth[slot] = getWidth().pickStartSize(variation);
    e.widthChange[slot] = getWidth().pickSizeChange(e.width[slot], variation);
    e.height[slot] = e.startHeight[slot] = height_.pickStartSize(variation);
    e.heightChange[slot] = height_.pickSizeChange(e.height[slot], variation);

    // In this case the emitter has set the rotation to the particle's heading, to which the spin is added.
    if (rotationIsDir_ && emitterMode_ == gravityMode)
        p.rotation[slot] += variation.around(startSpin_, startSpinVar_);
    e.startRotation[slot] = p.rotation[slot];
    // Measured from the final rotation at birth: a particle at 30 degrees with an end of 90 has 60
    // left to turn, give or take the variance.
    e.rotationChange[slot] =
        variation.around(endSpin_ == sameAsStart ? 0 : endSpin_ - p.rotation[slot], endSpinVar_);
}

// Spreads the particles from `first` on over the way that the emitter has moved, so that a trail has no gaps.
void PyrelParticleSystem::spreadAlongPath(int first) {
    const Vec2 position = getEmitterPosition();
    // The first emission has no earlier position and counts as no movement.
    const Vec2 moved = position - lastEmissionPosition_.value_or(position);
    lastEmissionPosition_ = position;
    for (int i = first; i < particleCount_; i++) {
        // If the emitter moved 40 points and 4 particles were born, they are set back by 0, 10, 20
        // and 30 points. Without births the loop does not run, so nothing is divided by 0, but the
        // position is still remembered.
        const float back = static_cast<float>(i - first) / static_cast<float>(particleCount_ - first);
        particles_.startX[i] -= moved.x * back;
        particles_.startY[i] -= moved.y * back;
    }
}

// ---- A frame

void PyrelParticleSystem::update(float dt) {
    emit(dt);
    if (!ageParticles(dt))
        return;
    const PyrelParticleDataExpansion& e = expansion_;
    // The cap keeps percentOf() within the curves' samples, even when a long frame carries a
    // particle past its end.
    for (int i = 0; i < particleCount_; i++)
        e.lifePercent[i] = std::min(wholeLife, notNegative(e.lifePercent[i] + e.lifeRate[i] * dt));

    if (emitterMode_ == gravityMode) {
        const float wind = windLaw_.samples[cutToWhole(windIndex_, ParticleCurve::lastPercent)];
        // The order matters: wind and gravity change the velocity, the boost rescales it, the move
        // applies it, and the drift then shifts the position alone.
        accelerate(gravity_ + maxWind_ * wind, dt);
        boostSpeeds(dt);
        moveByDirection(dt);
        drift(dt);
    } else {
        moveByRadius(dt);
        if (rotationIsDir_)
            turnAlongCircle();
    }
    changeColors(dt);
    // Sets alpha outright from its value at birth, so it follows changeColors() for its result to
    // stand.
    followCurves();
    chooseFrames();
    updateParticleQuads();
}

void PyrelParticleSystem::emit(float dt) {
    if (!active_ || emissionRate_ == 0)
        return;
    // The wind's curve advances only here, so it stands still while the emitter is inactive.
    windIndex_ = wrapped(windIndex_ + windIndexSpeed_ * dt, ParticleCurve::sampleCount);

    const bool bursts = explosiveness_ > std::numeric_limits<float>::epsilon();
    if (!bursts) {
        // The counter holds time that has not been turned into births yet. At 50 births a second
        // and a dt of 0.03, 1.5 particles are due: one is born, which uses up 0.02, and 0.01 is
        // carried over to the next frame.
        emitCounter_ = notNegative(emitCounter_ + dt);
        const int births = cutToWhole(emissionRate_ * emitCounter_, getRoom());
        addParticles(births);
        emitCounter_ -= static_cast<float>(births) / emissionRate_;
    } else if (!hasBurst_) {
        hasBurst_ = true;
        addParticles(cutToWhole(explosiveness_ * static_cast<float>(getParticleLimit()), getRoom()));
    }
    countEmissionTime(dt);
}

void PyrelParticleSystem::boostSpeeds(float dt) {
    const ParticleData& p = particles_;
    const float frames = dt * framesPerSecond;
    for (int i = 0; i < particleCount_; i++) {
        expansion_.speedBoost[i] -= speedBoostDamping_ * dt;
        const float speed = Vec2(p.directionX[i], p.directionY[i]).length();
        // The boost is given per frame, so a speed of 100 and a boost of 5 make a factor of 1.05
        // after one frame. Damping can turn the boost negative, which slows a particle to 0 at
        // most. A speed of 0 gets the factor 0, to avoid dividing by it.
        const float factor = speed > 0 ? notNegative(speed + expansion_.speedBoost[i] * frames) / speed : 0;
        p.directionX[i] *= factor;
        p.directionY[i] *= factor;
    }
}

// Adds the movements that leave a particle's own velocity as it is.
void PyrelParticleSystem::drift(float dt) {
    const ParticleData& p = particles_;
    const float frames = dt * framesPerSecond;
    const auto* const noise = dynamic_cast<NoiseModule*>(getModule(ParticleSystemModuleFlag::noise));
    for (int i = 0; i < particleCount_; i++) {
        const int percent = percentOf(i);
        p.x[i] += speedXLaw_.samples[percent] * dt;
        p.y[i] += speedYLaw_.samples[percent] * dt;
        expansion_.depth[i] += speedZLaw_.samples[percent] * expansion_.depthSpeedFactor[i] * dt;
        if (noise) {
            const Vec3 push = noise->generateNoise({p.x[i], p.y[i], 0});
            p.x[i] += push.x * frames;
            p.y[i] += push.y * frames;
        }
    }
}

void PyrelParticleSystem::turnAlongCircle() {
    const ParticleData& p = particles_;
    const PyrelParticleDataExpansion& e = expansion_;
    for (int i = 0; i < particleCount_; i++) {
        // The heading comes from the step since the last frame, so moveByRadius() must have run
        // before. The minus turns the counterclockwise angle of atan2 into a clockwise one: a step
        // along positive y gives startSpin_ - 90.
        p.rotation[i] =
            startSpin_ - radiansToDegrees(std::atan2(p.y[i] - e.previousY[i], p.x[i] - e.previousX[i]));
        e.previousX[i] = p.x[i];
        e.previousY[i] = p.y[i];
    }
}

void PyrelParticleSystem::followCurves() {
    const PyrelParticleDataExpansion& e = expansion_;
    for (int i = 0; i < particleCount_; i++) {
        const int percent = percentOf(i);
        particles_.alpha[i] = alphaLaw_.apply(e.startAlpha[i], e.alphaChange[i], percent);
        e.width[i] = notNegative(widthLaw_.apply(e.startWidth[i], e.widthChange[i], percent));
        e.height[i] =
            notNegative(aspectRatio_ ? e.width[i] * *aspectRatio_
                                     : heightLaw_.apply(e.startHeight[i], e.heightChange[i], percent));
        // With rotationIsDir_ the rotation follows the heading, which the spin curve must not
        // overwrite.
        if (!rotationIsDir_)
            particles_.rotation[i] = spinLaw_.apply(e.startRotation[i], e.rotationChange[i], percent);
    }
}

void PyrelParticleSystem::chooseFrames() {
    const int frames = getSpriteFrameCount();
    if (frames < 2)
        return;
    const PyrelParticleDataExpansion& e = expansion_;
    for (int i = 0; i < particleCount_; i++) {
        const float remaining = static_cast<float>(frames - 1) - e.startFrame[i];
        // With 8 frames, a start at 2 and half of the life over, ceil(0.5 * 5) = 3 steps lead to
        // frame 5, and the end of the life reaches frame 7 without going round. At a fixed rate of
        // 10, 0.65 seconds make 6 steps, and 2 + 6 goes round to frame 0.
        const float steps = frameRate_ == framesOverLife
                                ? std::ceil(static_cast<float>(percentOf(i) * 0.01) * remaining)
                                : std::trunc(frameRate_ * (e.life[i] - particles_.timeToLive[i]));
        // A negative rate gives a negative index, which the quads clamp to the first frame.
        e.frameIndex[i] = std::fmod(e.startFrame[i] + steps, static_cast<float>(frames));
    }
}
