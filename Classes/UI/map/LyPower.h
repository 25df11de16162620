#pragma once

#include <string>

#include "Classes/UI/dialogs/Dialog.h"

namespace engine {
class EventListener;
class ProgressTimer;
}  // namespace engine

/// The custom event that is dispatched when a power screen that has refilled the lives is closed.
inline constexpr char EVENT_START_UNLOCK_LEVEL[] = "EVENT_START_UNLOCK_LEVEL";

/// The power screen, which turns the power fruits into a full set of lives in four seconds. The map opens it
/// only while `game::_powerSystemEnable` is set.
class LyPower : public Dialog {
public:
    /// The first level at which lives are made from fruits.
    static constexpr int firstLevel = 11;

    /// Creates the screen from a scene file, owned by the release pool. Returns null if the file cannot be
    /// read.
    static LyPower* Layer(const std::string& file);

    LyPower();

    /// Sets whether closing the finished screen dispatches EVENT_START_UNLOCK_LEVEL.
    void setCallbackFlag(bool flag) { callbackFlag_ = flag; }

    /// Sends the fruits into the box, one after the other.
    void powerMakeStart();
    /// Flies the fruit with the number `number`, from 1 to 5, into the box.
    void bezierFly(engine::Sprite* fruit, int number);
    /// Flies the power out of the box, refills the lives and offers the close button.
    void powerMakeFinish();

    /// Starts the timer that calls updateTime() every second.
    void startScheduleUpdateTime();
    void updateTime();
    /// Moves the bar on, or finishes if the time is up.
    void refreshUI();
    /// Moves the bar to where it should be in a second.
    void updateProgress();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;

protected:
    ~LyPower() override;

private:
    /// Returns the number of fruits to show, after correcting the stored count.
    static int countFruits();
    void startMaking();
    void refillLives();
    void onClose();

    engine::RefPtr<engine::ProgressTimer> progressBar_;
    engine::RefPtr<engine::EventListener> refreshListener_;
    int remainingSteps_ = 0;
    int totalSteps_ = 0;
    float shownPercent_ = 0;
    bool finished_ = false;
    bool callbackFlag_ = false;
};

/// The loader for the node type "LyPower".
class LyPowerLoader : public SceneClassLoader<LyPower> {};
