#pragma once

#include <cstdint>
#include <map>
#include <string>

#include <nlohmann/json_fwd.hpp>

namespace ad {

/// Asks the maker's server now and then what the ads of Smaato and Pangle are worth at the moment, and enters
/// the answer in the table of AdWorthUtils. Main thread only.
class AdWorthRequestController {
public:
    static AdWorthRequestController* getInstance();

    /// Must be called when a level starts. Sends a request once the ads have started and the country is
    /// known, if the last request was more than 180 seconds and 4 levels ago.
    void onLevelStart(int level);

    /// Returns whether the start of this level would send a request if the ads have started.
    bool isCanRequest(int level) const;
    /// Sends a request at once. The answer's prices for whole show types go to the units of this pool, which
    /// is that of Smaato for the requests above.
    void sendRequestForEcpm(const std::string& adSource);
    /// Forgets the last request, as a new run of the app does, so that the next level may send one.
    static void destroyInstance() { *getInstance() = {}; }

private:
    AdWorthRequestController();

    void onReply(const std::string& adSource, const std::string& reply);
    void _setDataFromServer(const std::string& adSource, const nlohmann::json& reply);
    void _parseAdFloor(const nlohmann::json& floorPrices);
    void _checkPlatformAdIsExist(const std::map<std::string, float>& floors);

    int64_t lastRequestTime_;   ///< in seconds since 1970
    int lastRequestLevel_ = 0;  ///< 0 before the first request
    /// What the server has told last, by ad key, or by the pool's name, "_" and the word for a show type.
    std::map<std::string, float> floors_;
};

}  // namespace ad
