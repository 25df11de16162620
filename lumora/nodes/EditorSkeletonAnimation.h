#pragma once

#include <string>

#include "lumora/actions/SpineActionInstant.h"
#include "skeleton/SkeletonNode.h"

namespace lumora {

/// A skeleton that stays paused on one frame of an animation until setAutoPlay(true) is called.
class EditorSkeletonAnimation : public skeleton::SkeletonNode {
public:
    static EditorSkeletonAnimation* create();
    // These work like the SkeletonNode functions of the same names.
    static EditorSkeletonAnimation* createWithData(skeleton::SkeletonData* data);
    static EditorSkeletonAnimation* createWithJsonFile(const std::string& skeletonFile,
                                                       skeleton::Atlas* atlas, float scale = 1);
    static EditorSkeletonAnimation* createWithJsonFile(const std::string& skeletonFile,
                                                       const std::string& atlasFile, float scale = 1);
    static EditorSkeletonAnimation* createWithBinaryFile(const std::string& skeletonFile,
                                                         skeleton::Atlas* atlas, float scale = 1);
    static EditorSkeletonAnimation* createWithBinaryFile(const std::string& skeletonFile,
                                                         const std::string& atlasFile, float scale = 1);

    /// Sets the skeleton file. It and the atlas file are not loaded until setAnimationScale() is called.
    void setDataFile(const std::string& file) { dataFile_ = file; }
    void setAtlasFile(const std::string& file) { atlasFile_ = file; }
    /// Loads the skeleton at this scale. Does nothing unless both files have been set.
    void setAnimationScale(float scale);
    /// Replaces the skeleton with one from a binary file. If loading fails, the node has no skeleton.
    void changeSkeleton(const std::string& skeletonFile, const std::string& atlasFile, float scale);

    /// Returns the duration of the animation in seconds, or 0 if there is none with that name.
    float getDuration(const std::string& animation) const;
    /// Poses the skeleton at the frame's time, or in its setup pose if there is no such animation. A time
    /// past the end is clamped to the end unless the animation loops.
    void setFrame(const SkeletonFrame& frame);
    /// Advances the animation by `dt` seconds.
    void step(float dt) { update(dt); }
    /// Returns to the frame last passed to setFrame(), then plays from there if `autoPlay` is true and pauses
    /// there otherwise.
    void setAutoPlay(bool autoPlay);

    void onEnter() override;

protected:
    void initialize() override;

private:
    std::string dataFile_;
    std::string atlasFile_;
    SkeletonFrame frame_;
    bool autoPlay_ = false;
};

}  // namespace lumora
