#include "torvex_sdk/TorvexClass/statistics/retained/TorvexRetained.h"

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include <fmt/format.h>

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/base/Strings.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/statistics/AdFigures.h"
#include "torvex_sdk/TorvexClass/statistics/ServerSendController.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/Thousandths.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace {

/// A player who was away for longer has come back, and not just looked at something else.
constexpr int longestBreakSeconds = 120;

// The keys of what the game may change.
constexpr const char* levelTypeKey = "return_levelType";
constexpr const char* intSparesKey = "ORVIntSpare";
constexpr const char* stringSparesKey = "ORVStringSpare";
constexpr int intSpareCount = 5;
constexpr int stringSpareCount = 4;

/// How often the large report is repeated if the server does not answer, and how long after each failure.
constexpr int reportRetries = 3;
constexpr float retryDelaySeconds = 5;
constexpr auto reportType = ServerSendController::SERVER_TYPE_RETAINED;

/// Has the time when the player left the game last, in seconds since 1970.
constexpr const char* exitTimeKey = "ReturnExitGameSec";

/// Returns zeros if the stored numbers are damaged.
std::vector<int> readIntSpares() {
    const std::vector<std::string> parts = engine::split(TorvexPlatform::getStringForKey(intSparesKey), ',');
    std::vector<int> spares(intSpareCount);
    if (parts.size() == spares.size())
        std::transform(parts.begin(), parts.end(), spares.begin(), string2Int);
    return spares;
}

std::vector<std::string> readStringSpares() {
    Json stored;
    parseJsonText(TorvexPlatform::getStringForKey(stringSparesKey), &stored);
    std::vector<std::string> spares;
    for (size_t i = 0; i < stringSpareCount; i++)
        spares.push_back(jsonString(stored, i));
    return spares;
}

// ---- The parts of the large report. The server knows the values by their positions.

void append(Json::array_t* report, std::initializer_list<Json> values) {
    report->insert(report->end(), values);
}

void appendDeviceInfo(Json::array_t* report) {
    if (RetainedRecord::isSendDeviceInfoFinished()) {
        append(report, {"", "", "", "", ""});
        return;
    }
    const std::string country = TorvexPlatform::getCountryCode();
    append(report, {TorvexPlatform::getDeviceName(), TorvexPlatform::getDeviceResolution(),
                    TorvexTool::getInstance()->getCurrentLanguageCode(),
                    country.empty() ? TorvexPlatform::getDeviceCountryCode() : country,
                    TorvexPlatform::getAndroidVersion()});
}

/// Returns a device's id as the report has it, which is empty only if the server knows it already.
std::string reportedDeviceId(const std::string& id) {
    if (RetainedRecord::isSendGoogleIdFinished())
        return {};
    return id.empty() ? TorvexTool::getInstance()->encrypt(id) : id;
}

void appendSource(const std::string& deviceId, Json::array_t* report) {
    const adsource::AdSourceUtils* const source = adsource::AdSourceUtils::getInstance();
    append(report, {source->getCurrentChannel(), deviceId, source->getCurrentSubChannelFrom(),
                    source->getCurrentSubChannelCreative(), source->getCurrentCountry(),
                    source->getCurrentPrice(), ad::AdWorthUtils::getInstance()->findCountry()});
}

void appendPlayerFigures(Json::array_t* report) {
    const gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
    append(report, {user->getUserTotalUseCount(), user->getUserTotalUseDays(),
                    toThousandths(user->getUserTotalPaySum()), user->getUserTotalPayCount(),
                    user->getUserTotalCostGems(), user->getUserTotalGotGems()});
    TorvexFile* const file = TorvexFile::getInstance();
    append(report, {file->gLSN(), file->gLFN(), file->gASSN(), file->getTotalInterstitialAdClickNum(),
                    TorvexPlatform::getTotalMemory(), file->getGameTotalTimeSec(), file->getMaxLevel(),
                    file->getTotalAdShowNum()});
}

}  // namespace

