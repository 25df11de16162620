#pragma once

#include <array>
#include <cstdint>

/// Decides how often the periodic reports may be sent. Each report may always be sent during the first three
/// days after the first launch; later, only some minutes after its last success. Nothing is stored. Main
/// thread only.
class ServerSendController {
public:
    enum SERVER_TYPE : int {
        SERVER_TYPE_RETAINED = 0,     ///< the retention report
        SERVER_TYPE_USER_RECORD = 1,  ///< the record of the user's days
    };

    static ServerSendController* getInstance();

    /// Returns whether a report of this type may be sent now.
    bool isSendCheckOk(SERVER_TYPE type) const;
    /// Returns the same for a report that was last sent at `lastSuccess` (0 if never). `firstLaunchDay` is in
    /// days and the other times are in seconds since 1970 in UTC.
    static bool isSendCheckOk(int lastSuccess, int firstLaunchDay, int now);

    /// Must be called when the server has accepted a report of this type.
    void onSendSuccess(SERVER_TYPE type);
    /// Allows every report again, unless the game only makes room for a full-screen ad.
    void resetAllOnPause();

private:
    ServerSendController();

    std::array<int32_t, 2> lastSuccess_{};  ///< by SERVER_TYPE, in seconds since 1970; 0 is never
    int32_t firstLaunchDay_;
};
