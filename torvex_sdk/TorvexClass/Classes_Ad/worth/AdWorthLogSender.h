#pragma once

#include <string>

namespace ad {

/// Reports what each ad was worth. It is not implemented yet.
class AdWorthLogSender {
public:
    static AdWorthLogSender* getInstance() {
        static auto* const instance = new AdWorthLogSender();
        return instance;
    }

    void onAppPause() {}
    void onAppResume() {}

    /// These report what happened to an ad unit's ad.
    void onAdLoadSuccessed(const std::string& /*adKey*/) {}
    void onAdLoadFailed(const std::string& /*adKey*/, bool /*flag*/, const std::string& /*message*/) {}
    void onAdShow(const std::string& /*adKey*/) {}
    void onAdClicked(const std::string& /*adKey*/) {}

    /// These report that an ad is about to be shown, if one is ready.
    void onAdShouldShow_Interstitial() {}
    void onAdShouldShow_Banner() {}

private:
    AdWorthLogSender() = default;
};

}  // namespace ad
