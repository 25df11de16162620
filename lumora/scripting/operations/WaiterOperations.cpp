#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

using behaviour::Status;
using orv::OrvBehaviacTree;

/// The state of what the tree waits for. The texts say what that is, but each operation tells the state of
/// whatever the tree started last.
Status getState(OrvBehaviacTree& tree, const std::string& /*what*/) {
    return tree.getWaitableState();
}

Status getSubSceneState(OrvBehaviacTree& tree, const std::string& /*path*/, const std::string& /*what*/) {
    return tree.getWaitableState();
}

}  // namespace

OperationFamily getWaiterOperations() {
    OperationFamily family;
    family.values = {
        {"getWaitableState", &OrvBehaviacTree::getWaitableState},
        {"getTreeState",
         [](OrvBehaviacTree& tree) {
             tree.onTreeStepStart("");
             return tree.getWaitableState();
         }},
        {"getTimeLineState",
         [](OrvBehaviacTree& tree, const std::string& /*sequenceId*/) {
             tree.onTreeStepStart("");
             return tree.getWaitableState();
         }},
        {"getRewardVideoAdsState",
         [](OrvBehaviacTree& tree, const std::string& /*placement*/) { return tree.takeWaitableState(); }},
        {"getInterstitialAdsState", getState},
        {"getNotifyDevelopmentState", getState},
        {"getRotationAnimState", getState},
        {"getScaleAnimState", getState},
        {"getLoopState", getState},
        {"getSubOrvTreeState", getState},
        {"getNodeAnimState", getSubSceneState},
        {"getSuborvTimeLineState", getSubSceneState},
        {"getSuborvRotationAnimState", getSubSceneState},
        {"getSuborvScaleAnimState", getSubSceneState},
    };
    return family;
}

}  // namespace lumora
