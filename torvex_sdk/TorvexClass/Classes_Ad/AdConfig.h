#pragma once

#include <string>

namespace ad {

/// The settings of the ad mediation, and the consent rules. They are not implemented yet: nothing is read,
/// and no consent is asked for.
class AdConfig {
public:
    /// Chooses the configuration of the run. Must be called before the server configuration is loaded.
    static void initAdConfig() {}
    /// Returns the name of the ad configuration file.
    static std::string getAdConfigFileName() { return "ad_config.json"; }
    /// Ends the app with a dialog if a configuration file was made for another package.
    static void checkAdConfigPackageName(const std::string& /*packageInFile*/,
                                         const std::string& /*fileName*/) {}

    static void initGDPR() {}
    /// Shows the consent banner if the player's country and level call for it.
    static void autoCheckPrivacyBanner(int /*level*/) {}
    static bool shouldShowGDPR() { return false; }
    static void manualShowGDPRBanner() {}
    /// Is called when the player has answered the question for consent, or none was needed.
    static void updateGDPRConsentCallBack() {}

    /// The name of the mediation in use.
    static inline std::string _mediation = "inhouse";
    static bool isAdmobMediation() { return _mediation == "amm"; }
    /// "static", or "dynamic_" with the kind of pricing.
    static inline std::string _nowAdStrategyStr = "static";
    /// The algorithm of the Dynamic load strategy, and how it searches.
    static constexpr int modelPricing = 2;
    static inline int _dyPricingAlgorithm = modelPricing;
    static inline int _dyPricingAlgoRunType = 2;
    /// Whether this player belongs to the group whose AdMob units are bound to bids.
    static inline bool _useSpecialBind = false;
};

}  // namespace ad
