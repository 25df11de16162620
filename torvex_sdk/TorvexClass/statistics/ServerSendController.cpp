#include "torvex_sdk/TorvexClass/statistics/ServerSendController.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

ServerSendController* ServerSendController::getInstance() {
    static auto* const instance = new ServerSendController();
    return instance;
}

ServerSendController::ServerSendController()
    : firstLaunchDay_(utcDay(TorvexFile::getInstance()->getFirstLaunchSec())) {}

bool ServerSendController::isSendCheckOk(SERVER_TYPE type) const {
    return isSendCheckOk(lastSuccess_[type], firstLaunchDay_, getTime());
}

bool ServerSendController::isSendCheckOk(int lastSuccess, int firstLaunchDay, int now) {
    if (lastSuccess == 0)
        return true;
    const int day = utcDay(now) - firstLaunchDay;
    if (day < 0)
        return false;  // The device's clock was set back.
    if (day < 3)
        return true;
    const int pause = day <= 5 ? 300 : 600;
    return now - lastSuccess >= pause;
}

void ServerSendController::onSendSuccess(SERVER_TYPE type) {
    lastSuccess_[type] = getTime();
}

void ServerSendController::resetAllOnPause() {
    if (!ad::AdUtils::shared()->isAdOpen())
        lastSuccess_.fill(0);
}
