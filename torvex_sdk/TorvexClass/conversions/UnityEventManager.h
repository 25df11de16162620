#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"

/// Reports the sessions and the ad revenue of players whom Unity Ads has brought to its conversion service.
/// What the service has not accepted is stored and sent again, also after a restart. Nothing is sent until
/// the advertising id and the ids of the install are known. Main thread only.
class UnityEventManager : public engine::Trackable {
public:
    /// Returns the only instance, which is created on first use and never destroyed.
    static UnityEventManager* GetUnityEventManager();

    /// Stores the ids by which Unity Ads knows this install.
    void SaveActData(const std::string& campaignId, const std::string& gamerId, const std::string& gameId);

    /// Reports that a session starts now.
    void SendSessionEventByAuto();
    /// Sends the stored sessions again, except those that are on their way.
    void scanUnityEventLogSend();

    /// Adds the value of an ad that was shown, in dollars for a thousand shows, to what is reported next.
    void UnityPurchaseEventCountEcpm(float ecpm);
    /// Starts to report the ad revenue, every five minutes.
    void scanUnityEventRevenue();

private:
    UnityEventManager();
};
