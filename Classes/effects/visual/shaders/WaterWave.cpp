/*
 * Copies what has been drawn so far into a texture and draws that texture over it through a moving
 * program. draw() only queues the work: the copy runs when the renderer reaches copyCommand_, just
 * ahead of the rectangle that shows it. update() supplies the time that moves the water.
 */
#include "Classes/effects/visual/shaders/WaterWave.h"

#include "engine/app/Director.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/texture/TextureCache.h"

using engine::Director;
using engine::toByte;

WaterWave::WaterWave() = default;
WaterWave::~WaterWave() = default;

// The caller gets the owning reference. If init() fails, the local reference releases the node.
engine::RefPtr<WaterWave> WaterWave::createWaterWave() {
    const engine::RefPtr<WaterWave> wave = engine::adopt(new WaterWave());
    return wave->init() ? wave : nullptr;
}

bool WaterWave::init() {
    screenCopy_ = Director::getInstance()->getTextureCache()->addImage("fx_tex_noise_1.png");
    if (!screenCopy_ || !EffectNode::init() || !getGLProgramState())
        return false;
    scheduleUpdate();
    return true;
}

void WaterWave::draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) {
    // The command is a member because the renderer is given its address and runs it later. It has
    // the same global z order as the rectangle and is added first, so the copy is made before it
    // is shown.
    copyCommand_.init(getGlobalZOrder(), transform, flags);
    copyCommand_.func = [this] { copyScreen(); };
    renderer->addCommand(&copyCommand_);

    const engine::Size visible = Director::getInstance()->getVisibleSize();
    engine::GLProgramState* const state = getGLProgramState();
    state->setUniformVec2("resolution", {visible.width, visible.height});
    state->setUniformInt("tex0", 0);
    state->setUniformFloat("time", seconds_);

    engine::TexturedRect picture = capturedPicture(visible);
    picture.color = {toByte(tint_.r * 255), toByte(tint_.g * 255), toByte(tint_.b * 255),
                     toByte(tint_.a * 255)};
    renderer->addTexturedRect(getGlobalZOrder(), screenCopy_.get(), state,
                              engine::BlendFunc::nonPremultiplied, picture, transform);
}

void WaterWave::copyScreen() const {
    // The viewport is the visible area in pixels, which on most screens are not the size of points.
    GLint viewport[4] = {};
    gl::GetIntegerv(GL_VIEWPORT, viewport);
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, screenCopy_->getName());
    // This call gives the texture new storage in the size of the viewport, so the size of the
    // loaded picture does not matter.
    gl::CopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, viewport[0], viewport[1], viewport[2], viewport[3], 0);
}
