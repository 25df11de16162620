#include "engine/sprite/RenderTexture.h"

#include <algorithm>
#include <utility>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/render/StencilState.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Image.h"
#include "engine/texture/Texture.h"

namespace engine {

RenderTexture* RenderTexture::create(int width, int height, bool withDepthStencil) {
    auto* const texture = new RenderTexture();
    return poolIfInitialised(texture, texture->init(width, height, withDepthStencil));
}

RenderTexture::RenderTexture() = default;

RenderTexture::~RenderTexture() {
    if (frameBuffer_)
        gl::DeleteFramebuffers(1, &frameBuffer_);
    if (depthStencilBuffer_)
        gl::DeleteRenderbuffers(1, &depthStencilBuffer_);
}

bool RenderTexture::init(int width, int height, bool withDepthStencil) {
    if (width <= 0 || height <= 0 || !Node::init())
        return false;
    texture_ = adopt(new Texture());
    withDepthStencil_ = withDepthStencil;
    const Size size{float(width), float(height)};
    if (!texture_->initWithData(nullptr, width, height, size) || !createFrameBuffer())
        return false;

    sprite_ = Sprite::createWithTexture(texture_.get());
    sprite_->setFlippedY(true);
    addChild(sprite_.get());
    return true;
}

bool RenderTexture::createFrameBuffer() {
    GLint previous = 0;
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &previous);
    gl::GenFramebuffers(1, &frameBuffer_);
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_->getName(), 0);
    if (withDepthStencil_) {
        gl::GenRenderbuffers(1, &depthStencilBuffer_);
        gl::BindRenderbuffer(GL_RENDERBUFFER, depthStencilBuffer_);
        gl::RenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, texture_->getPixelsWide(),
                                texture_->getPixelsHigh());
        for (const GLenum attachment : {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT})
            gl::FramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, depthStencilBuffer_);
    }
    const bool complete = gl::CheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (complete)
        Director::getInstance()->getRenderer()->clear({0, 0, 0, 0});
    else
        log("RenderTexture: the driver cannot draw into %d x %d pixels", texture_->getPixelsWide(),
            texture_->getPixelsHigh());
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous));
    return complete;
}

void RenderTexture::recreate() {
    // The texture may not have been recreated yet, so the framebuffer is created on next use.
    frameBuffer_ = 0;
    depthStencilBuffer_ = 0;
}

void RenderTexture::begin() {
    ENGINE_ASSERT(!open_);
    if (std::exchange(open_, true))
        return;
    saveOutside();
    if (!frameBuffer_)
        createFrameBuffer();
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    gl::Viewport(0, 0, texture_->getPixelsWide(), texture_->getPixelsHigh());

    Director* const director = Director::getInstance();
    const auto width = float(texture_->getPixelsWide());
    const auto height = float(texture_->getPixelsHigh());
    // The depth range leaves room for sprites that rotate about their x or y axis.
    const float depth = std::max(width, height);
    director->pushProjection(Mat4::orthographic(0, width, 0, height, -depth, depth));
    director->pushMatrix();
    director->loadMatrix(Mat4::identity);
    director->getRenderer()->pushQueue();
    // A node that is off screen may still be inside the texture.
    director->getRenderer()->setVisibilityTestEnabled(false);
}

void RenderTexture::beginWithClear(const Color4F& color, float depth) {
    begin();
    Director::getInstance()->getRenderer()->clear(color, depth);
}

void RenderTexture::end() {
    ENGINE_ASSERT(open_);
    if (!std::exchange(open_, false))
        return;
    Director* const director = Director::getInstance();
    director->getRenderer()->popQueue();
    director->popMatrix();
    director->popProjection();
    restoreOutside();
}

void RenderTexture::saveOutside() {
    outside_.visibilityTest = Director::getInstance()->getRenderer()->isVisibilityTestEnabled();
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &outside_.frameBuffer);
    gl::GetIntegerv(GL_VIEWPORT, outside_.viewport);
    outside_.scissor = gl::IsEnabled(GL_SCISSOR_TEST);
    gl::GetIntegerv(GL_SCISSOR_BOX, outside_.scissorBox);
    gl::Disable(GL_SCISSOR_TEST);
    if (View* const view = Director::getInstance()->getView())
        outside_.scissorMapping = view->exchangeScissorMapping({});
    outside_.stencil = StencilState::suspend();
}

void RenderTexture::restoreOutside() {
    Director::getInstance()->getRenderer()->setVisibilityTestEnabled(outside_.visibilityTest);
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(outside_.frameBuffer));
    const int* const viewport = outside_.viewport;
    gl::Viewport(viewport[0], viewport[1], viewport[2], viewport[3]);
    if (outside_.scissor)
        gl::Enable(GL_SCISSOR_TEST);
    else
        gl::Disable(GL_SCISSOR_TEST);
    const int* const box = outside_.scissorBox;
    gl::Scissor(box[0], box[1], box[2], box[3]);
    if (View* const view = Director::getInstance()->getView())
        view->exchangeScissorMapping(outside_.scissorMapping);
    StencilState::resume(outside_.stencil);
}

Image* RenderTexture::newImage() {
    const int width = texture_->getPixelsWide();
    const int height = texture_->getPixelsHigh();
    const size_t rowBytes = size_t(width) * 4;
    std::vector<uint8_t> pixels(rowBytes * size_t(height));

    if (!frameBuffer_)
        createFrameBuffer();
    GLint previous = 0;
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &previous);
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    gl::ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous));

    // GL returns the bottom row first, so flip the rows.
    for (size_t top = 0, bottom = size_t(height) - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(&pixels[top * rowBytes], &pixels[top * rowBytes] + rowBytes,
                         &pixels[bottom * rowBytes]);

    auto* const image = new Image();
    image->autorelease();
    image->initWithRawData(pixels.data(), width, height, true);
    return image;
}

}  // namespace engine
