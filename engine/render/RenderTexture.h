#pragma once

#include "engine/base/RefPtr.h"
#include "engine/math/Color.h"
#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class Image;
class Sprite;
class Texture;

/// A picture that nodes are drawn into. The first row of its texture is the LOWEST row of the picture; the
/// object's own sprite shows it upright, centred on its position.
class RenderTexture : public Node {
public:
    /// Whole pixels, RGBA8888. Null when the size is not above 0.
    static RenderTexture* create(int width, int height, bool withDepthStencil = false);
    bool init(int width, int height, bool withDepthStencil);
    using Node::init;

    /// What is visited until end() goes into the texture, its lower left corner at the world's origin. Nests.
    void begin();
    void beginWithClear(const Color4F& color, float depth = 1);
    void end();

    Texture* getTexture() const { return texture_.get(); }
    Sprite* getSprite() const { return sprite_.get(); }
    /// The content as it is after the last drawn frame, top row first, premultiplied. Owned by the release
    /// pool.
    Image* newImage();

protected:
    ~RenderTexture() override;

private:
    void onBegin();
    void onEnd();

    RefPtr<Texture> texture_;
    RefPtr<Sprite> sprite_;
    GroupCommand group_;
    CustomCommand beginCommand_;
    CustomCommand endCommand_;
    Color4F clearColor_{0, 0, 0, 0};
    float clearDepth_ = 1;
    bool clears_ = false;
    uint32_t frameBuffer_ = 0;
    uint32_t depthStencilBuffer_ = 0;
    int previousFrameBuffer_ = 0;
    int previousViewport_[4] = {};
};

}  // namespace engine
