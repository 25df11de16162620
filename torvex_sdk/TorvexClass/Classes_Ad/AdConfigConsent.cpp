#include <algorithm>
#include <array>
#include <string_view>

#include "engine/app/MainThread.h"
#include "engine/base/Trackable.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"

namespace ad {
namespace {

constexpr float countryTimeout = 10;
constexpr float answerTimeout = 180;

int minBannerLevel = 0;
/// The player was asked, or will not be asked in this run.
bool isDecided = false;
/// There is an answer, or none is needed. Ads may start.
bool isSettled = false;

/// Asks the player if `needed`, and settles the question otherwise.
void decide(bool needed) {
    isDecided = true;
    AdPlatformUtils::autoShowPrivacyBanner(needed);
}

void runAfter(float seconds, const char* timer, void (*action)()) {
    static auto* const owner = new engine::Trackable();
    engine::mainScheduler().schedule([action](float) { action(); }, owner, 0, 0, seconds, false, timer);
}

}  // namespace

void AdConfig::initGDPR() {
    const TorvexAppConfig* const config = TorvexAppConfig::getInstance();
    minBannerLevel = config->getGDPRMinLevel();
    AdPlatformUtils::initGDPRCMP(config->getUsercentricsRulesetID());
}

void AdConfig::autoCheckPrivacyBanner(int level) {
    if (isDecided || isSettled)
        return;
    const std::string country = AdWorthUtils::getInstance()->findCountry();
    if (!country.empty() && !isEUCountry(country)) {
        decide(false);
        return;
    }
    if (level < minBannerLevel)
        return;

    AdWorthUtils::getInstance()->getCountry([](const std::string& found) {
        if (!isSettled)
            decide(isEUCountry(found));
    });
    runAfter(countryTimeout, "getCountryTimeoutCheck", [] {
        if (!isDecided)
            decide(false);
    });
    runAfter(answerTimeout, "autoCheckPrivacyBanner", [] {
        if (!isSettled)
            decide(false);
    });
}

bool AdConfig::shouldShowGDPR() {
    return isEUCountry(AdWorthUtils::getInstance()->findCountry());
}

void AdConfig::manualShowGDPRBanner() {
    AdPlatformUtils::manualShowGDPRBanner();
}

void AdConfig::updateGDPRConsentCallBack() {
    isSettled = true;
    AdUtils::shared()->passGDPRCheck();
    adsource::AdSourceUtils::getInstance()->callGoogleS2SAPI();
}

bool AdConfig::isEUCountry(const std::string& country) {
    constexpr std::array<std::string_view, 28> countries = {
        "AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "ES", "FI", "FR", "GB", "GR", "HR",
        "HU", "IE", "IT", "LT", "LU", "LV", "MT", "NL", "PL", "PT", "RO", "SE", "SI", "SK",
    };
    return std::find(countries.begin(), countries.end(), country) != countries.end();
}

}  // namespace ad
