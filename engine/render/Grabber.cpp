/*
 * Lets ordinary rendering land in a texture through a frame buffer object, and copies pixels back
 * from GL into images. begin() saves the outer GL state in `outside_`, binds the texture's frame
 * buffer and pushes a render queue; end() pops that queue and puts the state back, so the two
 * calls have to be paired. A context loss only clears the GL names, and the next begin() or
 * newImage() builds the frame buffer again.
 */
#include "engine/render/Grabber.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/render/StencilState.h"
#include "engine/texture/Image.h"
#include "engine/texture/Texture.h"

namespace engine {
namespace {

/// Reads a rectangle of the bound frame buffer.
Image* readImage(int x, int y, int width, int height, bool opaque) {
    // Widening to size_t before multiplying keeps large sizes from overflowing int. Four-byte
    // pixels also make each row a multiple of GL's default pack alignment of 4, so no padding is
    // added between rows.
    const size_t rowBytes = size_t(width) * 4;
    std::vector<uint8_t> pixels(rowBytes * size_t(height));
    gl::ReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());

    // GL returns the bottom row first, so flip the rows.
    for (size_t top = 0, bottom = size_t(height); top + 1 < bottom; ++top, --bottom)
        std::swap_ranges(pixels.data() + top * rowBytes, pixels.data() + (top + 1) * rowBytes,
                         pixels.data() + (bottom - 1) * rowBytes);
    // Alpha is the fourth byte of a pixel, at offsets 3, 7, 11 and so on.
    for (size_t alpha = 3; opaque && alpha < pixels.size(); alpha += 4)
        pixels[alpha] = 255;

    auto* const image = new Image();
    image->autorelease();
    image->initWithRawData(pixels.data(), width, height, !opaque);
    return image;
}

}  // namespace

Grabber* Grabber::create(Texture* texture, bool withDepthStencil) {
    return engine::create<Grabber>(texture, withDepthStencil);
}

// After a context loss both names are 0, so nothing is deleted that the new context may have
// handed to another object.
Grabber::~Grabber() {
    if (frameBuffer_)
        gl::DeleteFramebuffers(1, &frameBuffer_);
    if (depthStencilBuffer_)
        gl::DeleteRenderbuffers(1, &depthStencilBuffer_);
}

bool Grabber::init(Texture* texture, bool withDepthStencil) {
    // Both fields have to be set before createFrameBuffer(), which reads them.
    texture_ = texture;
    withDepthStencil_ = withDepthStencil;
    return texture && createFrameBuffer();
}

bool Grabber::createFrameBuffer() {
    // The binding is queried rather than assumed to be 0, because the window's frame buffer has
    // another name on some platforms, such as iOS.
    GLint previous = 0;
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &previous);
    gl::GenFramebuffers(1, &frameBuffer_);
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_->getName(), 0);
    if (withDepthStencil_) {
        gl::GenRenderbuffers(1, &depthStencilBuffer_);
        gl::BindRenderbuffer(GL_RENDERBUFFER, depthStencilBuffer_);
        // OpenGL ES 2 wants attachments of equal size, so the buffer takes the texture's size in
        // pixels.
        gl::RenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, texture_->getPixelsWide(),
                                texture_->getPixelsHigh());
        // The packed format holds depth and stencil together, so the same buffer goes to both
        // attachment points.
        for (const GLenum attachment : {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT})
            gl::FramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, depthStencilBuffer_);
    }
    // The clear has to happen while the new frame buffer is still bound, or it would wipe the
    // caller's.
    const bool complete = gl::CheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (complete)
        Director::getInstance()->getRenderer()->clear({0, 0, 0, 0});
    else
        log("Grabber: the driver cannot draw into %d x %d pixels", texture_->getPixelsWide(),
            texture_->getPixelsHigh());
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous));
    return complete;
}

void Grabber::recreate() {
    // The texture may not have been recreated yet, so the framebuffer is created on next use.
    frameBuffer_ = 0;
    // The old names died with the old context, so they are dropped without being deleted.
    depthStencilBuffer_ = 0;
}

void Grabber::begin(const Rect& viewport, const Size& shown) {
    ENGINE_ASSERT(!open_);
    if (std::exchange(open_, true))
        return;
    // Must precede the binding and viewport changes below, or end() would restore the grabber's
    // own state. A viewport of 512 x 256 pixels that shows 256 x 128 points gives a scale of 2 on
    // both axes. The sides of `shown` are divisors, so neither may be zero.
    saveOutside({{viewport.size.width / shown.width, viewport.size.height / shown.height}, viewport.origin});
    if (!frameBuffer_)
        createFrameBuffer();
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    // A plain cast would truncate 99.9999 to 99 and lose a pixel.
    const auto pixels = [](float value) { return static_cast<GLint>(std::lround(value)); };
    gl::Viewport(pixels(viewport.minX()), pixels(viewport.minY()), pixels(viewport.size.width),
                 pixels(viewport.size.height));
    Director::getInstance()->getRenderer()->pushQueue();
}

void Grabber::end() {
    ENGINE_ASSERT(open_);
    // Without a matching begin() nothing has been saved, and restoring the initial zeros would
    // leave an empty viewport.
    if (!std::exchange(open_, false))
        return;
    // The queue has to be dealt with while the texture's frame buffer and viewport are still set,
    // so this comes before restoreOutside().
    Director::getInstance()->getRenderer()->popQueue();
    restoreOutside();
}

void Grabber::saveOutside(const View::Mapping& scissorMapping) {
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &outside_.frameBuffer);
    gl::GetIntegerv(GL_VIEWPORT, outside_.viewport);
    outside_.scissor = gl::IsEnabled(GL_SCISSOR_TEST);
    gl::GetIntegerv(GL_SCISSOR_BOX, outside_.scissorBox);
    // The outer scissor box is in the outer frame buffer's pixels and would cut off drawing in the
    // texture. The enabled flag is read above, before this changes it.
    gl::Disable(GL_SCISSOR_TEST);
    if (View* const view = Director::getInstance()->getView())
        outside_.scissorMapping = view->exchangeScissorMapping(scissorMapping);
    outside_.stencil = StencilState::suspend();
}

void Grabber::restoreOutside() {
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(outside_.frameBuffer));
    const int* const viewport = outside_.viewport;
    gl::Viewport(viewport[0], viewport[1], viewport[2], viewport[3]);
    if (outside_.scissor)
        gl::Enable(GL_SCISSOR_TEST);
    else
        gl::Disable(GL_SCISSOR_TEST);
    const int* const box = outside_.scissorBox;
    // The box is put back even if the test is off, since clipping inside the texture may have
    // moved it.
    gl::Scissor(box[0], box[1], box[2], box[3]);
    if (View* const view = Director::getInstance()->getView())
        view->exchangeScissorMapping(outside_.scissorMapping);
    StencilState::resume(outside_.stencil);
}

// Works whether or not the grabber is open, as it binds its own frame buffer and then rebinds the
// previous one. Call it after end() to be sure that the visited nodes are in the texture.
Image* Grabber::newImage() {
    if (!frameBuffer_)
        createFrameBuffer();
    GLint previous = 0;
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &previous);
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    Image* const image = readImage(0, 0, texture_->getPixelsWide(), texture_->getPixelsHigh(), false);
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous));
    return image;
}

Image* Grabber::newViewportImage() {
    GLint viewport[4] = {};
    gl::GetIntegerv(GL_VIEWPORT, viewport);
    return readImage(viewport[0], viewport[1], viewport[2], viewport[3], true);
}

}  // namespace engine
