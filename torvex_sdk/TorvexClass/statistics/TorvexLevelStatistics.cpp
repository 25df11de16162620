#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdTimeCountUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthRequestController.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

using gtuser2::GTUser;

namespace {

constexpr int retries = 1;
constexpr int retrySeconds = 5;

/// Returns the form in which the server of the level statistics takes a report.
std::string requestBody(int act, const Json& report) {
    return fmt::format("act={}&data=[{}]&test=1", act, UrlEncodeHelper::url_encode(compactJsonText(report)));
}

std::string compressedRecord(const std::string& record) {
    return record.empty() ? record : TorvexTool::getInstance()->compress(record);
}

/// Returns whether this player's levels are reported.
bool isPlayerSampled() {
    return TorvexFile::getInstance()->getLevelStatisticsUserState() >= 1;
}

}  // namespace

TorvexLevelStatistics* TorvexLevelStatistics::getInstance() {
    static auto* const instance = new TorvexLevelStatistics();
    return instance;
}

// ---- What the game reports

void TorvexLevelStatistics::levelStart_statistics(int levelType, int level) {
    handle({.levelType = levelType, .level = level, .state = LEVEL_STATE_START}, {});
}

void TorvexLevelStatistics::levelFinish_statistics(int levelType, int level, int movesUsed, int score,
                                                   int stars, int spare, int dropRate,
                                                   const std::string& record, const EventProperties& extra) {
    handle({levelType, level, LEVEL_STATE_FINISH, movesUsed, score, stars, spare, dropRate, record}, extra);
}

void TorvexLevelStatistics::levelFail_statistics(int levelType, int level, int spare, int dropRate,
                                                 const std::string& record, const EventProperties& extra) {
    handle({levelType, level, LEVEL_STATE_FAIL, 0, 0, 0, spare, dropRate, record}, extra);
}

void TorvexLevelStatistics::levelQuit_statistics(int levelType, int level, int spare, int dropRate,
                                                 const std::string& record, const EventProperties& extra) {
    handle({levelType, level, LEVEL_STATE_QUIT, 0, 0, 0, spare, dropRate, record}, extra);
}

void TorvexLevelStatistics::levelReplay_statistics(int levelType, int level, int spare, int dropRate,
                                                   const std::string& record, const EventProperties& extra) {
    handle({levelType, level, LEVEL_STATE_REPLAY, 0, 0, 0, spare, dropRate, record}, extra);
}

void TorvexLevelStatistics::statistics_event_with_level(int levelType, int level) {
    _levelInfoEvent({.levelType = levelType, .level = level, .state = LEVEL_STATE_START}, {});
}

void TorvexLevelStatistics::setCurEnterLevelTimeSec(int time) {
    enterTime_ = time;
    if (isPlaying())
        clock_.start(getTime() - time);
    else
        clock_.stop();
}

void TorvexLevelStatistics::setLevelGameSpareForIndex(int index, int value) {
    if (index >= 0 && index < static_cast<int>(levelSpares_.size()))
        levelSpares_[index] = value;
}

void TorvexLevelStatistics::setPlayerGameSpareForIndex(int index, int value) {
    if (index >= 0 && index < static_cast<int>(playerSpares_.size()))
        playerSpares_[index] = value;
}

// ---- What follows from it

void TorvexLevelStatistics::handle(const LevelEvent& event, const EventProperties& extra) {
    _levelInfoEvent(event, extra);
    LevelActionStatistics::getInstance()->levelActionHandle(event.levelType, event.level, event.state);
}

void TorvexLevelStatistics::_levelInfoEvent(const LevelEvent& event, const EventProperties& extra) {
    recordProgress(event, extra);
    TorvexUserData::getInstance()->setCurLevel(event.level);
    const int playTime = event.state == LEVEL_STATE_START ? enterLevel(event.level) : leaveLevel(event);
    if (isPlayerSampled())
        sendReport(event, playTime);
}

