#include "skeleton/AnimationState.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Log.h"
#include "skeleton/Skeleton.h"

namespace skeleton {

namespace {

constexpr float forever = std::numeric_limits<float>::infinity();

}  // namespace

const Animation* AnimationState::find(int track, std::string_view name) const {
    const Animation* animation = data_ ? data_->findAnimation(name) : nullptr;
    const bool found = animation && track >= 0 && track < maxTracks;
    if (data_ && !found) {
        engine::log("Skeleton: no animation \"%.*s\" for track %d", static_cast<int>(name.size()),
                    name.data(), track);
    }
    return found ? animation : nullptr;
}

const AnimationState::Track* AnimationState::playingTrack(int track) const {
    const bool exists = track >= 0 && static_cast<size_t>(track) < tracks_.size();
    return exists && tracks_[track].playing ? &tracks_[track] : nullptr;
}

AnimationState::Track* AnimationState::playingTrack(int track) {
    return const_cast<Track*>(std::as_const(*this).playingTrack(track));
}

void AnimationState::start(Track* track, Entry entry, float mixSeconds) {
    track->entry = entry;
    track->time = 0;
    track->playing = true;
    track->atEnd = false;
    track->fadeTime = 0;
    track->fadeDuration = mixSeconds;
    track->takesShownPose = mixSeconds > 0;
    hasNews_ = true;
}

void AnimationState::setEntry(int track, Entry entry, float mixSeconds) {
    if (static_cast<size_t>(track) >= tracks_.size())
        tracks_.resize(track + 1);
    dropNotices(track);
    tracks_[track].queue.clear();
    start(&tracks_[track], entry, mixSeconds);
}

bool AnimationState::setAnimation(int track, std::string_view name, bool loop) {
    const Animation* animation = find(track, name);
    if (animation)
        setEntry(track, {animation, loop}, mix_);
    return animation;
}

bool AnimationState::addAnimation(int track, std::string_view name, bool loop) {
    Track* const playing = playingTrack(track);
    if (!playing)
        return setAnimation(track, name, loop);
    const Animation* animation = find(track, name);
    if (animation)
        playing->queue.push_back({animation, loop});
    return animation;
}

void AnimationState::setEmptyAnimation(int track, float mixSeconds) {
    if (data_ && track >= 0 && track < maxTracks)
        setEntry(track, {}, mixSeconds);
}

void AnimationState::setEmptyAnimations(float mixSeconds) {
    bool any = false;
    for (size_t i = 0; i < tracks_.size(); ++i) {
        if (tracks_[i].playing) {
            setEmptyAnimation(static_cast<int>(i), mixSeconds);
            any = true;
        }
    }
    if (!any)
        setEmptyAnimation(0, mixSeconds);
}

void AnimationState::clearTrack(int track) {
    if (Track* playing = playingTrack(track)) {
        playing->playing = false;
        playing->queue.clear();
        dropNotices(track);
    }
}

void AnimationState::clearTracks() {
    for (size_t i = 0; i < tracks_.size(); ++i)
        clearTrack(static_cast<int>(i));
}

const Animation* AnimationState::getCurrent(int track) const {
    const Track* playing = playingTrack(track);
    return playing ? playing->entry.animation : nullptr;
}

float AnimationState::getTrackTime(int track) const {
    return getCurrent(track) ? tracks_[track].time : 0;
}

void AnimationState::setTrackTime(int track, float seconds) {
    if (getCurrent(track) && std::isfinite(seconds)) {
        tracks_[track].time = std::max(seconds, 0.0f);
        tracks_[track].atEnd = false;
    }
}

void AnimationState::update(float dt) {
    const float passed = std::isfinite(dt) ? std::max(dt, 0.0f) : 0;
    for (size_t i = 0; i < tracks_.size(); ++i) {
        if (tracks_[i].playing)
            advance(static_cast<int>(i), passed);
    }
}

void AnimationState::advance(int index, float dt) {
    Track& track = tracks_[index];
    track.fadeTime += dt;
    const bool emptied = !track.entry.animation && track.fadeTime >= track.fadeDuration;
    if ((track.atEnd || emptied) && !track.queue.empty())
        startNext(&track, 0);
    if (track.atEnd || !track.entry.animation)
        return;

    const Animation& animation = *track.entry.animation;
    const float before = track.time;
    track.time += dt;
    if (track.time < animation.duration) {
        noteEvents(index, before, track.time);
        return;
    }
    noteEvents(index, before, forever);
    notices_.push_back({Notice::Kind::Completion, index, animation.name});
    if (!track.queue.empty()) {
        startNext(&track, track.time - animation.duration);
        noteEvents(index, 0, track.time);
    } else if (track.entry.loop) {
        track.time = animation.duration > 0 ? std::fmod(track.time, animation.duration) : 0;
        noteEvents(index, 0, track.time);
    } else {
        track.time = animation.duration;
        track.atEnd = true;
    }
}

void AnimationState::startNext(Track* track, float time) {
    const Entry next = track->queue.front();
    track->queue.erase(track->queue.begin());
    start(track, next, mix_);
    track->time = time;
    track->fadeTime = time;
}

void AnimationState::noteEvents(int track, float from, float to) {
    for (const EventKey& event : tracks_[track].entry.animation->events) {
        if (event.time >= from && event.time < to)
            notices_.push_back({Notice::Kind::Event, track, event.name});
    }
}

void AnimationState::dropNotices(int track) {
    std::erase_if(notices_, [=](const Notice& notice) { return notice.track == track; });
}

std::optional<AnimationState::Notice> AnimationState::takeNotice() {
    if (notices_.empty())
        return {};
    Notice notice = std::move(notices_.front());
    notices_.erase(notices_.begin());
    return notice;
}

void AnimationState::apply(Skeleton* skeleton) {
    hasNews_ = false;
    if (std::none_of(tracks_.begin(), tracks_.end(), [](const Track& track) { return track.playing; }))
        return;
    Pose& pose = skeleton->getPose();
    for (Track& track : tracks_) {
        if (track.takesShownPose) {
            track.shown = pose;
            track.takesShownPose = false;
        }
    }
    pose = data_->setupPose;
    for (const Track& track : tracks_) {
        if (!track.playing)
            continue;
        if (track.entry.animation)
            track.entry.animation->apply(track.time, &pose);
        if (track.fadeTime < track.fadeDuration)
            pose.blendTowards(track.shown, 1 - track.fadeTime / track.fadeDuration);
    }
}

}  // namespace skeleton
