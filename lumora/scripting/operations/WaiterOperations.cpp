#include "lumora/scripting/operations/OperationFamilies.h"

/// Operations that tell the state of what the tree waits for. Their texts say what that is, but each
/// operation tells the state of whatever the tree started last.
namespace lumora {
namespace {

using behaviour::Status;

Status getStateOf(ScriptCall& call, const std::string& /*what*/) {
    return call.tree.getWaitableState();
}

Status getSubSceneStateOf(ScriptCall& call, const std::string& /*path*/, const std::string& /*what*/) {
    return call.tree.getWaitableState();
}

Status getTreeState(ScriptCall& call) {
    call.tree.onTreeStepStart("");
    return call.tree.getWaitableState();
}

}  // namespace

OperationFamily getWaiterOperations() {
    OperationFamily family;
    family.values = {
        {"getWaitableState", [](ScriptCall& call) { return call.tree.getWaitableState(); }},
        {"getTreeState", getTreeState},
        {"getTimeLineState",
         [](ScriptCall& call, const std::string& /*sequenceId*/) { return getTreeState(call); }},
        {"getRewardVideoAdsState",
         [](ScriptCall& call, const std::string& /*placement*/) { return call.tree.takeWaitableState(); }},
        {"getInterstitialAdsState", getStateOf},
        {"getNotifyDevelopmentState", getStateOf},
        {"getRotationAnimState", getStateOf},
        {"getScaleAnimState", getStateOf},
        {"getLoopState", getStateOf},
        {"getSubOrvTreeState", getStateOf},
        {"getNodeAnimState", getSubSceneStateOf},
        {"getSuborvTimeLineState", getSubSceneStateOf},
        {"getSuborvRotationAnimState", getSubSceneStateOf},
        {"getSuborvScaleAnimState", getSubSceneStateOf},
    };
    return family;
}

}  // namespace lumora
