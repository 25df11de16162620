#pragma once

/// Counts the time of play of each day. It is not implemented yet.
class GameTimeDataMonitor {
public:
    static GameTimeDataMonitor* getInstance() {
        static auto* const instance = new GameTimeDataMonitor();
        return instance;
    }

    void onLeverStartOrEnd() {}
    void onApplicationPause() {}
    void onApplicationResume() {}

private:
    GameTimeDataMonitor() = default;
};
