/*
 * Renders its children into an offscreen texture on request and stays invisible in the normal
 * traversal of the scene. The texture is kept between calls and replaced when the content size
 * changes.
 */
#include "engine_ext/clipping/MatteRenderNode.h"

#include <cmath>

#include "engine/app/Director.h"
#include "engine/sprite/RenderTexture.h"

namespace {

int toPixels(float length) {
    // Larger than any driver supports, but small enough to convert to an int.
    constexpr float tooLong = 1 << 20;
    // fmin() returns the other operand for NaN, so the conversion gets a number in range even
    // then. A length of -100.7 becomes 100.
    return static_cast<int>(std::fmin(std::abs(length), tooLong));
}

}  // namespace

MatteRenderNode* MatteRenderNode::create() {
    return engine::create<MatteRenderNode>();
}

MatteRenderNode::~MatteRenderNode() = default;

bool MatteRenderNode::init() {
    setIgnoreAnchorPointForPosition(false);
    return Node::init();
}

engine::Texture* MatteRenderNode::renderTexture() {
    if (contentSize_ != targetSize_) {
        // Stored before the creation, so a size that failed is not tried again until it changes.
        targetSize_ = contentSize_;
        // Clipping nodes among the children need a stencil buffer.
        target_ =
            engine::RenderTexture::create(toPixels(contentSize_.width), toPixels(contentSize_.height), true);
    }
    if (!target_)
        return nullptr;

    engine::Director* const director = engine::Director::getInstance();
    target_->beginWithClear({0, 0, 0, 0});
    // Calls the base class explicitly, because this class's own visit() draws nothing.
    Node::visit(director->getRenderer(), director->getMatrix(), 0);
    target_->end();
    return target_->getTexture();
}

void MatteRenderNode::visit(engine::Renderer*, const engine::Mat4&, uint32_t) {}
