#pragma once

#include <cstdint>
#include <string>

#include "Classes/game/Singleton.h"
#include "engine/base/Trackable.h"

/// The custom event that is dispatched when the time until the next life changes. Its data points to a
/// std::string such as "26:40", which is valid only during the event.
inline constexpr char EVENT_LIFE_CD_UPDATE[] = "EVENT_LIFE_CD_UPDATE";

/// A duration split into its parts, each as a decimal string.
struct deltaTime {
    std::string hours;
    std::string minutes;
    std::string seconds;
};

/// The countdown that restores lost lives, one every `game::_game_cd_life` seconds. Time during which the
/// game was not running counts too. If the phone's clock is set back, the countdown begins anew. Main thread
/// only.
class CtlLifeCD : public engine::Trackable, public Singleton<CtlLifeCD> {
public:
    /// Starts a new countdown, or resumes the stored one. Does nothing if lives are full or the countdown is
    /// already running.
    void start();
    void stop();

    /// Adds the lives that are due by now. Called every second while the countdown runs.
    void update();
    /// Works like update(), for a countdown that started `elapsedSeconds` ago.
    void recoverLife(int64_t elapsedSeconds);

    /// Returns the minutes and seconds until the next life, such as "26:40".
    std::string getCDStr() const;

    static deltaTime getDeltaTime(int64_t seconds);
    /// Formats a duration as "MM:SS". Whole hours are dropped.
    static std::string formatTimeWithSecond(int64_t seconds);

private:
    void sendTimeLeft() const;

    bool running_ = false;
};
