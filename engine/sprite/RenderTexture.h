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

/// A picture that nodes are drawn into. The first row of its texture is the LOWEST row of the picture; the
/// object's own sprite shows it upright, centred on its position.
class RenderTexture : public Node, public ContextResource {
public:
    /// Whole pixels, RGBA8888, transparent at first. Null when the size is not above 0 or too large.
    static RenderTexture* create(int width, int height, bool withDepthStencil = false);
    bool init(int width, int height, bool withDepthStencil);
    using Node::init;

    /// What is visited until end() goes into the texture, its lower left corner at the world's origin, and is
    /// there when end() returns. Nests. Clipping that is open around it does not reach it.
    /// A node that waits in the renderer's queue already would change its place there as well: call
    /// Renderer::render() before.
    void begin();
    void beginWithClear(const Color4F& color, float depth = 1);
    void end();

    Texture* getTexture() const { return texture_.get(); }
    Sprite* getSprite() const { return sprite_.get(); }
    /// The content, top row first, premultiplied. Owned by the release pool.
    Image* newImage();

    /// The texture is empty after that.
    void recreate() override;

protected:
    RenderTexture();
    ~RenderTexture() override;

private:
    /// What begin() changes and end() restores.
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
