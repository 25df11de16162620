#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace ad {

/// Asks the maker's server now and then what the ads of Smaato and Pangle are worth at the moment, and enters
/// the answer in the table of AdWorthUtils. Main thread only.
class AdWorthRequestController {
public:
    static AdWorthRequestController* getInstance();

    /// Must be called when a level starts. Sends a request once the ads have started and the country is
    /// known, if the last request was more than 180 seconds and 4 levels ago.
    void onLevelStart(int level);

private:
    AdWorthRequestController() = default;
};

}  // namespace ad
