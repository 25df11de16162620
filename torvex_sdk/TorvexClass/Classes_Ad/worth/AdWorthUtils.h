#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"

namespace ad {

struct AdPoolItem;

/// Knows what each ad unit's ads are worth in the player's country, and records every ad that was shown at
/// its value. Values are in dollars for a thousand shows.
///
/// A bidder's ads are worth the price that its network has told. Those of other units are worth what the
/// maker's servers have told for the country, and otherwise what the app's own "ad_worth.json" says. Main
/// thread only.
class AdWorthUtils {
public:
    /// Marks a unit in the table that has no price at the moment, although it had one earlier.
    static constexpr float noFloor = -999;

    /// Returns the only instance. The first call creates it, looks for the country and reads the tables.
    static AdWorthUtils* getInstance();

    // ---- The player's country. It is found where the install came from, in an earlier answer of the
    // ---- country service, or by asking that service.

    /// Returns the two-letter code, or "" while the country is unknown.
    const std::string& getCountry() const { return country_; }
    /// Does the same, but looks for the country first if it is unknown.
    const std::string& findCountry();
    /// Returns the last answer of the country service, or "" if it has never told one. The country above may
    /// be another one: that of the campaign which has brought the player.
    static std::string getServiceCountry();
    /// Returns whether the last request to that service has failed. One fails, too, if there is no service.
    bool hasCountryServiceFailed() const { return countryServiceFailed_; }
    /// Calls `callback` with the code once the country is known, which may be at once, later or never. Only
    /// the latest callback waits.
    void getCountry(const std::function<void(const std::string&)>& callback);
    /// Looks for the country. If nothing new is known, the country service is asked, whose answer arrives
    /// later.
    void _readCountry();
    /// Takes over a new country, announces it, and requests its table.
    void _onCountryReallyChanged(const std::string& country);

    // ---- The tables

    /// Build the tables again. One must be called when another ad configuration was chosen, the other when
    /// the install was attributed to a country.
    void refreshOnAdStrategyChanged() { _init(); }
    void refreshOnCountryChanged(const std::string& /*country*/) { _init(); }
    /// Requests the table of the player's country from the maker's server.
    void readEcpmFromServer();

    /// Returns the value of the unit's ads, 0 if it is unknown, or noFloor.
    float getEcpmForAdKey(const std::string& adKey) const;
    /// Set the value that a server has told for a unit, or for several by their keys. It counts in later
    /// runs, too, as long as the player is in the same country. Each call stores all such values. If there
    /// are more than 2000, old ones are forgotten.
    void setEcpmForAdKey(const std::string& adKey, float ecpm) { setEcpms({{adKey, ecpm}}); }
    void setEcpms(const std::map<std::string, float>& ecpms);
    /// Returns the price that a bidder's ads must reach in the player's country, or 0 if there is none.
    float getBidderDefaultEcpm(const std::string& adKey) const;
    /// Returns the lowest price at which a bidder of Facebook may win.
    float getFacebookBoundPrice(AdType type, AdShowType showType, const std::string& adKey) const;
    /// Returns the price that Amazon means by this text, or -1 if that is unknown.
    float getAmazonPrice(const std::string& encryptedCpm) const;
    /// Returns the units of all pools of a show type, which must be known, highest priority first.
    static const std::vector<AdPoolItem>& getUnits(AdShowType showType);

    // ---- Shown ads

    /// Record that an ad was shown, at the value that getEcpmForAdKey() returns or at the price that was
    /// paid. A negative value, or one of more than 10,000 dollars, counts as 0.
    void hasDisplayPlacement(const std::string& adKey, AdType type);
    void hasDisplayPlacementWithPrice(const std::string& adKey, AdType type, float price);
    /// Returns the name of the placement that shows the unit's ad, "banner" for a banner, or "Unknown" for a
    /// unit that the ad configuration does not have.
    std::string getAdShowTimingString(const std::string& adKey) const;

    // ---- Other operations

    /// Returns the unit of a pool whose value is nearest below the price of one of Facebook's bidders.
    /// Returns `adKey` itself if there is none, or if it is no such bidder.
    std::string getAdKeyPriceLessThanBidder(const std::string& adKey) const;
    /// Returns whether the app is newer than at the last call, or this is the first one of the install.
    bool _isAppVersonUpdate();

    // These are steps of the above.

    /// Asks the country service, unless it has yet to answer or has just failed.
    void _getCountryFromIp1();
    /// Reports what a bidder of Facebook has earned. Only Facebook can read the price.
    static void _sendFacebookEncrptedCPMToOrvServer(const std::string& encryptedCpm);
    /// Tells Firebase about a shown ad. `timing` is the name of its placement.
    static void _sendFirebaseGoogleAROTestEvent(const std::string& adKey, AdType type, float ecpm,
                                                const std::string& timing);

private:
    AdWorthUtils() = default;

    void _initAmazonCmp();
    void _init();
    /// Returns false if the service has told no country.
    bool onCountryReply(const std::string& reply);
    /// Returns what the server calls the country whose table is in use, or "" while that is unknown.
    std::string getTableCountry() const;
    void onEcpmReply(const std::string& reply);
    /// Returns what the table says about a unit, or nullopt.
    std::optional<float> findEcpm(const std::string& adKey) const;

    std::string country_;
    std::function<void(const std::string&)> countryCallback_;  ///< empty unless somebody waits
    bool countryRequested_ = false;                            ///< the country service has yet to answer
    bool countryServiceFailed_ = false;
    RetryPause countryPause_;

    // All by ad key, except the last.
    std::map<std::string, float> serverEcpms_;  ///< what servers have told for the country
    std::map<std::string, float> appEcpms_;     ///< serve where that says nothing
    std::map<std::string, float> bidderDefaults_;
    std::map<std::string, float> amazonPrices_;  ///< by the text that stands for the price
};

}  // namespace ad
