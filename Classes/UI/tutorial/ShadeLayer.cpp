/*
 * Keeps a screen-sized render texture as a child of the layer, which setHighlightRect() repaints
 * from scratch on each call: it fills the texture with the shade and then wipes the rectangles
 * clear.
 */
#include "Classes/UI/tutorial/ShadeLayer.h"

#include "engine/app/Director.h"
#include "engine/render/Gl.h"
#include "engine/sprite/LayerColor.h"

namespace {

constexpr int maskZOrder = 10000;
constexpr engine::Color4F shade{0, 0, 0, 0.8f};

}  // namespace

bool ShadeLayer::init() {
    const engine::Size size = engine::Director::getInstance()->getVisibleSize();
    mask_ = engine::RenderTexture::create(static_cast<int>(size.width), static_cast<int>(size.height));
    if (!mask_ || !Layer::init())
        return false;
    mask_->setPosition({size.width / 2, size.height / 2});
    addChild(mask_.get(), maskZOrder);
    return true;
}

void ShadeLayer::setHighlightRect(std::initializer_list<engine::Rect> rects) {
    mask_->beginWithClear(shade);
    for (const engine::Rect& rect : rects) {
        auto* hole = engine::LayerColor::create({0, 0, 0, 255}, rect.size.width, rect.size.height);
        hole->setPosition(rect.origin);
        // The source adds nothing, and its alpha of 1 leaves 1 - 1 = 0 of what is there, so the
        // shade's colour and alpha both vanish.
        hole->setBlendFunc({GL_ZERO, GL_ONE_MINUS_SRC_ALPHA});
        hole->visit(engine::Director::getInstance()->getRenderer(), engine::Mat4::identity, 0);
    }
    mask_->end();
}
