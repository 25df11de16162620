/*
 * Draws a layer's children into a texture, passes that picture through the enabled effects in the
 * order of the list, and shows the outcome. visit() fills result_, applyEffects() redraws it once
 * for each effect, and show() puts it on the screen. An effect stays in the list until
 * removeEffect() is called, either directly or by the exit event that init() listens for. Both
 * textures come from setContentSize(), and without them visit() draws the layer plainly.
 */
#include "Classes/effects/visual/shaders/LayerEffect.h"

#include "engine/app/Director.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/RenderTexture.h"
#include "engine/sprite/Sprite.h"

using engine::Director;
using engine::Mat4;
using engine::Node;
using engine::Renderer;
using engine::RenderTexture;
using engine::Size;

namespace {

constexpr int withoutEffectTag = 8296;

/// Returns a texture that takes the lower left part of the screen at one pixel for each point, or null.
RenderTexture* createScreenPart(const Size& size) {
    // The casts drop fractions, so a width of 100.7 points gives 100 pixels.
    RenderTexture* const texture =
        RenderTexture::create(static_cast<int>(size.width), static_cast<int>(size.height), true);
    if (!texture)
        return nullptr;
    texture->setKeepMatrix(true);
    texture->setVirtualViewport({}, {{}, size}, {{}, Director::getInstance()->getWinSizeInPixels()});
    texture->getSprite()->setAnchorPoint({});
    return texture;
}

// The children were already drawn with their full transform, so the picture is placed with none of
// its own.
void show(const RenderTexture& texture, Renderer* renderer) {
    texture.getSprite()->visit(renderer, Mat4::identity, 0);
}

}  // namespace

LayerEffect::LayerEffect() = default;
LayerEffect::~LayerEffect() = default;

LayerEffect* LayerEffect::create() {
    auto* const layer = new LayerEffect();
    return engine::poolIfInitialised(layer, layer->init());
}

bool LayerEffect::init() {
    if (!QCoreLayer::init())
        return false;
    setDefaultProgram();
    scheduleUpdate();
    Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        EVENT_EFFECTNODE_EXIT, this,
        [this](engine::EventCustom* event) { removeEffect(event->getUserData<EffectNode>()); });
    return true;
}

void LayerEffect::setDefaultProgram() {
    setGLProgramState(
        engine::GLProgramState::getOrCreateWithGLProgramName(engine::GLProgram::positionTextureColor));
}

void LayerEffect::addChildEffect(EffectNode* effect) {
    if (effect)
        effects_.pushBack(effect);
}

void LayerEffect::removeEffect(EffectNode* effect) {
    effects_.eraseObject(effect);
}

void LayerEffect::addChildWithoutEffect(Node* child) {
    child->setTag(withoutEffectTag);
    addChild(child);
}

void LayerEffect::setColor(engine::Color3B color) {
    clearColor_ = toColor4F(toColor4B(color));
}

void LayerEffect::setContentSize(const Size& size) {
    QCoreLayer::setContentSize(size);
    result_ = createScreenPart(size);
    source_ = createScreenPart(size);
}

void LayerEffect::update(float dt) {
    QCoreLayer::update(dt);
    if (frames_++ % 2 == 0)
        EffectNode::updateAll(effects_, dt);
}

void LayerEffect::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    // The list counts here, not whether its effects are enabled: with one disabled effect, the
    // children still go through the texture.
    if (!visible_ || effects_.empty() || !result_ || !source_) {
        QCoreLayer::visit(renderer, parentTransform, flags);
        return;
    }
    const Mat4 transform = parentTransform * getNodeToParentTransform();
    // The base class's visit is not called on this path, so the drawing order has to be brought up
    // to date here.
    sortAllChildren();
    // Looping over a copy keeps the loop valid if a child's visit changes children_.
    const engine::RefVector<Node> children = children_;
    const auto visitThose = [&](bool withoutEffect) {
        for (Node* child : children) {
            if ((child->getTag() == withoutEffectTag) == withoutEffect)
                child->visit(renderer, transform, flags);
        }
    };

    // Drawn before result_ is begun, so these children reach the screen directly and stay out of
    // the picture.
    visitThose(true);
    result_->beginWithClear(clearColor_);
    visitThose(false);
    result_->end();
    applyEffects(renderer);
    show(*result_, renderer);
}

void LayerEffect::applyEffects(Renderer* renderer) {
    for (EffectNode* effect : effects_) {
        if (!effect->isEffectEnable())
            continue;
        // An effect cannot read the texture it draws into, hence the copy. With effects A and B,
        // result_ holds the children, then A's output, then B's output made from A's.
        source_->beginWithClear({0, 0, 0, 0});
        show(*result_, renderer);
        source_->end();

        // Without this clear, the effect's output would be blended over the picture of the step
        // before.
        result_->beginWithClear(clearColor_);
        onChilrenEffectDraw(effect);
        result_->end();
    }
}

void LayerEffect::onChilrenEffectDraw(EffectNode* effect) {
    effect->setupUniforms();
    Director::getInstance()->getRenderer()->addTexturedRect(
        getGlobalZOrder(), source_->getTexture(), effect->getGLProgramState(),
        engine::BlendFunc::premultiplied, EffectNode::capturedPicture(source_->getSprite()->getContentSize()),
        Mat4::identity);
}
