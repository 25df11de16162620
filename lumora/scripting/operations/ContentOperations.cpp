#include "engine/sprite/ProgressTimer.h"
#include "lumora/scripting/ActionRunners.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "skeleton/SkeletonNode4.h"

/// Operations on what nodes show: images, skeletons, progress and counts.
namespace lumora {
namespace {

using engine::ProgressTimer;
using skeleton::SkeletonNode;
using skeleton::SkeletonNode4;

template <typename Skeleton>
void setSkin(Skeleton& skeleton, const std::string& skin) {
    skeleton.setSkin(skin);
    skeleton.setSlotsToSetupPose();
}

template <typename Skeleton>
void setAnimation(Skeleton& skeleton, const std::string& animation, bool isLoop) {
    skeleton.setAnimation(0, animation, isLoop);
}

void moveProgress(ProgressTimer& bar, TemporaryNumber duration, TemporaryNumber from, TemporaryNumber to,
                  const std::string& ease) {
    ProgressFromToQuorvelManager::ProgressFromToAsyn(&bar, duration, from, to, ease);
}

void countOnLabel(engine::Node& label, TemporaryNumber duration, TemporaryNumber from, TemporaryNumber to,
                  const std::string& ease) {
    LBNumberIncreaseQuorvelManager::LBNumberIncreaseAsyn(&label, duration, from, to, ease);
}

}  // namespace

OperationFamily getContentOperations() {
    OperationFamily family;
    family.steps = {
        // The names of images are read, and reported if they are missing, before the scene is looked up.
        {"setSpriteImage", "setSuborvSpriteImage",
         [](const std::string& key, const TemporaryText& image, QuorvelOrvManager& scene,
            QuorvelErrorInfo& error) { scene.setSpriteImage(key, image, error); }},
        {"setSpritePlist", "setSuborvSpritePlist",
         [](const std::string& key, const TemporaryText& sheet, const TemporaryText& frame,
            QuorvelOrvManager& scene,
            QuorvelErrorInfo& error) { scene.setSpritePlist(key, sheet, frame, error); }},

        {"setSpineSkeletonSkin", "setSubOrvSpineSkeletonSkin", setSkin<SkeletonNode>},
        {"setSpineSkelFrame", "setSubOrvSpineSkelFrame", setAnimation<SkeletonNode>},
        {"setSpine4SkeletonSkin", "setSubOrvSpine4SkeletonSkin", setSkin<SkeletonNode4>},
        {"setSpine4SkelFrame", "setSubOrvSpine4SkelFrame", setAnimation<SkeletonNode4>},

        {"orvProgressBar", "sceneProgressBar", &QuorvelOrvManager::orvProgressBar},
        {"progressBarUpdate", "sceneProgressBarUpdate", moveProgress},
        {"labelNumberIncrease", "sceneLabelNumberIncrease", countOnLabel},
    };
    return family;
}

}  // namespace lumora
