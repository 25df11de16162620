/*
 * Starts the ads, hands out a front end for each show type, and keeps the game, its music and the
 * banner in step with full-screen ads. Consent, a switch to on and the arrival of the remote
 * configuration all lead to init(), which goes through at most once and ends in readConfig(). That
 * starts the networks first, then the front ends, and its result decides whether later steps such
 * as reloadModel() do anything. Leaving and coming back work as a pair: onPause() sets a state in
 * AdConditionGameResume that onEnterForeground() consumes before it schedules an interstitial.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexServerConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

// Read once, when shared() creates the facade, and written only by a switch that is asked to
// persist. Renaming it would lose the player's stored choice.
constexpr const char* enabledKey = "adutils_isase_2938";
constexpr const char* lowestConfigVersion = "10.0.0";

/// How long the first launch waits for the remote configuration.
constexpr float remoteConfigTime = 15;
constexpr float resumeShowDelay = 0.3F;
/// If the player has left again in the meantime, the interstitial is not shown at the next return.
constexpr int64_t resumeShowSeconds = 4;
constexpr float unknownPrice = -1;

// Not owned. While it is set, shared() still creates the real facade on its first call, but
// returns this one.
AdUtils* replacement = nullptr;

/// Returns whether the object has the member. If not, a dialog with the message ends the app.
bool require(const Json& object, const char* name, const char* message) {
    // A member that is present but null counts as missing.
    const bool found = !jsonAt(object, name).is_null();
    TXASSERT(found, message, AssertLevel::Fatal);
    return found;
}

/// Starts the networks in `platforms`.
void initPlatformAppId(const SettingsNode& platforms) {
    constexpr int facebook = 9;
    for (const SettingsNode& entry : platforms.elements()) {
        const int platform = entry.getInt("p");
        const std::string appId = entry.getString("aid");
        const std::string extra = entry.getString("extra");
        // An empty string still counts as a string and is passed on. Only a missing `extra`, or
        // one of another kind, selects the shorter call.
        if (entry.at("extra").json().is_string())
            AdPlatformUtils::initPlatformAdapters(platform, appId, extra);
        else
            AdPlatformUtils::initPlatformAdapters(platform, appId);
        // Such an entry starts its adapter like the others and also leaves its id in AdConfig. If
        // there are several, the last one wins.
        if (platform == facebook)
            AdConfig::_facebookAppId = appId;
    }
}

/// Cuts the first number off a version, and returns it.
long takeNumber(std::string_view& version) {
    // Without a dot, find() returns npos, and min() turns that into the whole rest. From "10.2"
    // the first call returns 10 and leaves "2", the second returns 2 and leaves nothing.
    const size_t dot = std::min(version.find('.'), version.size());
    // The copy supplies the terminating null that strtol() needs and a view lacks. Text without
    // leading digits, and an empty rest, give 0.
    const long number = std::strtol(std::string(version.substr(0, dot)).c_str(), nullptr, 10);
    // After the last number `dot + 1` lies one past the end, and remove_prefix() must not be given
    // more than the size.
    version.remove_prefix(std::min(dot + 1, version.size()));
    return number;
}

}  // namespace

AdUtils* AdUtils::shared() {
    static AdUtils* const instance = [] {
        auto* const facade = new AdUtils();
        // Without a stored choice the ads are on.
        facade->enabled_ = engine::SettingsStore::getInstance()->getBoolForKey(enabledKey, true);
        return facade;
    }();
    return replacement ? replacement : instance;
}

void AdUtils::replaceShared(AdUtils* facade) {
    replacement = facade;
}

// The choice is made anew at each call, so a pointer that is kept while ads are switched on or off
// goes on naming the former front end.
AdUtilsInterstitial* AdUtils::getInterstitialUtils() {
    return enabled_ ? &interstitials_ : &disabledInterstitials_;
}

AdUtilsVideo* AdUtils::getVideoUtils() {
    return enabled_ ? &videos_ : &disabledVideos_;
}

AdUtilsBanner* AdUtils::getBannerAdUtils() {
    return enabled_ ? &banners_ : &disabledBanners_;
}

// ---- The start

void AdUtils::init() {
    if (!enabled_ || !consentPassed_ || initStarted_ || !TorvexAppConfig::getInstance()->isUseAdSdk())
        return;
    // Set before the wait, so that another call during it, for example from enableAdSystem(),
    // returns above and does not start the ads twice.
    initStarted_ = true;
    // Only a first launch with dynamic configuration waits. Any other start reads the
    // configuration within this call.
    if (TorvexFile::getInstance()->isFirstLaunchGame() && AdConfig::_isDynamic)
        engine::mainScheduler().schedule([this](float) { initAdUitls(); }, this, 0, 0, remoteConfigTime,
                                         false, "adutils_wait_for_fetch");
    else
        initAdUitls();
}

void AdUtils::initAdUitls() {
    AdConfig::reloadAdConfig();
    TorvexServerConfig::getInstance()->reloadConfig();
    AdWorthUtils::getInstance()->refreshOnAdStrategyChanged();
    // This stays false until the front ends have been set up, and also if the configuration is
    // refused. Until then reloadModel() does nothing and a return to the game schedules no
    // interstitial.
    initialized_ = readConfig(TorvexServerConfig::getInstance()->getJsonServerConfig());
}

/// Starts everything that the configuration describes. Returns false if it lacks a part.
bool AdUtils::readConfig(const Json& config) {
    const Json& version = jsonAt(config, "version");
    // The version must be text: a JSON number such as 10 is refused.
    const bool isSupported =
        version.is_string() && compareWithMinVersion(jsonString(version), lowestConfigVersion);
    TXASSERT(isSupported, "ad.json 配置文件version低于最低版本号", AssertLevel::Fatal);
    if (!isSupported)
        return false;

    const Json& ads = jsonAt(config, "ad");
    // Belongs together with dropConfigCache() at the end. The front ends are set up between the
    // two.
    if (AdConfig::_isDynamic)
        StrategyConfigUtils::getInstance()->initConfigFile();
    if (!require(ads, "platform_ids", "没有platform配置"))
        return false;
    const SettingsNode settings(ads, AdConfig::getAdConfigFileName() + "/ad");
    initPlatformAppId(settings.at("platform_ids"));
    // Must come before the banners, because their init() receives the refresh time that
    // readGlobalConfig() sets.
    if (!require(ads, "global", "没有全局配置信息") || !readGlobalConfig(settings.at("global")))
        return false;

    if (!require(ads, "banners", "没有Banner配置"))
        return false;
    banners_.init(AdUtilsReader(AdShowType::banner, jsonAt(ads, "banners")).read(), bannerRefreshSeconds_);
    if (!require(ads, "interstitials", "没有插屏配置"))
        return false;
    interstitials_.init(AdUtilsReader(AdShowType::interstitial, jsonAt(ads, "interstitials")).read());
    if (!require(ads, "videos", "没有奖励视频配置"))
        return false;
    videos_.init(AdUtilsReader(AdShowType::video, jsonAt(ads, "videos")).read());

    AdServerBidPreloader::getInstance()->startRequest();
    if (AdConfig::_isDynamic)
        StrategyConfigUtils::getInstance()->dropConfigCache();
    return true;
}

bool AdUtils::readGlobalConfig(const SettingsNode& global) {
    if (!require(global.json(), "showGap", "没有插屏展示间隔配置") ||
        !require(global.json(), "bci", "没有banner刷新间隔配置"))
        return false;
    interstitialShowGap_ = global.getInt("showGap");
    // A value of 0 or less leaves the default in place, whereas `showGap` above is taken as it is.
    if (const int seconds = global.getInt("bci"); seconds > 0)
        bannerRefreshSeconds_ = seconds;

    struct PreloaderName {
        std::string_view name;
        AdPreloaderType type;
    };
    constexpr PreloaderName names[] = {
        {"serial", AdPreloaderType::serial},
        {"parallel", AdPreloaderType::parallel},
        {"parallel_and_auction_by_admob", AdPreloaderType::parallelAndAuctionByAdmob},
    };
    // If no row has the configured name, the default type stays.
    if (const PreloaderName* const found = global.at("preload_type").lookUp(names, &PreloaderName::name))
        preloaderType_ = found->type;
    return true;
}

// The consent is not stored here and begins as false in each run, so this has to be called in each
// run before ads can start.
void AdUtils::passGDPRCheck() {
    consentPassed_ = true;
    init();
}

void AdUtils::remoteConfigUpdateCompleted() {
    if (!enabled_)
        return;
    if (!initialized_) {
        init();
        return;
    }
    const StrategyConfigUtils* const strategy = StrategyConfigUtils::getInstance();
    // With a current version of 3 and a configured one of 4 the front ends read the model again.
    // With equal versions nothing happens.
    if (AdConfig::_isDynamic && AdConfig::_dyPricingAlgorithm == AdConfig::modelPricing &&
        strategy->getModelCurVersion() < strategy->getModelConfigVersion())
        reloadModel();
}

void AdUtils::reloadModel() {
    if (!initialized_)
        return;
    banners_.reloadModel();
    interstitials_.reloadModel();
    videos_.reloadModel();
    // Comes last, so that the model counts as current only after all three front ends have
    // reloaded it.
    StrategyConfigUtils::getInstance()->updateModelCurVersion();
}

// ---- The switch

void AdUtils::enableAdSystem(bool persist) {
    // Must be set first, since bringBackBanner() and init() both return early while it is false.
    // init() matters here if the ads were off when consent was given.
    enabled_ = true;
    if (persist)
        engine::SettingsStore::getInstance()->setBoolForKey(enabledKey, true);
    bringBackBanner();
    init();
}

void AdUtils::disableAdSystem(bool persist) {
    enabled_ = false;
    if (persist)
        engine::SettingsStore::getInstance()->setBoolForKey(enabledKey, false);
    // This reaches the real banner front end directly. getBannerAdUtils() would already return the
    // disabled one.
    hideBanner();
}

// ---- Leaving the game and coming back

void AdUtils::onPause() {
    if (!enabled_)
        return;
    AdConditionGameResume::shared()->setOnPauseState(true);
    StrategyConfigUtils::onPause();
    event::AdWorthEventDataUtils::getInstance()->onPause();
    banners_.onPause();
    interstitials_.onPause();
    videos_.onPause();
}

void AdUtils::onResume() {
    // Must run before the condition's own onResume(), because it asks isResumeCanShow() for this
    // return.
    onEnterForeground();
    AdConditionGameResume::shared()->onResume();
}

void AdUtils::onEnterForeground() {
    AdConditionGameResume* const condition = AdConditionGameResume::shared();
    const bool canShow = condition->isResumeCanShow();  // This return ends what may forbid it.
    // Ads may have been switched off while one was open, and somebody still waits for its end.
    setAdShowing(false);
    setAdShowingVideo(false);
    if (!enabled_)
        return;
    StrategyConfigUtils::onResume();

    // Only a return that follows onPause() gets past this. The state is cleared at once, so a
    // second call without a new pause schedules nothing.
    if (condition->getOnPauseState()) {
        condition->setOnPauseState(false);
        event::AdWorthEventDataUtils::getInstance()->onResume();
        if (initialized_ && canShow) {
            resumeTime_ = TorvexTool::getInstance()->getCurTimeSec();
            engine::mainScheduler().schedule(&AdUtils::showOnResume, this, 0, 0, resumeShowDelay);
        }
    }
}

void AdUtils::showOnResume(float) {
    // For a return at second 100, a call at second 104 still shows the ad, and one at 105 does
    // not.
    if (TorvexTool::getInstance()->getCurTimeSec() - resumeTime_ > resumeShowSeconds)
        return;
    // Whoever is called may replace the action or the placement.
    const std::string page = onResumePage_;
    // A custom action is called even if ads were switched off during the delay. Without one,
    // getInterstitialUtils() then supplies the disabled front end, which shows nothing.
    if (const auto action = customOnResume_)
        action(page);
    else
        getInterstitialUtils()->show(page, nullptr);
}

// ---- What is open

bool AdUtils::isReturnFromAd() const {
    return interstitials_.getOpenAd().silencesReturn() || videos_.getOpenAd().silencesReturn() ||
           houseAd_.silencesReturn();
}

bool AdUtils::hasOpenAd() const {
    // A house ad whose layer is gone has ended in any case.
    return interstitials_.getOpenAd().isOpen() || videos_.getOpenAd().isOpen() || houseAd_.isOnScreen();
}

void AdUtils::bringBackBanner() {
    if (enabled_ && !houseAd_.coversGame() && !banners_.isBannerVisible())
        banners_._setShow();
}

void AdUtils::pauseGame() {
    // The game may have no delegate. The music is told in either case.
    if (TorvexDelegate* const game = GameContext::getInstance().delegate)
        game->torvexInterstitialAdOpen();
    torvex::OrvMusic::getInstance()->onAdShowStart();
}

void AdUtils::resumeGame() const {
    // When two ads overlap, the end of the first stops here, and the end of the second lets the
    // game go on.
    if (hasOpenAd() || houseAd_.coversGame())
        return;
    if (TorvexDelegate* const game = GameContext::getInstance().delegate)
        game->torvexInterstitialAdClose();
    torvex::OrvMusic::getInstance()->onAdShowClosed();
}

void AdUtils::onLevelStart() {
    // The maker's own ads are layers of the game, and a level may start below them.
    if (!houseAd_.coversGame()) {
        // The front ends must hear of the level first: they may give up ads whose end was never
        // reported, and hasOpenAd() below depends on that.
        interstitials_.onLevelStart();
        videos_.onLevelStart();
        if (!hasOpenAd()) {
            appOpenAdsShowing_ = false;
            bringBackBanner();
        }
    }
    // Runs below a house ad too. While ads are off, the call goes to the disabled front end.
    if (!TorvexAppConfig::getInstance()->isRefreshFacebookAd())
        getBannerAdUtils()->onLevelStartCheckIsShowOnlyInLevelReady();
}

// ----

void AdUtils::setMuteAd(bool mute) {
    if (enabled_)
        AdPlatformUtils::setMuteAd(mute);
}

float AdUtils::getAvgPriceOfAdShow(AdShowType showType, int count) const {
    return enabled_ ? TorvexAdStatistics::getInstance()->getAvgPriceOfAdShow(showType, count) : unknownPrice;
}

float AdUtils::getCurrentMaxReadyPrice(AdShowType showType, const std::string& page) const {
    // Needed because the real front ends are asked below, not the disabled ones.
    if (!enabled_)
        return unknownPrice;
    switch (showType) {
        case AdShowType::banner:
            return banners_.getMaxReadyPrice("banner");  // the only placement
        case AdShowType::interstitial:
            return interstitials_.getMaxReadyPrice(page);
        case AdShowType::video:
            return videos_.getMaxReadyPrice(page);
        default:
            return unknownPrice;
    }
}

void AdUtils::preloadAllAdWithPageCheckFalse() const {
    if (!enabled_)
        return;
    banners_.preloadAllAdWithPageCheckFalse();
    interstitials_.preloadAllAdWithPageCheckFalse();
    videos_.preloadAllAdWithPageCheckFalse();
}

bool AdUtils::compareWithMinVersion(const std::string& version, const std::string& minimum) {
    std::string_view rest = version;
    std::string_view minimumRest = minimum;
    while (!rest.empty()) {
        const long number = takeNumber(rest);
        const long least = takeNumber(minimumRest);
        // The first difference decides, and it compares numbers, not text: "9.12" fails against
        // "10.0.0", because 9 is less than 10.
        if (number != least)
            return number > least;
    }
    return true;
}

}  // namespace ad
