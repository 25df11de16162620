#pragma once

#include <functional>
#include <optional>
#include <random>
#include <stdexcept>
#include <string>

#include "bot/FrameWatch.h"
#include "bot/Phone.h"
#include "bot/Task.h"
#include "tests/tools/FakeAds.h"
#include "tests/tools/FindNodes.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/PlayedLevel.h"
#include "tests/tools/RecordingBridge.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

namespace bot {

/// Something that is wrong with the game. It ends the play.
class Fault : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The game with the sample content in this process, and the watch over it. Operations that find something
/// wrong throw a Fault. There can be only one session in a process.
class Session {
public:
    /// With a seed, the game runs on a Phone with the whole SDK. One player then goes on from play to play.
    explicit Session(std::optional<unsigned> phoneSeed = std::nullopt);

    SteppedEngine& stage() { return stage_; }
    PlayedLevel& level() { return level_; }
    /// Returns null without a phone.
    Phone* phone() { return phone_ ? &*phone_ : nullptr; }
    /// Returns what stands for the ads if there is no phone.
    FakeAds& ads() { return *ads_; }
    RecordingBridge& java() { return phone_ ? phone_->java() : java_; }
    /// Returns the player's own generator, which leaves the game's numbers alone.
    std::mt19937& random() { return random_; }
    /// Returns a number from 0 to `count` - 1 from that generator.
    int roll(size_t count) { return static_cast<int>(random_() % count); }

    /// Starts anew on an empty scene, with a player who has just reached the task's level. The random numbers
    /// depend on the level and `seed`; the pools, the clock and the ads stay as the last play has left them.
    /// The frames and steps are counted in the task, which must outlive the play.
    void begin(Task& task, unsigned seed);
    /// Marks the start of a move or any other step, and checks the log. Ends the play with a Fault if this is
    /// the task's last step.
    void beginStep();

    /// Steps until the board is at rest and takes a move, checks it, and returns true. Returns false once the
    /// level is won or lost instead.
    bool awaitTurn();
    /// Steps until the scene has a node of the class. `name` is for the Fault if it has none after a minute.
    template <typename T>
    void await(const char* name);

    /// Clears the scene, and checks that nothing of the level stays behind outside the pools.
    void end();
    /// Empties the pools after end(), and checks that no more nodes, timers and listeners are left than at
    /// the start of the session.
    void checkPiles();

    /// Draws the scene as it is, and saves it as a PNG file. Returns false if the scene is empty, or if that
    /// fails.
    bool savePicture(const std::string& path);

private:
    struct Census {
        int nodes;
        int timers;
        int listeners;
    };

    /// Empties the pools, and counts what is left.
    Census takeCensus();
    void preloadSounds();
    void onFrameEnd(double milliseconds);
    void checkLog();
    void waitUntil(const std::function<bool()>& isDone, const std::string& complaint);

    LogCapture log_;
    RecordingBridge java_;
    FreshProgress progress_;
    SampleContent content_;
    FrameWatch frames_;
    std::optional<Phone> phone_;
    std::optional<FakeAds> ads_;
    SteppedEngine stage_;
    PlayedLevel level_{stage_};
    std::mt19937 random_;
    Census atStart_{};
    /// Takes the counts between plays.
    Task noTask_;
    Task* task_ = &noTask_;
};

template <typename T>
void Session::await(const char* name) {
    waitUntil([this] { return !findNodes<T>(stage_.scene().get()).empty(); },
              std::string(name) + " does not appear");
}

}  // namespace bot
