#pragma once

#include <cstdint>
#include <string>

/// The start of a session, as the conversion service of Unity Ads is told of it.
struct SessionEvent_st {
    std::string advertisingId;
    int adTracking = 1;
    std::string platform;
    std::string packageName;
    int64_t eventTime = 0;    // in seconds since 1970
    int64_t installTime = 0;  // in seconds since 1970; 0 if unknown
    int isFirstParty = 1;
};

/// Reports sessions and ad revenue to the conversion service of Unity Ads. It is not implemented yet.
class UnityEventManager {
public:
    static UnityEventManager* GetUnityEventManager() {
        static auto* const instance = new UnityEventManager();
        return instance;
    }

    void setNewEventRecordSession(const std::string& /*sessionId*/) {}
    void SendSessionEvent(SessionEvent_st* /*event*/, void* /*unused*/) {}
    void UnityS2SSendLog(const std::string& /*text*/) {}
    void scanUnityEventRevenue() {}
    void scanUnityEventLogSend() {}

private:
    UnityEventManager() = default;
};
