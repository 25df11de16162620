/*
 * Shows a full-screen ad from a scene file and sees it through to its end. Show() puts the layer
 * that Layer() has read on the running scene. The close button and, after a delay, the back key
 * lead to beginToClose(), which plays the closing sequence if the scene has one. close() then
 * removes the layer and tells OrvAdLayerController that the ad is over.
 */
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvInterstitialAdLayer.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "engine/events/Event.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexTableViewLayer.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

constexpr int zOrder = 999999;
constexpr const char* sceneFile = "OrvInterstitialAd.ccbi";
constexpr const char* closeSequence = "close";

// The player can leave every ad, whatever its scene is like.
constexpr float secondsUntilBackKeyCloses = 5;
constexpr float longestClosingSeconds = 2;

// The pointer is weak, so it turns null when the layer is destroyed, and close() does not have to
// reset it.
engine::WeakPtr<OrvInterstitialAdLayer> currentLayer;

/// Scales a node so that it either covers the window or just fits into it.
void scaleToWindow(engine::Node* node, bool cover) {
    const engine::Size size = node ? node->getContentSize() : engine::Size();
    // A missing node, or one without a size, is left alone, as there is nothing to divide by.
    if (size.width <= 0 || size.height <= 0)
        return;
    engine::Size window = engine::Director::getInstance()->getWinSize();
    if (cover) {
        // The scene stands in the safe area, whose middle is not the window's if there is a camera at one
        // edge.
        const engine::Rect safeArea = engine::Director::getInstance()->getView()->getSafeAreaRect();
        // The sum of the edges minus the width is twice the distance between the two middles. In a
        // window 2000 wide with a safe area from 100 to 2000, the middle of the area is 1050 and
        // the addition is 100. A node 2100 wide around 1050 then reaches from 0 to 2100 and leaves
        // no gap at the left.
        window.width += std::abs(safeArea.minX() + safeArea.maxX() - window.width);
        window.height += std::abs(safeArea.minY() + safeArea.maxY() - window.height);
    }
    const float horizontal = window.width / size.width;
    const float vertical = window.height / size.height;
    // For a node of 500 x 500 and a window of 1000 x 2000 the factors are 2 and 4. Covering takes
    // 4 and lets the sides stick out, fitting takes 2 and leaves space above and below.
    node->setScale(cover ? std::max(horizontal, vertical) : std::min(horizontal, vertical));
}

}  // namespace

OrvInterstitialAdLayer::OrvInterstitialAdLayer()
    : AdScene{"btnClose", "btnDownload", "layerWrapper", "nodeTableView", "ndBg"} {}

OrvInterstitialAdLayer* OrvInterstitialAdLayer::create() {
    return engine::create<OrvInterstitialAdLayer>();
}

OrvInterstitialAdLayer* OrvInterstitialAdLayer::Layer() {
    auto* const layer = dynamic_cast<OrvInterstitialAdLayer*>(
        readAdScene(sceneFile, "OrvInterstitialAd", engine::adopt(new OrvInterstitialAdLayerLoader())));
    if (!layer)
        return nullptr;
    // The flag was set while the scene was being read, when the reader asked for the callback
    // "onCloseClick".
    if (!layer->hasCloseButton_) {
        torvex::sdkLog().error("house ads: {} has no button that closes it",
                               engine::FileUtils::getInstance()->fullPathForFilename(sceneFile));
        return nullptr;
    }
    // The ad counts as shown from here on, before it is on the scene. If Show() then finds no
    // running scene, it returns false and the controller ends the ad.
    OrvAdLayerController::getInstance()->showInterstitial();
    return layer;
}

bool OrvInterstitialAdLayer::Show() {
    // This bypasses close(), so the controller is not told of an end when one ad merely takes the
    // place of another.
    if (currentLayer)
        currentLayer->removeFromParent();
    OrvInterstitialAdLayer* const layer = Layer();
    currentLayer = layer;
    engine::Scene* const scene = engine::Director::getInstance()->getRunningScene();
    if (!layer || !scene)
        return false;
    scene->addChild(layer, zOrder);
    return true;
}