void TorvexLevelStatistics::recordProgress(const LevelEvent& event, const EventProperties& extra) {
    TorvexFile* const file = TorvexFile::getInstance();
    GTUser* const user = GTUser::getInstance();
    switch (event.state) {
        case LEVEL_STATE_START:
            file->aLSN();
            user->addStartLevel(event.level);
            ad::AdWorthRequestController::getInstance()->onLevelStart(event.level);
            ad::AdUtils::shared()->onLevelStart();
            break;
        case LEVEL_STATE_FINISH:
            file->aLFN();
            user->addWinLevel(event.level, event.movesUsed, extra);
            break;
        case LEVEL_STATE_FAIL:
            user->addFailLevel(event.level, extra);
            break;
        case LEVEL_STATE_QUIT:
            user->addQuitLevel(event.level, extra);
            break;
        case LEVEL_STATE_REPLAY:
            user->addReplayLevel(event.level, extra);
            break;
    }

    const bool won = event.state == LEVEL_STATE_FINISH;
    const int reached = won ? event.level + 1 : event.level;
    if (file->getMaxLevel() < reached)
        user->setMaxLv(reached);
    file->setMaxLevel(reached);
    if (won)
        ad::AdUtils::shared()->preloadAllAdWithPageCheckFalse();
}

/// Returns the seconds played, which are 0.
int TorvexLevelStatistics::enterLevel(int level) {
    setCurEnterLevelTimeSec(getTime());
    TorvexSdk::getInstance()->levelStart(level);
    ad::AdTimeCountUtils::getInstance()->setLevelStartTime();
    return 0;
}

/// Returns the seconds played since the level was entered, or 0 if none was.
int TorvexLevelStatistics::leaveLevel(const LevelEvent& event) {
    const int playTime = clock_.stop();
    ad::AdTimeCountUtils::getInstance()->countLevelStartTime();
    // To replay a level is not to leave it. TorvexSdk counts the other results in the same order, from 1.
    if (event.state != LEVEL_STATE_REPLAY)
        TorvexSdk::getInstance()->levelEnd(event.level, event.state - LEVEL_STATE_FINISH + 1);
    enterTime_ = -1;
    ad::event::AdWorthEventDataUtils::getInstance()->updatetLastStartLevelTimeStampSeconds();
    if (event.state == LEVEL_STATE_QUIT)
        TorvexFile::getInstance()->addLevelQuitNum(event.level);
    if (event.state == LEVEL_STATE_FAIL)
        TorvexFile::getInstance()->addLevelFailNum(event.level);
    return playTime;
}

// ---- The reports

void TorvexLevelStatistics::sendReport(const LevelEvent& event, int playTime) const {
    TorvexFile* const file = TorvexFile::getInstance();
    const TorvexUserData* const user = TorvexUserData::getInstance();

    Json report = {
        {"p", TorvexPlatform::getPackageName()},
        {"f", levelFigures(event, playTime)},
        {"g", playerFigures(event)},
        {"rl", event.reportedLevel},
    };
    if (!file->isDeviceInfoSendFinished_levelStatistics()) {
        report["h"] = {user->getAndroidVersion(), user->getDeviceName(), user->getDeviceResolution(),
                       user->getCurrentLanguageCode(), user->getCountryCode()};
    }
    if (!event.record.empty() && !file->isSendScreenRecordFinished(event.level))
        report["r"] = compressedRecord(event.record);

    const auto takeReply = [levelType = event.levelType, level = event.level,
                            state = event.state](const std::string& reply) {
        if (!isRequestAccepted(reply))
            return;
        TorvexFile* const file = TorvexFile::getInstance();
        file->setFirstLevelState(levelType, level, state);
        file->setLevelAdClickSendFinished(level - 1);
        file->setLevelAdClick(level - 1, 0);
        file->setDeviceInfoSendFinish_levelStatistics(true);
    };
    TorvexNet::getInstance()->post(NET_ACT_LEVEL_RESULT, requestBody(203, report), takeReply, retries,
                                   retrySeconds);
    UnityEventManager::GetUnityEventManager()->scanUnityEventLogSend();
}

