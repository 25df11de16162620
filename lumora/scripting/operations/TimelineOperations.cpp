#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/TimelineWaiters.h"

/// Operations on timelines. Only playTimeLine() reports an embedded scene that is missing. Otherwise there is
/// nothing to stop, waiting fails at once, and the callback tree does not run.
namespace lumora {
namespace {

void play(ScriptCall& call, const std::string& sequenceId) {
    if (QuorvelOrvManager* const scene = call.findScene())
        scene->playTimeLine(sequenceId);
}

void playAndWait(ScriptCall& call, const std::string& sequenceId) {
    call.tree.clearPolled();
    call.tree.startWaiting(
        engine::adopt(new PlayTimelineWaiter(&call.tree, call.findOptionalScene(), sequenceId)), call.error);
}

void playAndCall(ScriptCall& call, const std::string& sequenceId, const std::string& callbackTree) {
    engine::adopt(
        new PlayTimeLineAsyncWaiter(&call.getOwnScene(), callbackTree, call.findOptionalScene(), sequenceId))
        ->start(call.error);
}

void stop(ScriptCall& call) {
    if (QuorvelOrvManager* const scene = call.findOptionalScene())
        scene->stopTimeLine();
}

}  // namespace

OperationFamily getTimelineOperations() {
    OperationFamily family;
    family.steps = {
        {"playTimeLine", "playSuborvTimeLine", play},
        {"playTimeLineWait", "playSuborvTimeLineWait", playAndWait},
        {"playTimeLineWithCallBack", "playSuborvTimeLineWithCallBack", playAndCall},
        {"stopTimeLine", "stopSuborvTimeLine", stop},
    };
    return family;
}

}  // namespace lumora
