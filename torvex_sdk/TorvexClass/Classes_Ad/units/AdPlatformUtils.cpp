#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"

#include <utility>
#include <vector>

#include "engine/java/JavaCall.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/PreloadLimiter.h"

namespace ad {
namespace {

using Arguments = std::vector<engine::java::Value>;

constexpr const char* adLayer = "com/facebook/appevents/a/AdUtils";

void call(const char* method, const Arguments& arguments = {}) {
    engine::java::callVoid(adLayer, method, arguments);
}

void callLater(const char* method, Arguments arguments) {
    PreloadLimiter::getInstance()->addTask(
        [method, arguments = std::move(arguments)] { call(method, arguments); });
}

}  // namespace

void AdPlatformUtils::initPlatformAdapters(int platform, const std::string& appId) {
    call("initPlatformAdapters", {platform, appId});
}

void AdPlatformUtils::initPlatformAdapters(int platform, const std::string& appId, const std::string& extra) {
    call("initPlatformAdapters", {platform, appId, extra});
}

// ---- Ad units

void AdPlatformUtils::init(const std::string& adKey, AdType type) {
    // The second text is the unit's id, which is the same as its key.
    call("init", {adKey, adKey, static_cast<int>(type)});
}

void AdPlatformUtils::preload(const std::string& adKey) {
    callLater("preload", {adKey});
}

void AdPlatformUtils::preload(const std::string& adKey, const std::string& extra) {
    callLater("preload", {adKey, extra});
}

void AdPlatformUtils::show(const std::string& adKey) {
    call("show", {adKey});
}

void AdPlatformUtils::visibleShowBanner(const std::string& adKey) {
    call("showBanner", {adKey});
}

void AdPlatformUtils::visibleHideBanner(const std::string& adKey) {
    call("hideBanner", {adKey});
}

// ---- Bidders

void AdPlatformUtils::bidQueryPrice(const std::string& adKey) {
    callLater("bidQueryPrice", {adKey});
}

void AdPlatformUtils::bidNotifyWin(const std::string& adKey, float price) {
    call("bidNotifyWin", {adKey, price});
}

void AdPlatformUtils::bidNotifyLoss(const std::string& adKey, float price) {
    call("bidNotifyLoss", {adKey, price});
}

void AdPlatformUtils::notifyAddRequestTiming(const std::string& adKey, AdShowType showType) {
    call("notifyAddRequestTiming", {adKey, static_cast<int>(showType)});
}

void AdPlatformUtils::destructCallback(const std::string& adKey) {
    call("destructCallback", {adKey});
}

// ---- Consent and settings

void AdPlatformUtils::initGDPRCMP(const std::string& rulesetId) {
    call("nativeInitGDPRCMP", {rulesetId});
}

void AdPlatformUtils::autoShowPrivacyBanner(bool needed) {
    if (needed)
        call("nativeAutoShowGDPR");
    else
        AdConfig::updateGDPRConsentCallBack();
}

void AdPlatformUtils::manualShowGDPRBanner() {
    call("nativeManualShowGDPR");
}

void AdPlatformUtils::setMuteAd(bool mute) {
    call("setMuteAd", {mute});
}

void AdPlatformUtils::setDebugMode(bool on) {
    call("setDebugMode", {on});
}

bool AdPlatformUtils::release(const std::string& adKey) {
    return engine::java::callBool(adLayer, "release", {adKey});
}

void AdPlatformUtils::showWithAlpha(const std::string& adKey, float alpha) {
    call("showWithAlpha", {adKey, alpha});
}

void AdPlatformUtils::nativeAdShow(const std::string& adKey) {
    call("nativeAdShow", {adKey});
}

void AdPlatformUtils::nativeAdClicked(const std::string& adKey) {
    call("nativeAdClicked", {adKey});
}

void AdPlatformUtils::nativeAdClosed(const std::string& adKey) {
    call("nativeAdClosed", {adKey});
}

void AdPlatformUtils::nativeAdChoiceClicked(const std::string& adKey) {
    call("nativeAdChoiceClicked", {adKey});
}

std::string AdPlatformUtils::getNativeAdContent(const std::string& adKey) {
    return engine::java::callString(adLayer, "getNativeAdContent", {adKey});
}

std::string AdPlatformUtils::getFacebookAdCacheDir() {
    return engine::java::callString(adLayer, "getFacebookAdCacheDir");
}

}  // namespace ad
