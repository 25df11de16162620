/*
 * Redirects the drawing of a node's children into a texture while an effect is enabled, and then
 * queues that texture for each enabled effect. update() advances the effects and drops them all
 * once none is enabled; visit() chooses between plain drawing and capturing. An effect that ends
 * reports it through an event, which only switches it off, so the list is emptied later, in
 * update(). Nothing is captured until one of the initWithSize() methods has made the grabber.
 */
#include "Classes/effects/visual/shaders/CaptureNode.h"

#include <algorithm>
#include <cmath>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/render/Grabber.h"
#include "engine/render/Renderer.h"
#include "engine/texture/Texture.h"

using engine::Director;
using engine::Mat4;
using engine::Renderer;
using engine::Size;

namespace {

/// Returns the size of the visible area in pixels of the window.
Size getVisiblePixels(const engine::View& view) {
    const Size visible = view.getVisibleSize();
    return {std::round(visible.width * view.getScaleX()), std::round(visible.height * view.getScaleY())};
}

}  // namespace

CaptureNode::CaptureNode() {
    // The event reaches this node for effects of other holders too. That changes nothing for them,
    // as exitEffect() has already switched the effect off.
    Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        EVENT_EFFECTNODE_EXIT, this, [](engine::EventCustom* event) {
            if (auto* const effect = event->getUserData<EffectNode>())
                effect->setEffectEnable(false);
        });
    scheduleUpdate();
}

CaptureNode::~CaptureNode() = default;

CaptureNode* CaptureNode::create() {
    auto* const node = new CaptureNode();
    return engine::poolIfInitialised(node, node->init());
}

bool CaptureNode::initWithSize() {
    const engine::View* const view = Director::getInstance()->getView();
    if (!view)
        return false;
    // With one texel for each pixel, the picture stays as sharp as it was when an effect begins.
    const Size pixels = getVisiblePixels(*view);
    const auto texture = engine::adopt(new engine::Texture());
    return texture->initWithData(nullptr, static_cast<int>(pixels.width), static_cast<int>(pixels.height),
                                 view->getVisibleSize()) &&
           initWithSize(texture.get());
}

bool CaptureNode::initWithSize(engine::Texture* texture) {
    grabber_ = engine::Grabber::create(texture, true);
    return grabber_ != nullptr;
}

void CaptureNode::setTarget(Node* target) {
    // Without this reference, removing the target from its parent could destroy it before
    // addChild() takes it over. The target must not be null. If it has no parent, this node isn't
    // added anywhere, and the caller has to do that.
    const engine::RefPtr<Node> alive(target);
    if (Node* const parent = target->getParent()) {
        parent->addChild(this);
        parent->removeChild(target, false);
    }
    addChild(target);
}

void CaptureNode::addChildEffect(EffectNode* effect) {
    if (effect)
        effects_.pushBack(effect);
}

void CaptureNode::removeEffect(EffectNode* effect) {
    effects_.eraseObject(effect);
}

void CaptureNode::set2DProjection() {
    Director* const director = Director::getInstance();
    const engine::View* const view = director->getView();
    if (!view)
        return;
    const Size pixels = getVisiblePixels(*view);
    // Replaces the top of the projection stack, so its depth stays the same and no later pop is
    // needed for this call.
    director->popProjection();
    director->pushProjection(Mat4::orthographic(0, pixels.width, 0, pixels.height, -1, 1));
    director->loadMatrix(Mat4::identity);
}

bool CaptureNode::hasEnabledEffect() const {
    return std::any_of(effects_.begin(), effects_.end(),
                       [](const EffectNode* effect) { return effect->isEffectEnable(); });
}

void CaptureNode::update(float dt) {
    EffectNode::updateAll(effects_, dt);
    // Checked after the updates, so effects that end in this frame are released in it. An effect
    // that was only switched off goes too if no other is enabled, and has to be added again to be
    // shown.
    if (!hasEnabledEffect())
        effects_.clear();
}

void CaptureNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    if (!visible_ || !grabber_ || !hasEnabledEffect()) {
        Node::visit(renderer, parentTransform, flags);
        return;
    }
    capture(renderer, parentTransform, flags);
    // The children are already in the texture and not on the screen, so without this they would be
    // missing for one frame.
    if (effects_.empty())
        drawCapture();
    // Each effect gets the same captured picture, not the result of the one before it.
    for (EffectNode* effect : effects_) {
        if (effect->isEffectEnable())
            onChilrenEffectDraw(effect);
    }
}

void CaptureNode::capture(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    grabber_->begin({{}, grabber_->getTexture()->getContentSizeInPixels()},
                    Director::getInstance()->getVisibleSize());
    // Clears to transparent, so that with the premultiplied blending in drawPicture() whatever
    // lies behind this node still shows where the children draw nothing.
    renderer->clear({0, 0, 0, 0});
    Node::visit(renderer, parentTransform, flags);
    grabber_->end();
}

void CaptureNode::onChilrenEffectDraw(EffectNode* effect) {
    // The uniforms have to be current before the picture is queued with this effect's program
    // state.
    effect->setupUniforms();
    drawPicture(effect->getGLProgramState());
}

void CaptureNode::drawCapture() {
    drawPicture(nullptr);
}

void CaptureNode::drawPicture(engine::GLProgramState* programState) {
    // The texture shows the whole screen, so this node's own transform is already in it.
    Director* const director = Director::getInstance();
    director->getRenderer()->addTexturedRect(
        getGlobalZOrder(), grabber_->getTexture(), programState, engine::BlendFunc::premultiplied,
        EffectNode::capturedPicture(director->getVisibleSize()), Mat4::identity);
}
