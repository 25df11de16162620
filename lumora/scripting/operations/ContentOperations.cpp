/*
 * Lets a script change what a node displays. Images and progress bars are set through the scene
 * manager by key, while skeletons and running numbers are found as typed nodes and driven
 * directly. Both routes start from the ScriptCall, which picks the tree's own scene or an embedded
 * one, so one body serves both names of its table entry. When a lookup fails, the body does
 * nothing more and the error travels back in the call.
 */
#include "engine/sprite/ProgressTimer.h"
#include "lumora/scripting/ActionRunners.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "skeleton/SkeletonNode4.h"

/// Operations on what nodes show: images, skeletons, progress and counts.
namespace lumora {
namespace {

using skeleton::SkeletonNode;
using skeleton::SkeletonNode4;

// ---- Images. Their names are temporary texts. They are read, and reported if they are missing, before the
// scene is looked up.

void setSpriteImage(ScriptCall& call, const std::string& key, const std::string& imageName) {
    const std::string image = call.getText(imageName);
    if (const QuorvelOrvManager* const scene = call.findScene())
        scene->setSpriteImage(key, image, call.error);
}

void setSpritePlist(ScriptCall& call, const std::string& key, const std::string& sheetName,
                    const std::string& frameName) {
    // The sheet is read in its own statement before the frame, so two missing names are reported
    // in that order.
    const std::string sheet = call.getText(sheetName);
    const std::string frame = call.getText(frameName);
    if (const QuorvelOrvManager* const scene = call.findScene())
        scene->setSpritePlist(key, sheet, frame, call.error);
}

// ---- Skeletons

template <typename Skeleton>
void setSkin(ScriptCall& call, const std::string& key, const std::string& skin) {
    // The node must be of this very skeleton type. A key that belongs to another kind of node
    // gives null and an error, and the skin stays as it was.
    if (Skeleton* const skeleton = call.findNode<Skeleton>(key)) {
        skeleton->setSkin(skin);
        // In Spine, changing the skin alone can leave slots with attachments from the earlier one.
        // Going back to the setup pose makes the slots pick theirs from the new skin.
        skeleton->setSlotsToSetupPose();
    }
}

template <typename Skeleton>
void setAnimation(ScriptCall& call, const std::string& key, const std::string& animation, bool isLoop) {
    // Track 0 is used for each call, so a new animation replaces the one on that track instead of
    // mixing with it.
    if (Skeleton* const skeleton = call.findNode<Skeleton>(key))
        skeleton->setAnimation(0, animation, isLoop);
}

// ---- Progress and counts

void setProgress(ScriptCall& call, const std::string& key, float percentage) {
    if (const QuorvelOrvManager* const scene = call.findScene())
        scene->orvProgressBar(key, percentage, call.error);
}

/// Changes a number that a T shows from one value to another. The duration and the two values are temporary
/// numbers.
template <typename T, auto start>
void changeNumber(ScriptCall& call, const std::string& key, const std::string& durationName,
                  const std::string& fromName, const std::string& toName, const std::string& ease) {
    // The node comes first: if it is missing or not a T, the temporary numbers are not read and
    // cause no reports of their own.
    T* const node = call.findNode<T>(key);
    if (!node)
        return;
    // A missing number reads as 0 and does not stop the change.
    const float duration = call.getNumber(durationName);
    const float from = call.getNumber(fromName);
    const float to = call.getNumber(toName);
    start(node, duration, from, to, ease);
}

}  // namespace

OperationFamily getContentOperations() {
    OperationFamily family;
    family.steps = {
        {"setSpriteImage", "setSuborvSpriteImage", setSpriteImage},
        {"setSpritePlist", "setSuborvSpritePlist", setSpritePlist},

        {"setSpineSkeletonSkin", "setSubOrvSpineSkeletonSkin", setSkin<SkeletonNode>},
        {"setSpineSkelFrame", "setSubOrvSpineSkelFrame", setAnimation<SkeletonNode>},
        {"setSpine4SkeletonSkin", "setSubOrvSpine4SkeletonSkin", setSkin<SkeletonNode4>},
        {"setSpine4SkelFrame", "setSubOrvSpine4SkelFrame", setAnimation<SkeletonNode4>},

        {"orvProgressBar", "sceneProgressBar", setProgress},
        {"progressBarUpdate", "sceneProgressBarUpdate",
         changeNumber<engine::ProgressTimer, ProgressFromToQuorvelManager::ProgressFromToAsyn>},
        {"labelNumberIncrease", "sceneLabelNumberIncrease",
         changeNumber<engine::Node, LBNumberIncreaseQuorvelManager::LBNumberIncreaseAsyn>},
    };
    return family;
}

}  // namespace lumora