TorvexRetained* TorvexRetained::getInstance() {
    static auto* const instance = new TorvexRetained();
    return instance;
}

void TorvexRetained::init() {
    initRetainedFromPlatformDataAndroid();
    initReturnArray();
    const auto listen = [this](const char* name, std::function<void(const std::string&)> action) {
        engine::Director::getInstance()->getEventDispatcher()->addCustomEventListener(
            name, this, [action = std::move(action)](engine::EventCustom* event) {
                if (const auto* const text = event->getUserData<std::string>())
                    action(*text);
            });
    };
    listen("NetworkOnChange", [this](const std::string& state) {
        if (string2Int(state) != 1)
            return;
        RetryPause::endAll();
        if (isIntervalSendDayFinished())
            sendRequest(false);
    });
    listen("resetSendDay", [](const std::string&) { resetSendDay(); });
    listen("handSendRequest", [this](const std::string&) { handSendRequest(); });
    listen("resetSendDayAndhandSendRequest", [this](const std::string&) {
        resetSendDay();
        handSendRequest();
    });
}

// ---- Coming and going

void TorvexRetained::applicationOnResume() {
    handSendRequest();
    enterGame();
}

void TorvexRetained::applicationOnPause() {
    exitGame();
    handSendRequest();
}

void TorvexRetained::enterGame() {
    playStart_ = steadySeconds();
    const int today = utcDay();
    const int lastDay = getLastLoginDay();
    if (lastDay == 0)
        setLastLoginDay(today);
    else if (lastDay != today)
        sendEverydayRequest();
    if (getTime() - TorvexPlatform::getLongForKey(exitTimeKey, 0) > longestBreakSeconds)
        addLoginNumForDay(today);
}

void TorvexRetained::exitGame() {
    TorvexPlatform::setLongForKey(exitTimeKey, getTime());
    const int now = steadySeconds();
    const int seconds = now - std::exchange(playStart_, std::nullopt).value_or(now);
    if (seconds > 0 && seconds < secondsPerDay)  // Nobody plays for a whole day.
        addUseSecForDay(utcDay(), seconds);
}

// ---- The game's own values

int TorvexRetained::getLevelType() const {
    return TorvexPlatform::getIntForKey(levelTypeKey, 0);
}

void TorvexRetained::setLevelType(int levelType) {
    if (levelType == getLevelType())
        return;
    TorvexPlatform::setIntForKey(levelTypeKey, levelType);
    resetSendDay();
}

void TorvexRetained::setIntSpare(int index, int value) {
    std::vector<int> spares = readIntSpares();
    if (index < 0 || index >= intSpareCount || spares[index] == value)
        return;
    spares[index] = value;
    TorvexPlatform::setStringForKey(intSparesKey, fmt::format("{}", fmt::join(spares, ",")));
    resetSendDay();
}

int TorvexRetained::getIntSpare(int index) const {
    return index >= 0 && index < intSpareCount ? readIntSpares()[index] : -1;
}

void TorvexRetained::setStringSpare(int index, const std::string& value) {
    std::vector<std::string> spares = readStringSpares();
    if (index < 0 || index >= stringSpareCount || spares[index] == value)
        return;
    spares[index] = value;
    TorvexPlatform::setStringForKey(stringSparesKey, compactJsonText(Json(spares)));
    resetSendDay();
}

// ---- The large report

void TorvexRetained::handSendRequest() {
    if (isIntervalSendDayFinished())
        sendRequest(true);
}

void TorvexRetained::saveTimeForServer() {
    if (serverTimePending_)
        return;
    serverTimePending_ = true;
    const auto takeReply = [this](const std::string& text) {
        serverTimePending_ = false;
        Json reply;
        parseJsonText(text, &reply);
        const int serverTime = jsonInt(reply, "data");
        if (serverTime == 0) {
            retryPause_.onFailure();
            return;
        }
        retryPause_.onSuccess();
        // The first launch may have been offline, some days ago.
        putServerLoginDate(static_cast<int>(serverTime - getCurIntervalLoginDay() * secondsPerDay));
        sendRequest(true);
    };
    TorvexNet::getInstance()->sendHttp(NET_ACT_RETAINED_TIME, "", takeReply, 1, 3);
}

