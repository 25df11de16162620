#pragma once

#include <cstdint>

#include "engine/app/View.h"
#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/render/ContextResource.h"

namespace engine {

class Image;
class Texture;

/// Redirects drawing into a texture, which is stored bottom row first. It leaves the matrices alone.
class Grabber : public RefCounted, public ContextResource {
public:
    /// Retains `texture` and makes it transparent. Clipping nodes need `withDepthStencil`. Returns null if
    /// the texture is null or the driver cannot draw into it.
    static Grabber* create(Texture* texture, bool withDepthStencil);
    bool init(Texture* texture, bool withDepthStencil);

    /// Starts drawing into the texture: nodes that are visited from now on are in it when end() returns.
    /// `viewport` is in the texture's pixels, and `shown` is the size in points of what the projection shows
    /// there. Different grabbers can be nested, and any enclosing clipping is suspended.
    void begin(const Rect& viewport, const Size& shown);
    void end();
    bool isOpen() const { return open_; }

    Texture* getTexture() const { return texture_.get(); }
    /// Returns a premultiplied copy of the texture. The release pool owns the image.
    Image* newImage();
    /// Returns an opaque copy of what has been drawn in the current viewport. The release pool owns the
    /// image.
    static Image* newViewportImage();

    /// Handles a context loss. The texture's content is not restored.
    void recreate() override;

protected:
    ~Grabber() override;

private:
    /// The state that begin() saves and end() restores.
    struct Outside {
        int frameBuffer = 0;
        int viewport[4] = {};
        bool scissor = false;
        int scissorBox[4] = {};
        View::Mapping scissorMapping;
        int stencil = 0;
    };

    bool createFrameBuffer();
    void saveOutside(const View::Mapping& scissorMapping);
    void restoreOutside();

    RefPtr<Texture> texture_;
    Outside outside_;
    bool open_ = false;
    bool withDepthStencil_ = false;
    uint32_t frameBuffer_ = 0;
    uint32_t depthStencilBuffer_ = 0;
};

}  // namespace engine
