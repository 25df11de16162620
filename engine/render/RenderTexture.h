#pragma once

#include <memory>
#include <vector>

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

    /// What is visited until end() goes into the texture, its lower left corner at the world's origin. Nests.
    /// The drawing itself happens when the renderer's queue is executed; clipping that is open around it does
    /// not reach it.
    void begin();
    void beginWithClear(const Color4F& color, float depth = 1);
    void end();

    Texture* getTexture() const { return texture_.get(); }
    Sprite* getSprite() const { return sprite_.get(); }
    /// The content as it is after the last drawn frame, top row first, premultiplied. Owned by the release
    /// pool.
    Image* newImage();

    /// The texture is empty after that.
    void recreate() override;

protected:
    RenderTexture();
    ~RenderTexture() override;

private:
    struct Pass;

    Pass* addPass();
    void open(Pass* pass);
    void close(Pass* pass);
    bool createFrameBuffer();

    RefPtr<Texture> texture_;
    RefPtr<Sprite> sprite_;
    // One for each begin() since the queue was last executed; those are used again.
    std::vector<std::unique_ptr<Pass>> passes_;
    Pass* current_ = nullptr;
    bool withDepthStencil_ = false;
    uint32_t frameBuffer_ = 0;
    uint32_t depthStencilBuffer_ = 0;
};

}  // namespace engine
