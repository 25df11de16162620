#pragma once

/// Reports how often the player returns to the game. It is not implemented yet.
class TorvexRetained {
public:
    static TorvexRetained* getInstance() {
        static auto* const instance = new TorvexRetained();
        return instance;
    }

    void init() {}
    void applicationOnResume() {}
    void applicationOnPause() {}

    void setGroup1_10(int /*group*/) {}
    void setLevelType(int /*levelType*/) {}
    /// Sets one of the report's numbers that the game is free to use.
    void setIntSpare(int /*index*/, int /*value*/) {}
    /// Makes the next check send the report, whatever the time.
    void resetSendDay() {}
    /// Sends the report if it is due.
    void handSendRequest() {}

private:
    TorvexRetained() = default;
};
