#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthRequestController.h"

namespace ad {

AdWorthRequestController* AdWorthRequestController::getInstance() {
    static auto* const instance = new AdWorthRequestController();
    return instance;
}

void AdWorthRequestController::onLevelStart(int /*level*/) {}

}  // namespace ad
