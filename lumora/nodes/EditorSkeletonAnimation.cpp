/*
 * Shows a skeleton held on a chosen frame by keeping the node's scheduled update off and calling
 * update() by hand. setFrame() remembers the request and poses the skeleton, and setAutoPlay()
 * rewinds to that remembered frame before it lets time run or stops it. The file setters only
 * record names; setAnimationScale() turns them into a load on this same node. onEnter() and
 * initialize() both bring the node back in line with autoPlay_.
 */
#include "lumora/nodes/EditorSkeletonAnimation.h"

#include <algorithm>

#include "skeleton/Atlas.h"

namespace lumora {

using skeleton::Atlas;

EditorSkeletonAnimation* EditorSkeletonAnimation::create() {
    return engine::create<EditorSkeletonAnimation>();
}

EditorSkeletonAnimation* EditorSkeletonAnimation::createWithData(skeleton::SkeletonData* data) {
    EditorSkeletonAnimation* const node = create();
    return node->initWithData(data) ? node : nullptr;
}

EditorSkeletonAnimation* EditorSkeletonAnimation::createWithJsonFile(const std::string& skeletonFile,
                                                                     Atlas* atlas, float scale) {
    EditorSkeletonAnimation* const node = create();
    return node->initWithJsonFile(skeletonFile, atlas, scale) ? node : nullptr;
}

EditorSkeletonAnimation* EditorSkeletonAnimation::createWithJsonFile(const std::string& skeletonFile,
                                                                     const std::string& atlasFile,
                                                                     float scale) {
    return createWithJsonFile(skeletonFile, Atlas::create(atlasFile), scale);
}

EditorSkeletonAnimation* EditorSkeletonAnimation::createWithBinaryFile(const std::string& skeletonFile,
                                                                       Atlas* atlas, float scale) {
    EditorSkeletonAnimation* const node = create();
    return node->initWithBinaryFile(skeletonFile, atlas, scale) ? node : nullptr;
}

EditorSkeletonAnimation* EditorSkeletonAnimation::createWithBinaryFile(const std::string& skeletonFile,
                                                                       const std::string& atlasFile,
                                                                       float scale) {
    return createWithBinaryFile(skeletonFile, Atlas::create(atlasFile), scale);
}

void EditorSkeletonAnimation::setAnimationScale(float scale) {
    // Until both names are known this returns without keeping the scale, so the scale has to be
    // set after the files.
    if (!dataFile_.empty() && !atlasFile_.empty())
        changeSkeleton(dataFile_, atlasFile_, scale);
}

void EditorSkeletonAnimation::changeSkeleton(const std::string& skeletonFile, const std::string& atlasFile,
                                             float scale) {
    initWithBinaryFile(skeletonFile, atlasFile, scale);
}

float EditorSkeletonAnimation::getDuration(const std::string& animation) const {
    const skeleton::Animation* const found = findAnimation(animation);
    return found ? found->duration : 0;
}

void EditorSkeletonAnimation::setFrame(const SkeletonFrame& frame) {
    // Stored even when no skeleton is loaded, so that a later setAutoPlay() can apply it.
    frame_ = frame;
    if (!getSkeletonData())
        return;
    const skeleton::Animation* const animation = findAnimation(frame.animation);
    if (!animation) {
        setToSetupPose();
        // Replaces whatever track 0 was playing, so that a later update cannot bring the old
        // animation back.
        setEmptyAnimation(0, 0);
        update(0);
        return;
    }
    setAnimation(0, frame.animation, frame.loop);
    // With a duration of 2, a time of 3 becomes 2 if the animation does not loop and stays 3 if it
    // does. A negative time becomes 0 in both cases.
    const float latest = frame.loop ? frame.time : animation->duration;
    update(std::max(0.0f, std::min(frame.time, latest)));
}

void EditorSkeletonAnimation::setAutoPlay(bool autoPlay) {
    autoPlay_ = autoPlay;
    if (!getSkeletonData())
        return;
    // Clearing the tracks leaves the bones where they were, so the setup pose has to be restored
    // as well.
    clearTracks();
    setToSetupPose();
    if (autoPlay) {
        scheduleUpdate();
    } else {
        unscheduleUpdate();
    }
    // Passes a copy, because setFrame() assigns its argument to frame_.
    setFrame(SkeletonFrame(frame_));
}

void EditorSkeletonAnimation::onEnter() {
    SkeletonNode::onEnter();
    // Entering a scene must not set a paused node in motion, whatever the base class has
    // scheduled.
    if (!autoPlay_)
        unscheduleUpdate();
}

void EditorSkeletonAnimation::initialize() {
    SkeletonNode::initialize();
    autoPlay_ = false;
    unscheduleUpdate();
}

}  // namespace lumora
