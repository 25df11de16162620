/*
 * Plays and stops the timelines of the tree's own scene or an embedded one. A script can start a
 * sequence and go on, hold its tree until the waiter is done, or name another tree to run
 * afterwards.
 */
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/TimelineWaiters.h"

/// Operations on timelines. Without the scene or the sequence, which is reported, waiting fails at once and
/// the callback tree does not run.
namespace lumora {
namespace {

void play(ScriptCall& call, const std::string& sequenceId) {
    if (QuorvelOrvManager* const scene = call.findScene())
        scene->playTimeLine(sequenceId);
}

void playAndWait(ScriptCall& call, const std::string& sequenceId) {
    call.tree.clearPolled();
    call.tree.startWaiting(engine::adopt(new PlayTimelineWaiter(&call.tree, call.findScene(), sequenceId)),
                           call.error);
}

// The callback tree belongs to the caller's own scene, whereas the sequence belongs to the scene
// that the call acts on. With an embedded scene these are two different managers, so their order
// in the constructor matters.
void playAndCall(ScriptCall& call, const std::string& sequenceId, const std::string& callbackTree) {
    engine::adopt(
        new PlayTimeLineAsyncWaiter(&call.getOwnScene(), callbackTree, call.findScene(), sequenceId))
        ->start(call.error);
}

void stop(ScriptCall& call) {
    // No sequence is named, so a script cannot choose which one to stop.
    if (QuorvelOrvManager* const scene = call.findScene())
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
