#pragma once

#include "engine/base/RefPtr.h"
#include "engine/math/Color.h"
#include "engine/scene/Node.h"

namespace engine {

class Grabber;
class Image;
class Sprite;
class Texture;

/// A texture that nodes can be drawn into. The texture is stored bottom row first; the node's own sprite
/// shows it upright, centred on the node's position. Its content does not survive a context loss.
class RenderTexture : public Node {
public:
    /// Creates a transparent RGBA8888 texture of this size in pixels. Returns null if the size is not
    /// positive or is too large.
    static RenderTexture* create(int width, int height, bool withDepthStencil = false);
    bool init(int width, int height, bool withDepthStencil);
    using Node::init;

    /// Sets whether begin() keeps the current matrices, so that the viewport shows what the screen would. By
    /// default it shows the texture's size in points, from the world origin.
    void setKeepMatrix(bool keep) { keepMatrix_ = keep; }
    /// Makes the texture a window onto a larger picture. The picture's area `fullRect` covers the pixels
    /// `fullViewport`, and the texture's lower left corner lies at `corner` within that area. By default the
    /// viewport is the texture itself.
    void setVirtualViewport(Vec2 corner, const Rect& fullRect, const Rect& fullViewport);

    /// Starts drawing into the texture, whose lower left corner is at the world origin. Nodes that are
    /// visited from now on are in the texture when end() returns. Different render textures can be nested,
    /// and any enclosing clipping is suspended. If a node to be visited is already in the renderer's queue,
    /// call Renderer::render() first, or its queued command will move as well.
    void begin();
    void beginWithClear(const Color4F& color, float depth = 1);
    void end();

    Texture* getTexture() const;
    Sprite* getSprite() const { return sprite_.get(); }
    /// Returns a premultiplied copy of the content, top row first. The release pool owns the image.
    Image* newImage();

protected:
    RenderTexture();
    ~RenderTexture() override;

private:
    RefPtr<Grabber> grabber_;
    RefPtr<Sprite> sprite_;
    Rect viewport_;
    bool keepMatrix_ = false;
    bool outerVisibilityTest_ = true;
};

}  // namespace engine
