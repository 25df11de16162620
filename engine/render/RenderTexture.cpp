/*
 * Draws nodes into a texture through a frame buffer object. begin() queues an opening command and
 * a group and directs the commands that follow into that group; end() closes the group and queues
 * a closing command. When the renderer executes the queue, open() saves the GL state and binds the
 * frame buffer, the group is drawn, and close() puts the state back. What one such pair needs lies
 * in a Pass, which stays taken until its closing command has run.
 */
#include "engine/render/RenderTexture.h"

#include <algorithm>
#include <utility>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/render/Gl.h"
#include "engine/render/RenderCommand.h"
#include "engine/render/Renderer.h"
#include "engine/render/StencilState.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Image.h"
#include "engine/texture/Texture.h"

namespace engine {

/// What lies between a begin() and its end().
struct RenderTexture::Pass {
    // The renderer holds pointers to these three commands, so a pass must keep its address while
    // it is queued.
    CustomCommand openCommand;
    GroupCommand content;
    CustomCommand closeCommand;
    bool clears = false;
    Color4F clearColor;
    float clearDepth = 1;
    // Set by begin() and cleared by close(), not by end(), because the commands are still waiting
    // to be executed after end().
    bool queued = false;

    // What was before, to restore.
    bool visibilityTest = true;
    GLint frameBuffer = 0;
    GLint viewport[4] = {};
    bool scissor = false;
    GLint scissorBox[4] = {};
    Vec2 scissorScale;
    int stencil = 0;
};

RenderTexture* RenderTexture::create(int width, int height, bool withDepthStencil) {
    auto* const texture = new RenderTexture();
    if (!texture->init(width, height, withDepthStencil)) {
        // The destructor deletes whichever GL objects a failed init() had already made.
        texture->release();
        return nullptr;
    }
    texture->autorelease();
    return texture;
}

RenderTexture::RenderTexture() = default;

RenderTexture::~RenderTexture() {
    // A name of 0 means that there is nothing to delete: the object was never made, or recreate()
    // has dropped its name.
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

// Builds the frame buffer around the existing texture and returns whether the driver accepts it.
// The binding found on entry is put back, because callers may be in the middle of drawing to
// another target.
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
        // One packed buffer holds both depth and stencil. It is attached twice because OpenGL ES
        // 2.0 has no combined attachment point.
        for (const GLenum attachment : {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT})
            gl::FramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, depthStencilBuffer_);
    }
    const bool complete = gl::CheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    // The clear has to come while the new frame buffer is still bound; it gives the texture its
    // transparent content.
    if (complete)
        Director::getInstance()->getRenderer()->clear({0, 0, 0, 0});
    else
        log("RenderTexture: the driver cannot draw into %d x %d pixels", texture_->getPixelsWide(),
            texture_->getPixelsHigh());
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous));
    return complete;
}

// The old names belong to the lost context and are dropped without being deleted. The next open()
// or newImage() finds 0 and builds new objects.
void RenderTexture::recreate() {
    // The texture may not be there again yet: the frame buffer is made when it is needed.
    frameBuffer_ = 0;
    depthStencilBuffer_ = 0;
}

// Returns a pass that is not waiting in a queue, or a new one. Two begin() and end() pairs before
// the queue is executed need two passes; afterwards both are free again. The vector holds
// pointers, so its growth does not move passes that are queued.
RenderTexture::Pass* RenderTexture::addPass() {
    const auto idle =
        std::find_if(passes_.begin(), passes_.end(), [](const auto& pass) { return !pass->queued; });
    if (idle != passes_.end())
        return idle->get();
    return passes_.emplace_back(std::make_unique<Pass>()).get();
}

void RenderTexture::begin() {
    ENGINE_ASSERT(!current_);
    if (current_)
        return;
    current_ = addPass();
    current_->queued = true;
    // A reused pass may still carry the setting of an earlier beginWithClear().
    current_->clears = false;
    // The functions capture the pass itself, since `current_` may be null or point to another pass
    // by the time they run.
    const auto open = [this, pass = current_] { this->open(pass); };
    const auto close = [this, pass = current_] { this->close(pass); };
    // All three commands get the same global order, so the renderer's stable sort keeps them in
    // sequence.
    current_->openCommand.init(getGlobalZOrder());
    current_->openCommand.func = open;
    current_->content.init(getGlobalZOrder());
    current_->closeCommand.init(getGlobalZOrder());
    current_->closeCommand.func = close;

    Director* const director = Director::getInstance();
    Renderer* const renderer = director->getRenderer();
    // Both commands must be added before pushGroup(). After it they would land in the group's own
    // queue, and a group queued inside itself would recurse without end.
    renderer->addCommand(&current_->openCommand);
    renderer->addCommand(&current_->content);
    renderer->pushGroup(&current_->content);
    director->pushMatrix();
    director->loadMatrix(Mat4::identity);
    // What lies outside the screen may well lie inside the texture.
    current_->visibilityTest = renderer->isVisibilityTestEnabled();
    renderer->setVisibilityTestEnabled(false);
}

