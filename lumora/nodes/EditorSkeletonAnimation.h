#pragma once

#include <string>

#include "lumora/actions/SpineActionInstant.h"
#include "skeleton/SkeletonNode.h"

namespace lumora {

/// A skeleton that stands still at a time of an animation until it is told to play.
class EditorSkeletonAnimation : public skeleton::SkeletonNode {
public:
    static EditorSkeletonAnimation* create();
    // As in the base class.
    static EditorSkeletonAnimation* createWithData(skeleton::SkeletonData* data);
    static EditorSkeletonAnimation* createWithJsonFile(const std::string& skeletonFile,
                                                       skeleton::Atlas* atlas, float scale = 1);
    static EditorSkeletonAnimation* createWithJsonFile(const std::string& skeletonFile,
                                                       const std::string& atlasFile, float scale = 1);
    static EditorSkeletonAnimation* createWithBinaryFile(const std::string& skeletonFile,
                                                         skeleton::Atlas* atlas, float scale = 1);
    static EditorSkeletonAnimation* createWithBinaryFile(const std::string& skeletonFile,
                                                         const std::string& atlasFile, float scale = 1);

    /// The files count when the scale is set.
    void setDataFile(const std::string& file) { dataFile_ = file; }
    void setAtlasFile(const std::string& file) { atlasFile_ = file; }
    void setAnimationScale(float scale);
    /// Without a readable file the node has no skeleton.
    void changeSkeleton(const std::string& skeletonFile, const std::string& atlasFile, float scale);

    /// Seconds that an animation takes; 0 when there is none of that name.
    float getDuration(const std::string& animation) const;
    /// Shows the skeleton as it is at that time, or in its setup pose when there is no such animation. A time
    /// behind the end means the end, unless the animation loops.
    void setFrame(const SkeletonFrame& frame);
    /// Lets time pass.
    void step(float dt) { update(dt); }
    /// Plays from the current frame on, or goes back to it and stands still.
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
