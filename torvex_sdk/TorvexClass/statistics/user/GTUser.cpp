#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"

#include <nlohmann/json.hpp>

namespace gtuser2 {

GTUser* GTUser::getInstance() {
    static auto* const instance = new GTUser();
    return instance;
}

void GTUser::setup(int) {}
void GTUser::onPause() {}
void GTUser::onResume() {}
void GTUser::addStartLevel(int) {}
void GTUser::addWinLevel(int, int, const EventProperties&) {}
void GTUser::addFailLevel(int, const EventProperties&) {}
void GTUser::addReplayLevel(int, const EventProperties&) {}
void GTUser::addQuitLevel(int, const EventProperties&) {}
void GTUser::setMaxLv(int) {}
void GTUser::shouldDisplayPlacement(const std::string&) {}
void GTUser::cancelDisplayPlacement(const std::string&) {}
void GTUser::hasDisplayPlacement(const std::string&, bool, const std::string&) {}
void GTUser::clickPlacement(const std::string&) {}
void GTUser::torvexDisplayPlacement(const std::string&) {}
std::pair<int, int> GTUser::getInterShouldShowCount(const std::vector<std::string>&) {
    return {};
}
void GTUser::userCostGem(int) {}
void GTUser::userGotGem(int) {}
void GTUser::userAlterGem(int) {}
void GTUser::purchase(int, int, float, int, const std::map<int, int>&, int, int) {}
void GTUser::updatePropNum(int, int, int, int, const std::map<int, int>&, int, int) {}
int GTUser::getCustomInt(int) const {
    return 0;
}
void GTUser::customInt(int, int) {}
void GTUser::setCustomInt(int, int) {}
void GTUser::TXInternalsetCustomInt(int, int) {}
void GTUser::setCustomIntAndNoAtOnceSendToServer(int, int) {}
void GTUser::setCustomInt3(int) {}
void GTUser::setCustomInt4(int) {}
void GTUser::setCustomInt5(int) {}
void GTUser::customInt3add(int) {}
void GTUser::customInt4add(int) {}
void GTUser::customInt5add(int) {}
void GTUser::updateCustomIntDic(int, int) {}
void GTUser::updateCustomIntDic(const std::map<int, int>&) {}
void GTUser::dbgInfo(const std::string&) {}
void GTUser::appendDbgInfo(const std::string&) {}
int GTUser::getUserGroup() const {
    return 0;
}
int GTUser::getUserTotalUseCount() const {
    return 0;
}
int GTUser::getUserTotalUseDays() const {
    return 0;
}
float GTUser::getUserTotalPaySum() const {
    return 0;
}
int GTUser::getUserTotalPayCount() const {
    return 0;
}
int GTUser::getUserTotalCostGems() const {
    return 0;
}
int GTUser::getUserTotalGotGems() const {
    return 0;
}
int GTUser::getTotalGameTime() {
    return 0;
}
int GTUser::getTodayIndex() {
    return -1;
}
int GTUser::getTodayGameTime() {
    return 0;
}
int GTUser::getSomeDayGameTime(int) const {
    return 0;
}
int GTUser::getSomeDayUseCount(int) const {
    return 0;
}
bool GTUser::isOneDayUserLoginAndPlay(int) const {
    return false;
}
void GTUser::packToServer() {}
void GTUser::neworkIsOk(const std::function<void(const std::string&)>&) {}

}  // namespace gtuser2
