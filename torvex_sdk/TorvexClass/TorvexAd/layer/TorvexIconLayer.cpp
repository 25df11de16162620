/*
 * Reads an icon's scene and fits the icon into a frame that the caller provides. Layer() derives
 * the type name of the scene's root from the file's name, so the two must agree. toParentLayer()
 * hangs the icon in a clipping node as large as the frame.
 */
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexIconLayer.h"

#include "engine/base/RefPtr.h"
#include "engine/sprite/ClippingNode.h"
#include "engine/sprite/LayerColor.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

TorvexIconLayer* TorvexIconLayer::create() {
    return engine::create<TorvexIconLayer>();
}

TorvexIconLayer* TorvexIconLayer::Layer(const std::string& ccbiPath) {
    const TorvexTool& tool = *TorvexTool::getInstance();
    const std::string className = tool.getFileNameNoSuffix(tool.getFileNameForPath(ccbiPath));
    return dynamic_cast<TorvexIconLayer*>(
        readAdScene(ccbiPath, className, engine::adopt(new TorvexIconLayerLoader())));
}

void TorvexIconLayer::toParentLayer(engine::Node* parent) {
    const engine::Size frame = parent->getContentSize();
    auto* const stencil = engine::LayerColor::create(engine::Color4B(), frame.width, frame.height);
    auto* const clipping = engine::ClippingNode::create(stencil);
    clipping->setContentSize(frame);
    parent->addChild(clipping);

    // An icon 200 wide gets the scale 0.5 in a frame 100 wide. The height follows the same factor,
    // and the clipping node cuts off what is too tall. An icon without a width keeps its scale.
    if (getContentSize().width > 0)
        setScale(frame.width / getContentSize().width);
    setIgnoreAnchorPointForPosition(false);
    setAnchorPoint({0.5f, 0.5f});
    setPosition(frame.width / 2, frame.height / 2);
    clipping->addChild(this);
}

void TorvexIconLayer::onEnter() {
    Node::onEnter();
    if (lumora::ORVAnimationManager* const player = lumora::ORVAnimationManager::fromNode(this))
        player->runAnimationsForSequenceNamed("open");
}
