#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

/// Unlike the other operations on embedded scenes, it does not report a path without a scene.
void stopSubSceneTimeline(const QuorvelOrvManager& scene, const std::string& path) {
    QuorvelErrorInfo unreported;
    if (QuorvelOrvManager* const subScene = scene.getQuorvelOrvManagerByPath(path, unreported))
        subScene->stopTimeLine();
}

}  // namespace

OperationFamily getTimelineOperations() {
    OperationFamily family;
    family.steps = {
        {"playTimeLine", "playSuborvTimeLine", &QuorvelOrvManager::playTimeLine},
        {"stopTimeLine", &QuorvelOrvManager::stopTimeLine},
        {"stopSuborvTimeLine", stopSubSceneTimeline},
    };
    return family;
}

}  // namespace lumora
