#pragma once

#include <optional>
#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"
#include "torvex_sdk/TorvexClass/statistics/retained/RetainedRecord.h"

/// Reports on which days the player returns to the game, and for how long. There are two reports: a large one
/// about the whole time since the first launch, which is sent once a day and whenever something in it has
/// changed, and a small one about the last day of play. Main thread only.
class TorvexRetained : public engine::Trackable, public RetainedRecord {
public:
    /// Returns the instance, which is created on first use and never destroyed.
    static TorvexRetained* getInstance();

    /// Takes over what an older version of the app has stored, and starts to listen to the app's messages.
    /// Must be called once, before the game comes to the foreground.
    void init();
    /// Must be called when the game comes to the foreground, at the start too, and when it leaves it.
    void applicationOnResume();
    void applicationOnPause();

    /// Sends the large report if it is due, unless the server has failed just now.
    void handSendRequest();

    /// Sets the player's group, which both reports carry. It is 1 at first, and is not stored.
    void setGroup1_10(int group) { userGroup_ = group; }
    /// Stores the player's level set. No report carries it, but a new one makes the large report due.
    void setLevelType(int levelType);

    int getGroup1_10() const { return userGroup_; }
    int getLevelType() const;

    /// Store one of 5 numbers and 4 texts that are free for the game to use. No report carries them, but a
    /// new one makes the large report due. An index out of range changes nothing.
    void setIntSpare(int index, int value);
    void setStringSpare(int index, const std::string& value);
    /// Returns -1 for an index out of range.
    int getIntSpare(int index) const;

    // ---- What is done when the game comes to the foreground or leaves it

    /// Count a return of the player, and the time since then.
    void enterGame();
    void exitGame();

    /// Asks the server for its time, without which no report can be sent, and then sends the large one.
    void saveTimeForServer();
    /// Sends the large report. Unless it is the daily one, it does not count as a return of the player, and
    /// the daily one stays due. A report that waits to be sent again goes out with the newest figures, so
    /// there is never more than one.
    void sendRequest(bool isDaily);
    /// Reports that the player has returned today, and how much was played on the day of getLastLoginDay().
    /// That becomes today once the server has accepted the report. Until then, each return on another day
    /// reports the same day of play again.
    void sendEverydayRequest();

private:
    TorvexRetained() = default;

    /// Makes the large report and sends it, and up to `retries` more if that fails.
    void postReport(bool isDaily, int retries);

    std::optional<int> playStart_;  ///< when the game came to the foreground, in steadySeconds()
    int userGroup_ = 1;
    bool serverTimePending_ = false;  ///< the server has been asked for its time, and has not answered yet
    RetryPause retryPause_;           ///< of the large report, and of the request for the time before it
    bool reportPending_ = false;      ///< a large report is on its way, or waits to be sent again
    bool newerReportDue_ = false;     ///< since the last one was made, the daily report was asked for again
    /// A day is being reported. The report does not name the player, so the server would count it twice.
    bool dayReportPending_ = false;
};
