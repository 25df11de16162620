#pragma once

#include <memory>
#include <set>
#include <string>

/// The SDK's build-time configuration, the INI file "app.txt". Any thread may ask for a value.
///
/// A key that is missing, or whose value has the wrong form, reads as the default that its getter names; most
/// texts default to "". A wrong form is logged once, with the key. To add a key, add one line here and
/// explain the key in `content/files/app.txt`.
class TorvexAppConfig {
public:
    /// Returns the configuration that everybody shares. The first call reads it, and must come from the main
    /// thread.
    static TorvexAppConfig* getInstance();

    /// Reads the file. One that is missing, broken or not of version 3 ends the app with a dialog; until the
    /// player has pressed its button, the getters answer what they can.
    TorvexAppConfig();
    ~TorvexAppConfig();

    /// Reads the file again, since a hot update may have replaced it. One that is not usable changes nothing,
    /// so that no update can keep the app from starting. Only for the launch, while no other thread asks for
    /// values.
    void reload();

    // ---- Any key. A null section or key gives the default; the section "" holds the keys above the first
    // ---- section.

    std::string getConfigStringValue(const char* section, const char* key,
                                     const std::string& fallback = {}) const;
    /// Takes true, yes, on and 1, or false, no, off and 0.
    bool getConfigBoolValue(const char* section, const char* key, bool fallback = false) const;
    /// Takes a decimal number, or a hexadecimal one after "0x".
    long getConfigLongValue(const char* section, const char* key, long fallback = 0) const;
    double getConfigDoubleValue(const char* section, const char* key, double fallback = 0) const;

    // ---- Servers' addresses, and the secrets shared with them (in [server], or in sections of their own).
    // ---- Without its address a request is not made.

    /// Returns scheme and host of the server that [server] lists under this name.
    std::string getServerAddress(const std::string& server) const {
        return getConfigStringValue("server", server.c_str());
    }
    /// Returns the URL of `path` on that server. Returns "" if its address is not set, or if anybody on the
    /// way could forge its answers, which the log then tells; see Url::isProtected(). HttpClient reports a
    /// failure for "", so the caller need not check it.
    std::string getServerUrl(const std::string& server, const std::string& path) const;
    std::string getNtpHost() const { return getServerAddress("ntp_host"); }
    int getNtpPort() const { return getInt("server", "ntp_port", 123); }
    /// Returns the maker's web page, which links in the house ads open.
    std::string getTorvexCpiUrl() const { return getServerAddress("web_page"); }
    std::string getHotUpdateHost() const { return getConfigStringValue("hot_update", "host"); }

    // ---- The app

    std::string getAppType() const { return getConfigStringValue("app", "type", "iaa"); }
    /// Returns the groups among which the player's A/B value is drawn.
    std::set<int> getAdTestGroup() const;
    bool isInitSDK(const std::string& name) const { return getConfigBoolValue("init_sdk", name.c_str()); }
    std::string getTiktokAppId() const { return getConfigStringValue("init_sdk", "tiktok_app_id"); }
    std::string getTiktokTTAppId() const { return getConfigStringValue("init_sdk", "tiktok_tt_app_id"); }
    std::string getAdjustIAPEventToken() const {
        return getConfigStringValue("adjust", "adjust_iap_event_token");
    }
    std::string getUsercentricsRulesetID() const { return getConfigStringValue("GDPR", "ruleset_id"); }
    int getGDPRMinLevel() const { return getInt("GDPR", "min_banner_show_level", 1); }

    // ---- Where the player came from

    bool isRequestGoogleS2S() const { return getConfigBoolValue("gs2s", "isRequestGoogleS2S"); }
    /// These two keys must be set: each call without them ends the app with a dialog.
    std::string getGoogleS2SDeviceToken() const;
    std::string getGoogleS2SLinkId() const;
    /// Returns the first version of the app whose installs are attributed. An install keeps its first answer,
    /// which is the running version if the file names none.
    int getAdSourceStartAppVersion() const;

    // ---- The event log

    bool isLoggingOpen(bool fallback) const { return getConfigBoolValue(eventLog, "isOpen", fallback); }
    std::string getLoggingProjectId() const { return getConfigStringValue(eventLog, "project_id"); }
    std::string getLoggingType() const { return getConfigStringValue(eventLog, "type"); }
    bool isLoggingFilterOrNot(bool fallback) const {
        return getConfigBoolValue(eventLog, "FilterOrNot", fallback);
    }
    std::string getLoggingTokenUrl() const { return getConfigStringValue(eventLog, "token_url"); }
    /// Return what is shared with the token service: the private key that its replies are encrypted for, in
    /// PEM form, and the three letters that it expects in the proof of a request.
    std::string getLoggingTokenKey() const { return getConfigStringValue(eventLog, "token_key"); }
    std::string getLoggingTokenLetters() const { return getConfigStringValue(eventLog, "token_letters"); }
    /// Returns the address of the cloud logging service, without a slash at the end. Like getServerUrl(), it
    /// returns "" for a plain one, where anybody on the way could read the token that opens the service.
    std::string getLoggingUploadUrl() const;

    // ---- Ads

    bool isUseAdSdk() const { return getConfigBoolValue("ad", "isUseAdSdk", true); }
    std::string getADIDx8x16() const { return getConfigStringValue("adidx8x16", "adIDStr"); }
    /// Returns seconds.
    double getBannerRefreshTime(const std::string& name) const {
        return getConfigDoubleValue("banner_refresh_time", name.c_str(), 50);
    }
    bool isRefreshFacebookAd() const { return getConfigBoolValue("FacebookBid", "isRefreshFacebook"); }
    std::string getFirebaseProjectId() const { return getConfigStringValue(bidding, "firebase_project_id"); }
    int getBindSpecialWaterfallRatio() const { return getInt(bidding, "bind_special_waterfall_ratio", 100); }
    std::string getAdmobBidHost() const { return getConfigStringValue(bidding, "orv_server_host"); }
    std::string getAdmobBidPath() const { return getConfigStringValue(bidding, "s2s_bidding_path"); }
    /// Returns the three letters that the bidding service expects in the proof of a request.
    std::string getBiddingLetters() const { return getConfigStringValue(bidding, "validation_letters"); }
    float getBannerMinPrice() const { return getMinPrice("banner"); }
    float getInterstitialMinPrice() const { return getMinPrice("interstitial"); }
    float getVideoMinPrice() const { return getMinPrice("video"); }
    float getFacebookInterstitialMinPrice() const { return getMinPrice("facebook_interstitial"); }
    float useMinPriceThreshold() const { return getMinPrice("use_min_price_threshold"); }
    bool forceUseMinPrice() const { return getConfigBoolValue("min_price", "force_use_min_price"); }

    // ---- Switches whose names the callers choose

    bool isEventOpen(const std::string& name, bool fallback) const {
        return getConfigBoolValue("event_config", name.c_str(), fallback);
    }
    bool isTestOpen(const std::string& name, bool fallback) const {
        return getConfigBoolValue("is_test_open", name.c_str(), fallback);
    }
    int getTestInt(const std::string& name) const { return getInt("is_test_open", name.c_str(), 0); }
    std::string getTestString(const std::string& name) const {
        return getConfigStringValue("is_test_open", name.c_str());
    }

private:
    static constexpr const char* eventLog = "OrvGoolgLog";
    static constexpr const char* bidding = "s2s_bidding";

    int getInt(const char* section, const char* key, int fallback) const;
    float getMinPrice(const char* key) const {
        return static_cast<float>(getConfigDoubleValue("min_price", key));
    }

    struct Document;
    std::unique_ptr<Document> document_;
};