void OrvInterstitialAdLayer::onNodeLoaded(engine::Node* root, lumora::NodeLoader* loader) {
    AdScene::onNodeLoaded(root, loader);
    TorvexTool::getInstance()->swallowTouches(this);
    engine::Node* const frame = member("nodeTableView");
    // The strip is optional. Without a frame for it, or if its scene cannot be read, the ad opens
    // without one.
    TorvexTableViewLayer* const strip = frame ? TorvexTableViewLayer::Layer() : nullptr;
    if (strip)
        frame->addChild(strip);
}

void OrvInterstitialAdLayer::onEnter() {
    engine::Layer::onEnter();
    playFirstSequence(this);
    scaleToWindow(member("ndBg"), true);
    scaleToWindow(member("layerWrapper"), false);
    setKeyboardEnabled(true);
    scheduleOnce([this](float) { mayLeaveByKey_ = true; }, secondsUntilBackKeyCloses, "mayLeaveByKey");
}

void OrvInterstitialAdLayer::onExit() {
    engine::Layer::onExit();
    // This belongs here and not in close(), because a layer that Show() replaces leaves the scene
    // without close().
    ad::AdUtils::shared()->getHouseAd().onReturn();
    ad::AdUtils::shared()->setAdShowing(false);
}

void OrvInterstitialAdLayer::onKeyReleased(int keyCode, engine::Event* event) {
    // Both keys are stopped from the start, even while the back key cannot close the ad yet.
    if (keyCode == engine::KeyCode::back || keyCode == engine::KeyCode::menu)
        event->stopPropagation();
    if (keyCode == engine::KeyCode::back && mayLeaveByKey_)
        beginToClose();
}

lumora::ControlSelector OrvInterstitialAdLayer::onResolveORVCCControlSelector(engine::RefCounted*,
                                                                              const char* name) {
    using Self = OrvInterstitialAdLayer;
    const std::string_view callback = name;
    if (callback == "onDownloadClick")
        return static_cast<lumora::ControlSelector>(&Self::onDownloadClick);
    if (callback == "onCloseClick") {
        hasCloseButton_ = true;
        return static_cast<lumora::ControlSelector>(&Self::onCloseClick);
    }
    if (callback == "onUrlClick")
        return static_cast<lumora::ControlSelector>(&Self::onUrlClick);
    return nullptr;
}

void OrvInterstitialAdLayer::onDownloadClick(engine::RefCounted*, int) {
    OrvAdLayerController::getInstance()->clickInterstitial();
}

void OrvInterstitialAdLayer::onUrlClick(engine::RefCounted*, int) {
    TorvexTool::getInstance()->openTorvexCpiUrl();
}

void OrvInterstitialAdLayer::onCloseClick(engine::RefCounted*, int) {
    beginToClose();
}

void OrvInterstitialAdLayer::beginToClose() {
    // The button and the back key may both ask for the end. exchange() returns the old value, so
    // only the first call goes on.
    if (std::exchange(isClosing_, true))
        return;
    if (auto* const button = member<engine::Control>("btnClose"))
        button->setEnabled(false);
    lumora::ORVAnimationManager* const player = lumora::ORVAnimationManager::fromNode(this);
    // Without a closing sequence there is no end of one to wait for, so the ad closes at once.
    if (!player || !player->getSequence(player->getSequenceId(closeSequence)))
        return close();
    // Closing must not depend on the animation alone: if its end is not reported within 2 seconds,
    // this timer closes the ad.
    scheduleOnce([this](float) { close(); }, longestClosingSeconds, "close");
    player->runAnimationsForSequenceNamed(closeSequence);
}

void OrvInterstitialAdLayer::completedAnimationSequenceNamed(const char* name, int, int) {
    // The ends of other sequences, such as the one played on entering, are reported here too and
    // must not close the ad.
    if (std::string_view(name) == closeSequence)
        close();
}

void OrvInterstitialAdLayer::close() {
    // Removal may drop the last other reference to this layer, so this one keeps it alive until
    // the method returns.
    const engine::RefPtr<engine::Node> self = this;
    removeFromParent();
    TorvexPlatform::setCanShowAdXall();
    // The layer is off the scene by now, since the controller unloads the ad's pictures and may
    // let the next ad open.
    OrvAdLayerController::getInstance()->closeInterstitial();
}
