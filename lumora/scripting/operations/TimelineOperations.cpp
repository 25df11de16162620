#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/TimelineWaiters.h"

namespace lumora {
namespace {

using orv::OrvBehaviacTree;

// These operations do not report an embedded scene that is missing: there is nothing to stop, waiting fails
// at once, and the callback tree does not run.

void stop(QuorvelOrvManager* scene, QuorvelErrorInfo& error) {
    error = {};
    if (scene)
        scene->stopTimeLine();
}

void playAndWait(OrvBehaviacTree& tree, QuorvelOrvManager* scene, const std::string& sequenceId,
                 QuorvelErrorInfo& error) {
    error = {};
    tree.clearPolled();
    tree.startWaiting(engine::adopt(new PlayTimelineWaiter(&tree, scene, sequenceId)), error);
}

void playAndCall(OrvBehaviacTree& tree, QuorvelOrvManager* scene, const std::string& sequenceId,
                 const std::string& callbackTree, QuorvelErrorInfo& error) {
    error = {};
    engine::adopt(new PlayTimeLineAsyncWaiter(tree.getQuorvelOrvManager(), callbackTree, scene, sequenceId))
        ->start(error);
}

}  // namespace

OperationFamily getTimelineOperations() {
    OperationFamily family;
    family.steps = {
        {"playTimeLine", "playSuborvTimeLine", &QuorvelOrvManager::playTimeLine},
        {"playTimeLineWait", "playSuborvTimeLineWait", playAndWait},
        {"playTimeLineWithCallBack", "playSuborvTimeLineWithCallBack", playAndCall},
        {"stopTimeLine", "stopSuborvTimeLine", stop},
    };
    return family;
}

}  // namespace lumora
