#pragma once

/// How long a service is left alone after it has failed: five seconds at first, then twice as long each time,
/// up to an hour. Whoever asks a service again and again keeps one of these for it. Without that, every
/// player would ask a service that is down every few seconds, and keep it down. Main thread only.
class RetryPause {
public:
    /// Returns whether the service may be asked now.
    bool isOver() const;
    /// The service has failed, and the next pause begins. Does nothing before the last one is over, so
    /// several requests that fail together are one failure.
    void onFailure();
    /// The service works, so the next failure starts with the shortest pause again.
    void onSuccess();

    /// Ends every pause, because the device has gone online, or the player has come back to the game and may
    /// have a network again. The next one is short. A request that has failed while the player was away is
    /// often reported only now.
    static void endAll();

private:
    int length_ = 0;   ///< of the last pause in seconds, or 0 while the service works
    int end_ = 0;      ///< when that pause ends, in steadySeconds()
    int returns_ = 0;  ///< how often endAll() had been called when the pause began
};