void TorvexRetained::sendRequest(bool isDaily) {
    // A player without a network returns, too.
    if (isDaily)
        createReturnArray();
    if (!ServerSendController::getInstance()->isSendCheckOk(reportType) || !retryPause_.isOver())
        return;
    if (getServerLoginDate() == 0) {
        saveTimeForServer();
        return;
    }
    newerReportDue_ = isDaily || newerReportDue_;
    if (!std::exchange(reportPending_, true))
        postReport(isDaily, reportRetries);
}

void TorvexRetained::postReport(bool isDaily, int retries) {
    newerReportDue_ = false;
    const std::string deviceId = TorvexFile::getInstance()->getDeviceId();
    Json::array_t report = {TorvexFile::getInstance()->getRandomUUID(), getServerLoginDate()};
    const ReturnArray returnDays = getReturnArray();
    report.insert(report.end(), returnDays.begin(), returnDays.end());
    append(&report, {getFirstVersionCode(), TorvexPlatform::getAppVersion()});
    appendDeviceInfo(&report);
    appendSource(reportedDeviceId(deviceId), &report);
    constexpr int reservedCount = 11;
    report.insert(report.end(), reservedCount, 0);
    const std::vector<int> adFigures = getAdFigures();
    report.insert(report.end(), adFigures.begin(), adFigures.end());
    appendPlayerFigures(&report);
    report.emplace_back(userGroup_);

    const auto takeReply = [this, isDaily, retries,
                            hasDeviceId = !deviceId.empty()](const std::string& reply) {
        if (reply == TorvexNet::networkFail && retries > 0) {
            const auto repeat = [=, this](float) { postReport(isDaily || newerReportDue_, retries - 1); };
            engine::mainScheduler().schedule(repeat, this, 0, 0, retryDelaySeconds, false, "report");
            return;
        }
        reportPending_ = false;
        if (!isRequestAccepted(reply)) {
            retryPause_.onFailure();
            return;
        }
        retryPause_.onSuccess();
        setSendDeviceInfoFinished();
        if (hasDeviceId)
            setSendGoogleIdFinished();
        if (isDaily && !newerReportDue_)
            setSendDay();
        ServerSendController::getInstance()->onSendSuccess(reportType);
        if (newerReportDue_)
            sendRequest(true);
    };
    const Json body = {{"p", TorvexPlatform::getPackageName()}, {"i", report}};
    TorvexNet::getInstance()->post(
        NET_ACT_RETAINED,
        fmt::format("act=304&data=[{}]&test=1", UrlEncodeHelper::url_encode(compactJsonText(body))),
        takeReply, 0, 0);
}

// ---- The small report

void TorvexRetained::sendEverydayRequest() {
    const int serverDate = getServerLoginDate();
    if (serverDate == 0 || dayReportPending_)
        return;
    dayReportPending_ = true;
    const int today = utcDay();
    const int lastDay = getLastLoginDay();
    const Json body = {
        {"p", TorvexPlatform::getPackageName()},
        {"i",
         {today, serverDate + (lastDay - getClientLoginDay()) * secondsPerDay, getUseSecForDay(lastDay),
          getLoginNumForDay(lastDay), userGroup_}},
    };
    const auto takeReply = [this, today](const std::string& reply) {
        dayReportPending_ = false;
        if (!isRequestAccepted(reply))
            return;
        setLastLoginDay(today);
        // A return on the next day had to wait for this answer.
        if (today != utcDay())
            sendEverydayRequest();
    };
    TorvexNet::getInstance()->sendHttp(NET_ACT_RETAINED_DAY, compactJsonText(body) + "]&test=1", takeReply, 1,
                                       5);
}
