/*
 * Checks that two shared facades pass calls on to an implementation that can be exchanged at run
 * time, and that they also work with a null one.
 */
#include <gtest/gtest.h>

#include "engine_ext/facades/OrvAd.h"
#include "engine_ext/facades/OrvAudio.h"

namespace orvprotocol {
namespace {

TEST(OrvAudioTest, RequestsReachTheInstalledImplementation) {
    struct Recorder : OrvAudioImpl {
        using OrvAudioImpl::playAudio;
        void playAudio(const std::string& bank, const std::string& event, bool flag,
                       const std::vector<AudioParam>& parameters) override {
            last = bank + " " + event + (flag ? " flag " : " ") + parameters.at(0).name;
        }
        std::string last;
    };
    const auto recorder = std::make_shared<Recorder>();
    OrvAudio* const audio = OrvAudio::getInstance();
    audio->setAudioImpl(recorder);
    std::vector<AudioParam> parameters(1);
    parameters[0].name = "speed";
    audio->playAudio("bank", "event", true, parameters);
    EXPECT_EQ(recorder->last, "bank event flag speed");

    // With no implementation, requests must pass without effect instead of reaching through a null
    // pointer.
    audio->setAudioImpl(nullptr);
    audio->playAudio("sound");
    audio->setEventVolume("bank", "event", 50);
    audio->setAudioImpl(std::make_shared<OrvAudioImpl>());
    // Only the test's own pointer is left, so the facade has let go of the replaced recorder.
    EXPECT_EQ(recorder.use_count(), 1);
}

TEST(OrvAdTest, WithoutAdsEachIsOverAtOnce) {
    int rewards = 0, closed = 0;
    const auto onReward = [&] { rewards++; };
    const auto onClosed = [&] { closed++; };
    OrvAd* const ads = OrvAd::getInstance();
    // A plain implementation and none at all must act alike: no video, no reward, and the closing
    // callback run before the call returns, so that a waiting caller goes on.
    for (const auto& none : {std::make_shared<OrvAdImpl>(), std::shared_ptr<OrvAdImpl>()}) {
        ads->setOrvAdImpl(none);
        closed = 0;
        EXPECT_FALSE(ads->hasVideo("level"));
        ads->show("level", onClosed);
        EXPECT_EQ(closed, 1);
        ads->showVideo("level", onReward, onClosed);
        EXPECT_EQ(closed, 2);
        // Callers may leave out the callbacks.
        ads->show("level", nullptr);
        ads->showVideo("level", nullptr, nullptr);
        ads->cancelShowCallback();
    }
    EXPECT_EQ(rewards, 0);
}

}  // namespace
}  // namespace orvprotocol
