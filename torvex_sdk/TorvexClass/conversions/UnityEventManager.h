#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"

/// Reports sessions and ad revenue to the conversion service of Unity Ads. If Unity Ads has brought the
/// player, each event is stored until the service has accepted it, also over a restart. The sessions of other
/// players are sent once, and their revenue is not reported. Nothing is sent until the advertising id and the
/// ids of the install are known. Main thread only.
class UnityEventManager : public engine::Trackable {
public:
    /// Returns the only instance, which is created on first use and never destroyed.
    static UnityEventManager* GetUnityEventManager();

    /// Stores the ids by which Unity Ads knows this install.
    void SaveActData(const std::string& campaignId, const std::string& gamerId, const std::string& gameId);

    /// Reports that a session starts now. Does nothing while the advertising id is unknown.
    void SendSessionEventByAuto();
    /// Sends stored sessions again, except those that are on their way. It stops when those are 10.
    void scanUnityEventLogSend();

    /// Adds the value of an ad that was shown, in dollars for a thousand shows, to what is reported next.
    void UnityPurchaseEventCountEcpm(float ecpm);
    /// Starts to report the ad revenue, every five minutes at most.
    void scanUnityEventRevenue();

private:
    UnityEventManager();

    void SendSessionEvent(int time);
    void saveUnityEventRecordSession() const;

    void reportRevenue();
    void cutRevenue();
    void SendAdRevenueEvent(int time, float revenue);
    void readUnityEventRecordAdRevenue();
    void saveUnityEventRecordAdRevenue() const;

    /// Sends an event of the time `time`. `parameters` are what its kind adds to the URL. `callback` receives
    /// whether the service has accepted it. Returns false if the event cannot be sent yet.
    bool send(const std::string& parameters, int time, const std::function<void(bool)>& callback) const;

    std::string campaignId_;
    std::string gamerId_;
    std::string gameId_;

    // All times are in seconds since 1970.
    std::vector<int> sessions_;         ///< the starts of those that the service has not accepted yet
    std::vector<int> sendingSessions_;  ///< the starts of those that are on their way

    float pendingEcpm_;             ///< the values of the ads that were shown since the last cut
    int lastCut_;                   ///< when the pending values became a record; 0 is never
    std::map<int, float> revenue_;  ///< dollars by the time of the cut, until the service accepts them
    bool isSendingRevenue_ = false;
};
