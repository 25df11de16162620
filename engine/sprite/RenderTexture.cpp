/*
 * Redirects drawing into a texture between begin() and end(), and shows the result through a child
 * sprite. A Grabber holds the texture and does the redirecting, while this class swaps the
 * director's matrices and the renderer's visibility test. The two calls must be paired, since
 * end() undoes what begin() pushed and saved. init() must have succeeded first, because begin(),
 * end() and getTexture() use the grabber unchecked.
 */
#include "engine/sprite/RenderTexture.h"

#include <algorithm>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/render/Grabber.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Texture.h"

namespace engine {

RenderTexture* RenderTexture::create(int width, int height, bool withDepthStencil) {
    auto* const texture = new RenderTexture();
    return poolIfInitialised(texture, texture->init(width, height, withDepthStencil));
}

RenderTexture::RenderTexture() = default;
RenderTexture::~RenderTexture() = default;

bool RenderTexture::init(int width, int height, bool withDepthStencil) {
    const RefPtr<Texture> texture = adopt(new Texture());
    const Size size{float(width), float(height)};
    if (!Node::init() || !texture->initWithData(nullptr, width, height, size))
        return false;
    grabber_ = Grabber::create(texture.get(), withDepthStencil);
    if (!grabber_)
        return false;
    viewport_ = {{}, size};

    sprite_ = Sprite::createWithTexture(texture.get());
    sprite_->setFlippedY(true);
    addChild(sprite_.get());
    return true;
}

// For a fullRect of 200 by 100 and a fullViewport of 400 by 200, both at the origin, the corner
// (50, 25) lies 100 by 50 pixels in. The viewport moves to (-100, -50), which puts that point at
// the texture's pixel (0, 0).
void RenderTexture::setVirtualViewport(Vec2 corner, const Rect& fullRect, const Rect& fullViewport) {
    if (fullRect.size.width <= 0 || fullRect.size.height <= 0)
        return;
    const Vec2 offset = corner - fullRect.origin;
    const Vec2 pixels(offset.x * fullViewport.size.width / fullRect.size.width,
                      offset.y * fullViewport.size.height / fullRect.size.height);
    viewport_ = {fullViewport.origin - pixels, fullViewport.size};
}

void RenderTexture::begin() {
    ENGINE_ASSERT(!grabber_->isOpen());
    if (grabber_->isOpen())
        return;
    Director* const director = Director::getInstance();
    const Size size = getTexture()->getContentSize();
    grabber_->begin(viewport_, keepMatrix_ ? director->getVisibleSize() : size);

    // The depth range leaves room for sprites that rotate about their x or y axis.
    const float depth = std::max(size.width, size.height);
    // Both modes push a projection and a matrix, even if only a copy, so that end() can pop them
    // without knowing the mode.
    director->pushProjection(keepMatrix_ ? Mat4(director->getProjection())
                                         : Mat4::orthographic(0, size.width, 0, size.height, -depth, depth));
    director->pushMatrix();
    if (!keepMatrix_)
        director->loadMatrix(Mat4::identity);
    // A node that is off screen may still be inside the texture.
    outerVisibilityTest_ = director->getRenderer()->isVisibilityTestEnabled();
    director->getRenderer()->setVisibilityTestEnabled(false);
}

void RenderTexture::beginWithClear(const Color4F& color, float depth) {
    begin();
    Director::getInstance()->getRenderer()->clear(color, depth);
}

void RenderTexture::end() {
    ENGINE_ASSERT(grabber_->isOpen());
    if (!grabber_->isOpen())
        return;
    grabber_->end();
    Director* const director = Director::getInstance();
    director->popMatrix();
    director->popProjection();
    // A nested texture found the test switched off, so it leaves it off for the enclosing one.
    director->getRenderer()->setVisibilityTestEnabled(outerVisibilityTest_);
}

Texture* RenderTexture::getTexture() const {
    return grabber_->getTexture();
}

Image* RenderTexture::newImage() {
    return grabber_->newImage();
}

}  // namespace engine
