#pragma once

#include <string>

namespace ad {

/// Chooses the ad configuration of the run, and the way in which ad pools find their prices. The remote
/// configuration decides first, and then "app.txt". It also settles the question of consent, before which no
/// ads are loaded. Main thread only.
class AdConfig {
public:
    // ---- The choice

    /// Makes the choice when the app starts. Must be called once, before the server configuration is loaded.
    static void initAdConfig();
    /// Makes the choice again, with what the remote configuration has brought since.
    static void reloadAdConfig();

    /// Returns the name of the ad configuration file.
    static std::string getAdConfigFileName();
    /// Ends the app with a dialog if a configuration file was made for another package.
    static void checkAdConfigPackageName(const std::string& packageInFile, const std::string& fileName);

    /// The name of the mediation in use. The files that "app.txt" names are for the SDK's own.
    static constexpr const char* ownMediation = "inhouse";
    static inline std::string _mediation = ownMediation;
    static bool isAdmobMediation() { return _mediation == "amm"; }
    /// Whether pools compute the prices at which they load ads.
    static inline bool _isDynamic = false;
    /// The algorithm that does so, and how it searches: 2 or 3.
    static constexpr int dataCollectionPricing = 1;
    static constexpr int modelPricing = 2;
    static inline int _dyPricingAlgorithm = modelPricing;
    static inline int _dyPricingAlgoRunType = 2;
    /// What the reports call all that: "static", or "dynamic_" with the algorithm and the search.
    static inline std::string _nowAdStrategyStr;
    /// Whether this player belongs to the group whose AdMob units are bound to bids.
    static inline bool _useSpecialBind = false;
    /// The app's id at Facebook, once the ad configuration was read.
    static inline std::string _facebookAppId;

    // ---- Consent

    /// Starts the consent platform. Must be called before autoCheckPrivacyBanner().
    static void initGDPR();
    /// Shows the consent banner if the player's country and level call for it. Whatever happens, the question
    /// is settled 180 seconds after it came up.
    static void autoCheckPrivacyBanner(int level);
    /// Does the same with the level of the last check, if the question is still open. Must be called when
    /// more is known about the player's country, or when the country service has failed.
    static void decidePrivacyBanner();
    /// Returns whether the player's country is known to ask for consent.
    static bool shouldShowGDPR();
    /// Opens the consent dialog, whatever was answered before.
    static void manualShowGDPRBanner();
    /// Is called when the player has answered the question for consent, or none was needed.
    static void updateGDPRConsentCallBack();
    /// Returns whether a country, by its two-letter code in capitals, asks for consent.
    static bool isEUCountry(const std::string& country);

    // ---- Other operations

    /// Lets one player in twenty keep fixed prices and the file "ad.json" for the rest of the run, whatever
    /// the configurations say. It is the same players in every run.
    static void _checkIsStaticForever();
    /// Return the algorithm and its search that the next choice will take, as far as the settings and the
    /// installed model tell now. The first call for a player draws the search.
    static int _readAdPreloadAlgorithm();
    static int _readAdPreloadAlgorithmRuntype();
    /// Switches the debug mode of the Java side's ad layer.
    static void setDebugMode(bool on);
};

}  // namespace ad
