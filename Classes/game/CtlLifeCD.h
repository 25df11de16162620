#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Trackable.h"

/// Custom event: the time until the next life has changed. Its data is the address of the text, such as
/// "26:40", valid during the event.
inline constexpr char EVENT_LIFE_CD_UPDATE[] = "EVENT_LIFE_CD_UPDATE";

/// A duration in decimal texts.
struct deltaTime {
    std::string hours;
    std::string minutes;
    std::string seconds;
};

/// Gives lost lives back, one every `game::_game_cd_life` seconds, also for the time that the program did not
/// run. Main thread only.
class CtlLifeCD : public engine::Trackable {
public:
    static CtlLifeCD* getInstance();

    /// Begins a period, or goes on with the stored one. Nothing with full lives or while it runs.
    void start();
    void stop();

    /// Adds the lives that are due by now. Called every second while the countdown runs.
    void update();
    /// The same for a period that began `elapsedSeconds` ago.
    void recoverLife(int64_t elapsedSeconds);

    /// Minutes and seconds until the next life, such as "26:40".
    std::string getCDStr() const;

    static deltaTime getDeltaTime(int64_t seconds);
    /// Minutes and seconds with two digits each; hours are not shown.
    static std::string formatTimeWithSecond(int64_t seconds);

private:
    CtlLifeCD() = default;

    void sendTimeLeft() const;

    bool running_ = false;
};
