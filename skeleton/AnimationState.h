#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RefPtr.h"
#include "skeleton/Animation.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

class Skeleton;

/// Which animations a skeleton plays, and how far they are.
///
/// Animations play on tracks; where two tracks change the same thing the higher one wins. While any track
/// plays, what no animation changes stands in the setup pose. With all tracks cleared the last pose stays.
class AnimationState {
public:
    /// Tracks are counted from 0.
    static constexpr int maxTracks = 32;

    /// Something to tell a listener.
    struct Notice {
        enum class Kind { Event, Completion };
        Kind kind;
        int track;
        /// Of the event, or of the animation that completed a pass.
        std::string name;
    };

    /// Without data there are no animations.
    AnimationState() = default;
    explicit AnimationState(SkeletonData* data) : data_(data) {}

    /// Plays an animation from its start instead of what the track plays. It advances from the next update
    /// on. False, with a log line, and nothing changes, when there is no such animation or track.
    bool setAnimation(int track, std::string_view name, bool loop);
    /// Plays an animation after the track's last one has completed a pass.
    bool addAnimation(int track, std::string_view name, bool loop);
    /// Lets the track play nothing: what it changed goes back to the setup pose within that time.
    void setEmptyAnimation(int track, float mixSeconds);
    /// The same for all tracks that play. When none does, the next update still shows the setup pose.
    void setEmptyAnimations(float mixSeconds);
    /// Completes nothing and changes no pose.
    void clearTrack(int track);
    void clearTracks();

    /// How long an animation that is set or added later takes to replace the pose shown before; 0 at first.
    void setMix(float seconds) { mix_ = seconds; }

    /// The animation that the track plays or holds at its end, or null.
    const Animation* getCurrent(int track) const;
    /// Seconds since the start of the current pass; 0 without an animation.
    float getTrackTime(int track) const;
    void setTrackTime(int track, float seconds);

    void update(float dt);
    /// Poses the skeleton, which must have the same data.
    void apply(Skeleton* skeleton);
    /// Whether a track plays something that no apply() has shown yet.
    bool hasNews() const { return hasNews_; }

    /// Takes the oldest notice that updates left; they wait until they are taken. Clearing a track or setting
    /// its animation drops those of the track.
    std::optional<Notice> takeNotice();
    size_t getNoticeCount() const { return notices_.size(); }

private:
    struct Entry {
        // Null plays nothing.
        const Animation* animation = nullptr;
        bool loop = false;
    };
    struct Track {
        Entry entry;
        float time = 0;
        bool playing = false;
        // An animation that does not loop holds its last pose.
        bool atEnd = false;

        // While fadeTime has not reached fadeDuration the pose comes over from `shown`.
        float fadeTime = 0;
        float fadeDuration = 0;
        bool takesShownPose = false;
        Pose shown;

        std::vector<Entry> queue;
    };

    /// Null, with a log line, when there is no such track or animation.
    const Animation* find(int track, std::string_view name) const;
    Track* playingTrack(int track);
    const Track* playingTrack(int track) const;
    void start(Track* track, Entry entry, float mixSeconds);
    void setEntry(int track, Entry entry, float mixSeconds);
    void advance(int index, float dt);
    void startNext(Track* track, float time);
    void noteEvents(int track, float from, float to);
    void dropNotices(int track);

    engine::RefPtr<SkeletonData> data_;
    std::vector<Track> tracks_;
    std::vector<Notice> notices_;
    float mix_ = 0;
    bool hasNews_ = false;
};

}  // namespace skeleton
