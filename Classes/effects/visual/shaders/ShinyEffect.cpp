/*
 * Repeats a shine on one sprite by swapping the sprite's program for a while. update() watches the
 * clock and calls SetShinyState(), which builds a program state, gives it to the sprite and starts
 * the timers; SetNormalState() takes it back when the shine is over. The offset advances on this
 * node, while the timers that pass it to the program and end the shine run on the sprite. shining_
 * records whether the sprite currently has something to undo.
 */
#include "Classes/effects/visual/shaders/ShinyEffect.h"

#include <utility>

#include "Classes/game/OrvUtil.h"
#include "engine/files/FileUtils.h"
#include "engine/render/GLProgramState.h"
#include "engine/sprite/Sprite.h"

using engine::GLProgram;
using engine::GLProgramCache;
using engine::GLProgramState;
using engine::Sprite;

namespace {

constexpr engine::Vec3 bandColor{0.4f, 0.4f, 0.4f};
constexpr float bandFactor = 1;
constexpr float bandWidth = 0.22f;
constexpr float maxOffset = 2;
constexpr float shineSeconds = 1.6f;

constexpr const char* offsetTimer = "startLight_changeFlashTime";
// These two run on the sprite.
constexpr const char* uniformTimer = "update_flash";
constexpr const char* endTimer = "stopLight";

// GL_ONE has the value 1, so the pair {1, 1} means additive blending.
bool canShine(const Sprite* sprite) {
    return sprite && sprite->getBlendFunc() != engine::BlendFunc{1, 1};
}

}  // namespace

ShinyEffect* ShinyEffect::create(Sprite* sprite) {
    auto* const effect = new ShinyEffect(sprite);
    effect->autorelease();
    return effect;
}

ShinyEffect::ShinyEffect(Sprite* sprite)
    : sprite_(sprite), lastShineMilliseconds_(OrvUtil::getCurrentTimeMicro()) {
    EffectNode::setEffectEnable(true);
    scheduleUpdate();
}

ShinyEffect::~ShinyEffect() {
    SetNormalState();
}

void ShinyEffect::update(float) {
    const int64_t now = OrvUtil::getCurrentTimeMicro();
    // The clock's value is used as milliseconds, whatever the getter is called. With an interval
    // of 5, a difference of 5001 gives 5.001 and starts a shine, while 5000 does not. Calling
    // SetShinyState() directly leaves the stored time alone, so it does not delay the next
    // automatic shine.
    if (isEffectEnable() && static_cast<float>(now - lastShineMilliseconds_) / 1000 > interval_) {
        lastShineMilliseconds_ = now;
        SetShinyState();
    }
}

void ShinyEffect::SetShinyState() {
    // Ends a shine that is still running, so that its end timer cannot cut the new one short.
    SetNormalState();
    offset_ = 0;
    // The offset grows by 1 per second and wraps to 0 above 2. A shine lasts 1.6 seconds, so it is
    // over before the wrap. This timer is not stopped between shines, which is why the offset is
    // set to 0 first.
    schedule([this](float dt) { offset_ = offset_ + dt > maxOffset ? 0 : offset_ + dt; }, timerInterval,
             offsetTimer);

    if (!sprite_)
        setEffectEnable(false);
    GLProgramState* const state = canShine(sprite_.get()) ? createShineState() : nullptr;
    if (!state)
        return;
    const GLProgramState* const previous = sprite_->getGLProgramState();
    sprite_->setUserObject(
        previous ? previous->getGLProgram()
                 : GLProgramCache::getInstance()->getGLProgram(GLProgram::positionTextureColorNoMVP));
    sprite_->setGLProgramState(state);
    shining_ = true;

    // The destructor cancels both timers, so they may capture this effect.
    sprite_->schedule(
        [this, state = engine::RefPtr(state)](float) { state->setUniformFloat("offset", offset_); },
        timerInterval, uniformTimer);
    sprite_->scheduleOnce([this](float) { SetNormalState(); }, shineSeconds, endTimer);
}

void ShinyEffect::SetNormalState() {
    // Without a running shine nothing is touched, so a program that something else gave the sprite
    // stays in place.
    if (!std::exchange(shining_, false) || !sprite_)
        return;
    sprite_->setGLProgramState(nullptr);
    sprite_->unschedule(uniformTimer);
    sprite_->unschedule(endTimer);
}

// Needs a living sprite, whose picture it reads. The program is loaded on first use and then
// shared through the cache, but the state is new for each shine, because the corners and the
// offset belong to one sprite.
GLProgramState* ShinyEffect::createShineState() const {
    GLProgramCache* const programs = GLProgramCache::getInstance();
    if (!programs->getGLProgram(getCachedFragKey())) {
        const std::string source = engine::FileUtils::getInstance()->getStringFromFile(getFragName());
        programs->addGLProgram(GLProgram::createWithFragment(source), getCachedFragKey());
    }
    GLProgramState* const state = GLProgramState::create(programs->getGLProgram(getCachedFragKey()));
    if (!state)
        return nullptr;
    state->setUniformFloat("factor", bandFactor);
    state->setUniformFloat("width", bandWidth);
    state->setUniformFloat("offset", offset_);
    state->setUniformVec3("color", bandColor);
    // The sprite may be a small part of a sheet, and the band is to cross the sprite, not the sheet.
    const engine::TexturedRect& picture = sprite_->getPicture();
    state->setUniformVec4(
        "corners", {picture.topLeft.u, picture.topLeft.v, picture.bottomRight.u, picture.bottomRight.v});
    return state;
}
