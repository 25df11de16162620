#include <algorithm>
#include <array>
#include <optional>
#include <string_view>
#include <utility>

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
/// The level of the last check. There is no question before the first one.
std::optional<int> checkedLevel;
/// The player was asked, or will not be asked in this run.
bool isDecided = false;
/// There is an answer, or none is needed. Ads may start.
bool isSettled = false;

/// Returns whether the player lives where consent is asked for, or nullopt while nobody can tell. The
/// campaign that has brought somebody may have been meant for the country next door, so one source is enough
/// for a yes, and a no takes the answer of the country service. Only if that fails, the campaign's country is
/// all there is.
std::optional<bool> isConsentNeeded() {
    AdWorthUtils* const worth = AdWorthUtils::getInstance();
    const std::string country = worth->findCountry();
    const std::string served = AdWorthUtils::getServiceCountry();
    if (AdConfig::isEUCountry(country) || AdConfig::isEUCountry(served))
        return true;
    if (!served.empty() || (!country.empty() && worth->hasCountryServiceFailed()))
        return false;
    // Nobody else asks the service once a campaign has named a country.
    worth->_readCountry();
    return std::nullopt;
}

/// Asks the player if `needed`, and settles the question otherwise.
void decide(bool needed) {
    // If this has had to find the country first, whoever waited for that has decided already.
    if (std::exchange(isDecided, true) && needed)
        return;
    AdPlatformUtils::autoShowPrivacyBanner(needed);
}

bool isOpen() {
    return checkedLevel && !isDecided && !isSettled;
}

/// Runs the action after so many seconds, and `repeats` times more.
void runAfter(float seconds, const char* timer, void (*action)(), int repeats = 0) {
    static auto* const owner = new engine::Trackable();
    engine::mainScheduler().schedule([action](float) { action(); }, owner, seconds, repeats, seconds, false,
                                     timer);
}

}  // namespace

void AdConfig::initGDPR() {
    const TorvexAppConfig* const config = TorvexAppConfig::getInstance();
    minBannerLevel = config->getGDPRMinLevel();
    AdPlatformUtils::initGDPRCMP(config->getUsercentricsRulesetID());
}

void AdConfig::autoCheckPrivacyBanner(int level) {
    checkedLevel = level;
    if (!isOpen())
        return;
    AdWorthUtils::getInstance()->getCountry([](const std::string&) { decidePrivacyBanner(); });
    if (isSettled || level < minBannerLevel)
        return;
    // After a failure, the country service is asked again only when somebody looks for the country.
    runAfter(1, "countryServiceCheck", decidePrivacyBanner, static_cast<int>(countryTimeout));
    runAfter(countryTimeout, "getCountryTimeoutCheck", [] {
        if (isOpen())
            decide(isConsentNeeded().value_or(false));
    });
    runAfter(answerTimeout, "autoCheckPrivacyBanner", [] {
        if (!isSettled)
            decide(false);
    });
}

void AdConfig::decidePrivacyBanner() {
    if (!isOpen())
        return;
    const std::optional<bool> isNeeded = isConsentNeeded();
    if (isNeeded == false || (isNeeded && *checkedLevel >= minBannerLevel))
        decide(*isNeeded);
}

bool AdConfig::shouldShowGDPR() {
    return isConsentNeeded().value_or(false);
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
