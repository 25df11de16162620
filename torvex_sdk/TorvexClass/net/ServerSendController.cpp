#include "torvex_sdk/TorvexClass/net/ServerSendController.h"

ServerSendController* ServerSendController::getInstance() {
    static auto* const instance = new ServerSendController();
    return instance;
}

ServerSendController::ServerSendController() : firstLaunchDay_(0) {}

bool ServerSendController::isSendCheckOk(SERVER_TYPE type) const {
    return isSendCheckOk(lastSuccess_[type], 0, firstLaunchDay_, 0);
}

bool ServerSendController::isSendCheckOk(int, int, int, int) const {
    return true;
}

void ServerSendController::onSendSuccess(SERVER_TYPE) {}

void ServerSendController::resetAllOnPause() {}
