#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// Calls the ad layer of the Java side, the class com.facebook.appevents.a.AdUtils, which holds the networks'
/// own code. Nothing happens if it is missing. Its answers come later, through AdJniHelper. Main thread only.
class AdPlatformUtils {
public:
    /// Starts a network. `platform` is its number in the ad configuration.
    static void initPlatformAdapters(int platform, const std::string& appId);
    static void initPlatformAdapters(int platform, const std::string& appId, const std::string& extra);

    // ---- Ad units, by their key

    static void init(const std::string& adKey, AdType type);
    /// Loads an ad. Such calls and those of bidQueryPrice() wait in a queue, from which one leaves every 0.6
    /// seconds.
    static void preload(const std::string& adKey);
    static void preload(const std::string& adKey, const std::string& extra);
    /// Shows the loaded ad, whatever its form.
    static void show(const std::string& adKey);
    /// These show and hide a banner that show() has opened.
    static void visibleShowBanner(const std::string& adKey);
    static void visibleHideBanner(const std::string& adKey);

    // ---- Bidders, by the key of their unit

    /// Asks what the network bids. This waits in the same queue as preload().
    static void bidQueryPrice(const std::string& adKey);
    static void bidNotifyWin(const std::string& adKey, float price);
    static void bidNotifyLoss(const std::string& adKey, float price);
    /// Asks for the token with which the network takes part in a bid on the server.
    static void notifyAddRequestTiming(const std::string& adKey, AdShowType showType);
    /// Tells that nobody waits for the bidder's answer any more.
    static void destructCallback(const std::string& adKey);

    // ---- Consent and settings

    static void initGDPRCMP(const std::string& rulesetId);
    /// Asks the player for consent if `needed`. Otherwise consent counts as given, and AdConfig is told so at
    /// once.
    static void autoShowPrivacyBanner(bool needed);
    static void manualShowGDPRBanner();
    static void setMuteAd(bool mute);
    static void setDebugMode(bool on);

    // ---- Other operations

    /// Lets the Java side drop a unit's ad. Returns whether it has done so.
    static bool release(const std::string& adKey);
    /// Shows the loaded ad with an opacity from 0 to 1.
    static void showWithAlpha(const std::string& adKey, float alpha);

    // These tell a network what happens to its native ad, which the game draws itself.
    static void nativeAdShow(const std::string& adKey);
    static void nativeAdClicked(const std::string& adKey);
    static void nativeAdClosed(const std::string& adKey);
    static void nativeAdChoiceClicked(const std::string& adKey);
    /// Returns what a native ad shows, in the form that the Java side gives it, or "" if there is none.
    static std::string getNativeAdContent(const std::string& adKey);
    /// Returns the folder in which Facebook's ads keep their files, or "" if there is none.
    static std::string getFacebookAdCacheDir();
};

}  // namespace ad
