#include "torvex_sdk/TorvexClass/statistics/UserBehaviorData.h"

#include <algorithm>

#include <fmt/format.h>

#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

constexpr int reportedLevelType = 6;
/// The last level of a beginner.
constexpr int lastReportedLevel = 10;

/// Each attempt at a level has its own key.
int keyOf(int level, int playNum) {
    return level + 10000 * playNum;
}

/// Adds what all reports have in common, and sends the report.
void send(NET_ACT act, Json report, const TorvexNet::ReplyCallback& callback = nullptr) {
    report["packname"] = TorvexPlatform::getPackageName();
    report["uuid"] = TorvexFile::getInstance()->getRandomUUID();
    const std::string data = TorvexTool::getInstance()->encrypt(compactJsonText(report)) + "&test=1";
    TorvexNet::getInstance()->sendHttp(act, data, callback, 1, 5);
}

std::string describeDevice() {
    return fmt::format("{},{},{},{},{}", TorvexPlatform::getDeviceName(),
                       TorvexPlatform::getDeviceResolution(), TorvexPlatform::getAndroidVersion(),
                       TorvexTool::getInstance()->getCurrentLanguageCode(), TorvexPlatform::getCountryCode());
}

/// Returns 1 if the player came back on the UTC day after the first launch, and 0 if not or not yet.
int cameBackOnSecondDay() {
    constexpr int undecided = -2;
    TorvexFile* const file = TorvexFile::getInstance();
    if (const int state = file->getIs2DayLoginUser(); state != undecided)
        return state;
    const int day = TorvexTool::getInstance()->getIntervalDayForFirstLaunchUTC();
    if (day > 0)
        file->setIs2DayLoginUser(day == 1);
    return day == 1;
}

void takeUserInfoReply(const std::string& reply) {
    if (isRequestAccepted(reply))
        TorvexFile::getInstance()->setDeviceInfoSendFinish(true);
}

}  // namespace

UserBehaviorData* UserBehaviorData::getInstance() {
    static auto* const instance = new UserBehaviorData();
    return instance;
}

// ---- Reports

bool UserBehaviorData::isReporting() const {
    return GameContext::getInstance().sendsBehaviorReports && _gameLevelType == reportedLevelType;
}

void UserBehaviorData::sendUserInfo() {
    if (!isReporting())
        return;
    TorvexFile* const file = TorvexFile::getInstance();
    const TorvexUserData* const user = TorvexUserData::getInstance();
    const int firstLaunch = file->getFirstLaunchSec();
    const int64_t now = TorvexTool::getInstance()->getCurTimeSec();
    Json report = {
        {"createTime", firstLaunch},
        {"firstVersion", user->getFirstAppVersion()},
        {"usInfo", fmt::format("{},{},{},{},{},{},{}", now, user->getLoginGameNum(), now - firstLaunch,
                               user->getGameTotalTimeSec(), user->getLevelTotalTimeSec(), file->getMaxLevel(),
                               cameBackOnSecondDay())},
    };
    if (!file->isDeviceInfoSendFinished())
        report["deviceInfo"] = describeDevice();
    send(NET_ACT_USER_INFO, std::move(report), takeUserInfoReply);
}

void UserBehaviorData::sendGameOutInfo(bool launched) {
    const bool isBeginner = TorvexFile::getInstance()->getMaxLevel() <= lastReportedLevel;
    if (!isReporting() || !(launched ? isBeginner : _gameOutInfoOn))
        return;
    _gameOutInfoOn = true;
    const TorvexUserData* const user = TorvexUserData::getInstance();
    send(NET_ACT_GAME_OUT_INFO,
         {
             {"createTime", user->getCurLoginGameTimeSec()},
             {"loginId", user->getLoginGameNum()},
             {"loginInfo",
              fmt::format("{},{},{},{},{}", _startButtonTimeMsec, _clickNumBeforeStartButton,
                          _skipStartAnimPosition, _skipStartAnimTimeMsec, user->getCurPlayGameTimeSec())},
         });
}

void UserBehaviorData::sendPlayLevelInfo() {
    constexpr int notInLevel = -1;
    const TorvexUserData* const user = TorvexUserData::getInstance();
    if (!isReporting() || user->getCurLevel() > lastReportedLevel ||
        user->getCurEnterLevelTimeSec() == notInLevel)
        return;
    const int level = user->getCurLevel();
    const int playNum = user->getPlayNumForLevel(level);
    send(NET_ACT_PLAY_LEVEL_INFO,
         {
             {"createTime", user->getCurEnterLevelTimeSec()},
             {"loginId", user->getLoginGameNum()},
             {"lvId", level},
             {"lvInfo",
              fmt::format("{}{},{},{},{},{}", getLevelInfoForShootStep(level, playNum), _curGameState,
                          _curPlayLevelTimeSec, _curLevelStar, _curShootBubbleNum, _curRemainShootBubbleNum)},
             {"playId", playNum},
         });
}

// ---- Figures

void UserBehaviorData::setStartButtonTimeMsec(int time) {
    if (_startButtonTimeMsec == -1)
        _startButtonTimeMsec = time;
}

void UserBehaviorData::addClickNumBeforeStartButton() {
    if (_startButtonTimeMsec == -1)
        ++_clickNumBeforeStartButton;
}

void UserBehaviorData::setSkipStartAnimPosition(int position) {
    _skipStartAnimPosition = position;
    _skipStartAnimTimeMsec = TorvexTool::getInstance()->getIntervalTimeMsecForStart("ClickSkipAnimTime");
}

void UserBehaviorData::addLevelInfoForShootStep(int level, int playNum, const std::string& record) {
    _levelInfoForShootStep[keyOf(level, playNum)] += record;
}

std::string UserBehaviorData::getLevelInfoForShootStep(int level, int playNum) const {
    const auto found = _levelInfoForShootStep.find(keyOf(level, playNum));
    return (found != _levelInfoForShootStep.end() ? found->second : "") + "@";
}

void UserBehaviorData::setCurAreaVec2(engine::Vec2 point) {
    _curAreaMin = {std::min(_curAreaMin.x, point.x), std::min(_curAreaMin.y, point.y)};
    _curAreaMax = {std::max(_curAreaMax.x, point.x), std::max(_curAreaMax.y, point.y)};
}

void UserBehaviorData::resetCurAreaVer2() {
    _curAreaMin = {10000, 10000};
    _curAreaMax = {};
}
