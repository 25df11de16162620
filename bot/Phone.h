#pragma once

#include <optional>
#include <random>

#include "services/Services.h"
#include "tests/tools/FakeAdLayer.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/SampleContent.h"

namespace bot {

/// A newly installed phone that the game runs on with its whole SDK: an empty storage, ad networks, and
/// servers. The networks and servers fail at random, which the seeds decide. It starts threads, and needs a
/// SteppedEngine to launch the game.
class Phone {
public:
    /// Adds the settings that the SDK needs to `content`.
    Phone(const SampleContent& content, unsigned seed);
    ~Phone();

    /// Launches the game as the app does, which starts the SDK.
    static void launch();
    /// Must be called in every frame. Now and then it hands over the servers' answers, and waits until the
    /// game's threads have dealt with them, so that every run gets them in the same frame.
    void onFrame();

    FakeAdLayer& java() { return java_; }
    /// Returns whether the ad of a network covers the game.
    bool hasOpenAd() const { return !java_.openAd.empty(); }

    /// Changes how the ad networks behave from now on.
    void changeNetworks(std::mt19937& random);
    /// Ends the ad that covers the game, if there is one. A video may or may not have earned its reward.
    void closeAd(std::mt19937& random);
    /// Offers a hot update that replaces some assets by equal ones.
    void offerPatch(std::mt19937& random);

private:
    void answerCalls();

    FakeDevice storage_;
    std::optional<Services> services_{std::in_place};
    FakeAdLayer java_;
    int framesUntilAnswers_ = 0;
    int patchVersion_ = 0;
};

}  // namespace bot
