#pragma once

#include "engine/app/View.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Color.h"
#include "engine/render/ContextResource.h"
#include "engine/scene/Node.h"

namespace engine {

class Image;
class Sprite;
class Texture;

/// A texture that nodes can be drawn into. The texture is stored bottom row first; the node's own sprite
/// shows it upright, centred on the node's position.
class RenderTexture : public Node, public ContextResource {
public:
    /// Creates a transparent RGBA8888 texture of this size in pixels. Returns null if the size is not
    /// positive or is too large.
    static RenderTexture* create(int width, int height, bool withDepthStencil = false);
    bool init(int width, int height, bool withDepthStencil);
    using Node::init;

    /// Starts drawing into the texture, whose lower left corner is at the world origin. Nodes that are
    /// visited from now on are in the texture when end() returns. Different render textures can be nested,
    /// and any enclosing clipping is suspended. If a node to be visited is already in the renderer's queue,
    /// call Renderer::render() first, or its queued command will move as well.
    void begin();
    void beginWithClear(const Color4F& color, float depth = 1);
    void end();

    Texture* getTexture() const { return texture_.get(); }
    Sprite* getSprite() const { return sprite_.get(); }
    /// Returns a premultiplied copy of the content, top row first. The release pool owns the image.
    Image* newImage();

    /// Handles a context loss. The texture's content is not restored.
    void recreate() override;

protected:
    RenderTexture();
    ~RenderTexture() override;

private:
    /// The state that begin() saves and end() restores.
    struct Outside {
        bool visibilityTest = true;
        int frameBuffer = 0;
        int viewport[4] = {};
        bool scissor = false;
        int scissorBox[4] = {};
        View::Mapping scissorMapping;
        int stencil = 0;
    };

    bool createFrameBuffer();
    void saveOutside();
    void restoreOutside();

    RefPtr<Texture> texture_;
    RefPtr<Sprite> sprite_;
    Outside outside_;
    bool open_ = false;
    bool withDepthStencil_ = false;
    uint32_t frameBuffer_ = 0;
    uint32_t depthStencilBuffer_ = 0;
};

}  // namespace engine
