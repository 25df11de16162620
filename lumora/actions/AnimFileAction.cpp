#include "lumora/actions/AnimFileAction.h"

namespace lumora {
namespace {

/// The steps of one property. It may be stopped while the other tracks go on, and then does nothing more.
class Track : public engine::Sequence {
public:
    void update(float progress) override {
        if (target_)
            Sequence::update(progress);
    }
    void stop() override {
        if (target_)
            Sequence::stop();
    }
};

}  // namespace

AnimFileAction* AnimFileAction::create(const std::map<std::string, Steps>& tracks) {
    return engine::create<AnimFileAction>(tracks);
}

bool AnimFileAction::init(const std::map<std::string, Steps>& tracks) {
    engine::RefVector<engine::FiniteTimeAction> all;
    for (const auto& [property, steps] : tracks) {
        Track* const track = engine::create<Track>(steps);
        tracks_[property] = track;
        all.pushBack(track);
    }
    return Spawn::init(all);
}

void AnimFileAction::giveWayTo(const AnimFileAction& newer) {
    for (const auto& [property, track] : tracks_) {
        if (newer.tracks_.contains(property))
            track->stop();
    }
}

}  // namespace lumora