Json TorvexLevelStatistics::levelFigures(const LevelEvent& event, int playTime) const {
    TorvexFile* const file = TorvexFile::getInstance();
    const int levelBefore = event.level - 1;
    const int adClicks = file->getLevelAdClick(levelBefore);
    Json::array_t figures = {
        event.level,
        TorvexPlatform::getAppVersion(),
        event.levelType,
        event.state,
        file->getFirstLevelState(event.levelType, event.level, event.state) ? 1 : 0,
        playTime,
        TorvexTool::getInstance()->getIntervalSecForFirstLaunch(),
        event.movesUsed,
        event.score,
        event.stars,
        event.spare,
        event.dropRate,
        std::min(file->getLevelFailNum(levelBefore), 1),
        adClicks,
        adClicks >= 1 && file->getLevelAdClickSend(levelBefore) == 0 ? 1 : 0,
        0,
        std::min(file->getLevelQuitNum(levelBefore), 1),
        0,
        0,
        0,
    };
    figures.insert(figures.end(), levelSpares_.begin(), levelSpares_.end());
    return figures;
}

Json TorvexLevelStatistics::playerFigures(const LevelEvent& event) const {
    TorvexFile* const file = TorvexFile::getInstance();
    Json::array_t figures = {
        file->getRandomUUID(),
        file->getMaxLevel(),
        file->getTotalAdShowNum(),
        file->getTotalInterstitialAdClickNum(),
        event.dropRate,
        TorvexPlatform::getAppVersion(),
        TorvexTool::getInstance()->getIntervalSecForFirstLaunch(),
        0,
        file->getTotalBannerAdClickNum(),
        file->getTotalInterstitialAdValidClickNum(),
        file->getTotalInterstitialAdValidClickNum_admob(),
        file->getTotalInterstitialAdValidClickNum_facebook(),
        file->getTotalInterstitialAdClickNum_admob(),
    };
    figures.insert(figures.end(), playerSpares_.begin(), playerSpares_.end());
    for (const int figure : {getUpladReplayFirstTime(), event.levelType, file->getFirstVersionCode(),
                             file->getTotalInterstitialAdClickNum_facebook(), 0})
        figures.push_back(figure);
    return figures;
}

void TorvexLevelStatistics::statistics_uploadReplay(int first, int second, REPLAY_STATE state,
                                                    const std::string& record,
                                                    const std::array<int, 8>& numbers) {
    if (!isPlayerSampled())
        return;
    Json::array_t figures = {
        getUpladReplayFirstTime(),
        TorvexFile::getInstance()->getRandomUUID(),
        TorvexPlatform::getAppVersion(),
        first,
        second,
        state,
        // The server has these two the other way round.
        numbers[1],
        numbers[0],
    };
    figures.insert(figures.end(), numbers.begin() + 2, numbers.end());
    const Json report = {
        {"p", TorvexPlatform::getPackageName()}, {"p_i", figures}, {"r", compressedRecord(record)}};
    TorvexNet::getInstance()->post(NET_ACT_LEVEL_REPLAY, requestBody(301, report), nullptr, retries,
                                   retrySeconds);
}

int TorvexLevelStatistics::getUpladReplayFirstTime() {
    constexpr const char* key = "UploadReplayFirstTime";
    if (const int stored = TorvexPlatform::getLongForKey(key, 0); stored != 0)
        return stored;
    const auto offsetAt = [](int64_t time) { return engine::Clock::current().utcOffsetSeconds(time); };
    const int64_t now = engine::wallTime();
    const int64_t localTime = now + offsetAt(now);
    const int64_t localMidnight = localTime - localTime % secondsPerDay;
    // Since midnight, the clocks may have been changed to or from summer time.
    const auto midnight = static_cast<int>(localMidnight - offsetAt(localMidnight - offsetAt(now)));
    TorvexPlatform::setLongForKey(key, midnight);
    return midnight;
}
