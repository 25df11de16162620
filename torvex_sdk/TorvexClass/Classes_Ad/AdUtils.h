#pragma once

#include <string>

namespace ad {

/// The way to all ads. They are not there yet: each call only says so in the log.
class AdUtils {
public:
    static AdUtils* shared();

    /// The placement of the interstitial for players who come back to the game.
    void setOnResumePage(const std::string& page);

private:
    AdUtils() = default;
};

}  // namespace ad
