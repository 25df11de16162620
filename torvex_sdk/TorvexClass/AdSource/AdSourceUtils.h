#pragma once

namespace adsource {

/// Finds out which campaign an install came from. It is not implemented yet.
class AdSourceUtils {
public:
    static AdSourceUtils* getInstance() {
        static auto* const instance = new AdSourceUtils();
        return instance;
    }

    /// Asks every source that has not answered yet.
    void requestAllSource() {}
    /// Reports the first launch to Google Ads, if that is due. This needs the player's consent.
    void callGoogleS2SAPI() {}

private:
    AdSourceUtils() = default;
};

}  // namespace adsource