// Only records the clear. open() carries it out once the frame buffer is bound.
void RenderTexture::beginWithClear(const Color4F& color, float depth) {
    begin();
    current_->clears = true;
    current_->clearColor = color;
    current_->clearDepth = depth;
}

void RenderTexture::end() {
    ENGINE_ASSERT(current_);
    if (!current_)
        return;
    Director* const director = Director::getInstance();
    Renderer* const renderer = director->getRenderer();
    renderer->setVisibilityTestEnabled(current_->visibilityTest);
    director->popMatrix();
    renderer->popGroup();
    // Added after popGroup(), so it lands in the outer queue, behind the group.
    renderer->addCommand(&current_->closeCommand);
    current_ = nullptr;
}

void RenderTexture::open(Pass* pass) {
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &pass->frameBuffer);
    gl::GetIntegerv(GL_VIEWPORT, pass->viewport);
    pass->scissor = gl::IsEnabled(GL_SCISSOR_TEST);
    gl::GetIntegerv(GL_SCISSOR_BOX, pass->scissorBox);
    pass->stencil = StencilState::suspend();
    gl::Disable(GL_SCISSOR_TEST);
    // One unit is one pixel inside the texture, so the view's scissor scale is 1 for the duration
    // of the pass; close() hands the old one back.
    if (View* const view = Director::getInstance()->getView())
        pass->scissorScale = view->exchangeScissorScale({1, 1});

    // The scissor test is already off here, so the clear in createFrameBuffer() covers the whole
    // texture.
    if (!frameBuffer_)
        createFrameBuffer();
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    const auto width = float(texture_->getPixelsWide());
    const auto height = float(texture_->getPixelsHigh());
    gl::Viewport(0, 0, texture_->getPixelsWide(), texture_->getPixelsHigh());
    // Deep enough for pictures that turn about their own axes.
    const float depth = std::max(width, height);
    // A texture of 256 x 128 pixels gets x from 0 to 256, y from 0 to 128 and z from -256 to 256.
    Director::getInstance()->pushProjection(Mat4::orthographic(0, width, 0, height, -depth, depth));
    if (pass->clears)
        Director::getInstance()->getRenderer()->clear(pass->clearColor, pass->clearDepth);
}

// The renderer flushes its batches before it runs a custom command, so the group's content has
// reached the texture before the outer frame buffer is bound again.
void RenderTexture::close(Pass* pass) {
    Director::getInstance()->popProjection();
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(pass->frameBuffer));
    gl::Viewport(pass->viewport[0], pass->viewport[1], pass->viewport[2], pass->viewport[3]);
    gl::Scissor(pass->scissorBox[0], pass->scissorBox[1], pass->scissorBox[2], pass->scissorBox[3]);
    if (pass->scissor)
        gl::Enable(GL_SCISSOR_TEST);
    else
        gl::Disable(GL_SCISSOR_TEST);
    if (View* const view = Director::getInstance()->getView())
        view->exchangeScissorScale(pass->scissorScale);
    StencilState::resume(pass->stencil);
    // From here on addPass() may hand out this pass again.
    pass->queued = false;
}

// Reads the pixels at once, so drawing that is still queued is not in the image. GL delivers the
// rows from the bottom up and they are swapped in pairs: of five rows, 0 and 4 change places, then
// 1 and 3, and row 2 stays.
Image* RenderTexture::newImage() {
    const int width = texture_->getPixelsWide();
    const int height = texture_->getPixelsHigh();
    // Four bytes per pixel also meet GL's default row alignment of four, so the rows follow each
    // other without padding.
    const size_t rowBytes = size_t(width) * 4;
    std::vector<uint8_t> pixels(rowBytes * size_t(height));

    if (!frameBuffer_)
        createFrameBuffer();
    GLint previous = 0;
    gl::GetIntegerv(GL_FRAMEBUFFER_BINDING, &previous);
    gl::BindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    gl::ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    gl::BindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous));

    // The lowest row came first.
    for (size_t top = 0, bottom = size_t(height) - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(&pixels[top * rowBytes], &pixels[top * rowBytes] + rowBytes,
                         &pixels[bottom * rowBytes]);

    auto* const image = new Image();
    image->autorelease();
    image->initWithRawData(pixels.data(), width, height, true);
    return image;
}

}  // namespace engine
