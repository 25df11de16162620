#pragma once

#include <string>

#include "engine/base/Trackable.h"

/// Reports on which days the player returns to the game, and for how long. There are two reports: a large one
/// about the whole time since the first launch, which is sent once a day and whenever something in it has
/// changed, and a small one about the last day of play. All days are UTC days. Main thread only.
class TorvexRetained : public engine::Trackable {
public:
    /// Returns the instance, which is created on first use and never destroyed.
    static TorvexRetained* getInstance();

    /// Takes over what an older version of the app has stored, and starts to listen to the app's messages.
    /// Must be called once, before the game comes to the foreground.
    void init();
    /// Must be called when the game comes to the foreground, at the start too, and when it leaves it.
    void applicationOnResume();
    void applicationOnPause();

    /// Makes the large report due, even if it was sent today.
    void resetSendDay();
    /// Sends the large report if it is due.
    void handSendRequest();

    /// Sets the player's group, which both reports carry. It is 1 at first, and is not stored.
    void setGroup1_10(int group) { userGroup_ = group; }

    // ---- Values that no report carries. A new one makes the large report due.

    /// Stores the player's level set.
    void setLevelType(int levelType);
    /// Store one of 5 numbers and 4 texts that are free for the game to use. An index out of range changes
    /// nothing.
    void setIntSpare(int index, int value);
    void setStringSpare(int index, const std::string& value);
    /// Returns -1 for an index out of range.
    int getIntSpare(int index) const;

private:
    TorvexRetained() = default;

    void enterGame();
    void exitGame() const;

    void saveTimeForServer();
    void sendRequest(bool isDaily);
    void sendEverydayRequest() const;

    int enterTime_ = 0;  ///< when the game came to the foreground last, in seconds since 1970
    int userGroup_ = 1;
    bool serverTimePending_ = false;  ///< the server has been asked for its time, and has not answered yet
};
