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

/// The playback state of a skeleton: which animations are playing and how far they have advanced.
///
/// Animations play on tracks. If two tracks animate the same property, the higher track wins. While any track
/// is playing, properties that no animation changes are reset to the setup pose. When all tracks are cleared,
/// the skeleton keeps its last pose.
class AnimationState {
public:
    /// Tracks are numbered from 0.
    static constexpr int maxTracks = 32;

    /// A pending notification for a listener.
    struct Notice {
        enum class Kind { Event, Completion };
        Kind kind;
        int track;
        /// The name of the event, or of the animation that reached its end.
        std::string name;
    };

    /// Creates a state without skeleton data, which has no animations to play.
    AnimationState() = default;
    explicit AnimationState(SkeletonData* data) : data_(data) {}

    /// Plays an animation from its start, replacing the track's current and queued animations. It starts
    /// advancing with the next update. Logs an error, changes nothing and returns false if there is no such
    /// animation or track.
    bool setAnimation(int track, std::string_view name, bool loop);
    /// Queues an animation to start when the track's last animation has played to its end once. Starts it
    /// immediately if the track is not playing. Fails in the same way as setAnimation().
    bool addAnimation(int track, std::string_view name, bool loop);
    /// Stops the track's animation and blends the properties that it changed back to the setup pose
    /// over `mixSeconds`.
    void setEmptyAnimation(int track, float mixSeconds);
    /// Calls setEmptyAnimation() on every playing track. Even if none is playing, the next update shows
    /// the setup pose.
    void setEmptyAnimations(float mixSeconds);
    /// Stops the track without reporting a completion and without changing the pose.
    void clearTrack(int track);
    void clearTracks();

    /// Sets how long animations that start from now on take to blend in from the previous pose.
    /// The default is 0.
    void setMix(float seconds) { mix_ = seconds; }

    /// Returns the track's current animation, even if it has finished and is holding its last pose. Returns
    /// null if there is none.
    const Animation* getCurrent(int track) const;
    /// Returns the seconds since the current animation started or last looped, or 0 if there is no animation.
    float getTrackTime(int track) const;
    void setTrackTime(int track, float seconds);

    void update(float dt);
    /// Applies the tracks to the skeleton's pose. The skeleton must use the same SkeletonData.
    void apply(Skeleton* skeleton);
    /// Returns whether an animation has been started since the last apply().
    bool hasNews() const { return hasNews_; }

    /// Removes and returns the oldest notice queued by update(), or nullopt if there is none. Notices
    /// stay queued until they are taken, but clearing a track or setting its animation discards that
    /// track's notices.
    std::optional<Notice> takeNotice();
    size_t getNoticeCount() const { return notices_.size(); }

private:
    struct Entry {
        // Null for an empty animation.
        const Animation* animation = nullptr;
        bool loop = false;
    };
    struct Track {
        Entry entry;
        float time = 0;
        bool playing = false;
        // True when a non-looping animation has finished and is holding its last pose.
        bool atEnd = false;

        // Until fadeTime reaches fadeDuration, the pose is blended in from `shown`.
        float fadeTime = 0;
        float fadeDuration = 0;
        bool takesShownPose = false;
        Pose shown;

        std::vector<Entry> queue;
    };

    /// Returns the animation. Logs an error and returns null if there is no such track or animation.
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
