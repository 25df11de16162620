#pragma once

#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"

/// What every event tells Unity Ads. A new one describes this device and install. Times are in seconds since
/// 1970.
struct UnityEvent {
    explicit UnityEvent(int time);

    std::string advertisingId;
    int trackingEnabled = 1;
    std::string platform = "android";
    std::string storeId;  ///< the app's package name
    int timeStamp;
    int installTime;
    int wasConversionAttributed = 1;
};

/// The start of a session.
struct SessionEvent_st : UnityEvent {
    using UnityEvent::UnityEvent;
};

/// What the player's ads have earned.
struct PurchaseEvent_st : UnityEvent {
    PurchaseEvent_st(int time, float amount) : UnityEvent(time), revenue(amount) {}

    float revenue;  ///< in `currency`
    std::string currency = "USD";
};

/// Reports sessions and ad revenue to the conversion service of Unity Ads. If Unity Ads has brought the
/// player, each event is stored until the service has accepted it, also over a restart. What the service
/// refuses is sent again in the next run, and the oldest events are forgotten when there are more than 200 of
/// a kind. The sessions of other players are sent once, and their revenue is not reported. Nothing is sent
/// until the advertising id and the ids of the install are known. Main thread only.
class UnityEventManager : public engine::Trackable {
public:
    /// Returns the only instance, which is created on first use and never destroyed.
    static UnityEventManager* GetUnityEventManager();

    /// Stores the ids by which Unity Ads knows this install.
    void SaveActData(const std::string& campaignId, const std::string& gamerId, const std::string& gameId);

    /// Reports that a session starts now. Does nothing while the advertising id is unknown.
    void SendSessionEventByAuto();
    /// Sends stored sessions again, the newest first, except those that are on their way. It stops when those
    /// are 10.
    void scanUnityEventLogSend();

    /// Adds the value of an ad that was shown, in dollars for a thousand shows, to what is reported next.
    void UnityPurchaseEventCountEcpm(float ecpm);
    /// Starts to report the ad revenue, every five minutes at most. It is collected until it is known who has
    /// brought the player.
    void scanUnityEventRevenue();

    // ---- The steps of the above

    /// Send an event once, if the ids of the install are known. If it is stored, it is removed once the
    /// service has accepted it.
    void SendSessionEvent(const SessionEvent_st& event);
    void SendAdRevenueEvent(const PurchaseEvent_st& event);
    /// Return the URL that reports an event, or "" if "app.txt" does not name the service.
    std::string FormatSessionUrl(const SessionEvent_st& event) const;
    std::string FormatAdRevenueUrl(const PurchaseEvent_st& event) const;

    /// Store an event until the service accepts it, if Unity Ads has brought the player. Revenue is in
    /// dollars, and gets the next free second if some of the same time is stored already. Revenue without a
    /// time is dropped.
    void setNewEventRecordSession(int time);
    void setNewEventRecordAdRevenue(int time, float revenue);
    /// Remove a stored event. Any thread may call these.
    void deleteRecordAboutSession(int time);
    void deleteRecordAboutAdRevenue(int time);

private:
    /// How far the stored events of one kind have come in this run, by their times.
    struct Progress {
        std::vector<int> sending;
        std::vector<int> refused;  ///< The service does not want them.
    };
    using DeleteRecord = void (UnityEventManager::*)(int time);

    UnityEventManager();

    void saveUnityEventRecordSession() const;

    void reportRevenue();
    void cutRevenue();
    void readUnityEventRecordAdRevenue();
    void saveUnityEventRecordAdRevenue() const;

    /// Returns the URL of an event. `parameters` are what its kind adds.
    std::string formatUrl(const UnityEvent& event, const std::string& parameters) const;
    /// Returns whether the service and the ids by which it knows the install are known.
    bool hasAddress() const;
    /// Returns whether stored events may be sent now.
    bool isServiceReady() const;
    /// Returns whether a stored event waits to be sent, and may be one of those that are sent at once.
    static bool isDue(const Progress& progress, int time);
    /// Calls the URL of an event, if that is possible yet. `deleteRecord` is called on another thread as soon
    /// as the service has accepted the event.
    void send(const std::string& url, int time, Progress* progress, DeleteRecord deleteRecord);

    std::string campaignId_;
    std::string gamerId_;
    std::string gameId_;
    RetryPause pause_;  ///< after the service was out of reach

    std::mutex recordsMutex_;  ///< held while `sessions_` or `revenue_` is used or stored

    // All times are in seconds since 1970.
    std::vector<int> sessions_;  ///< the starts of those that the service has not accepted yet
    Progress sessionProgress_;

    float pendingEcpm_;             ///< the values of the ads that were shown since the last cut
    int lastCut_;                   ///< when the pending values became a record; 0 is never
    std::map<int, float> revenue_;  ///< dollars by the time of the cut, until the service accepts them
    Progress revenueProgress_;
};
