/*
 * Sends the player's record to the statistics server, along with separate records of purchases and
 * props. _sendDataToServer() saves the counters first, and builds an upload from userData_ only if
 * several checks pass. todaySendCount_ and submitCounts decide in _takeSendDayIndex() which
 * earlier days go along. Both advance in onUploadAccepted(), so an upload that the server does not
 * accept leaves them as they were. Purchases and props take another way: each becomes a record of
 * its own, which an UnsentRecords keeps until it is accepted. Apart from the network check, this
 * needs the userData_ that setup() loads.
 */
#include <algorithm>

#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/net/GameToolNet.h"
#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"
#include "torvex_sdk/TorvexClass/statistics/ServerSendController.h"
#include "torvex_sdk/TorvexClass/statistics/retained/TorvexRetained.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataProp.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataPurchase.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataUser.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/Thousandths.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace gtuser2 {
namespace {

constexpr int uploadVersion = 203;
constexpr int retryDelaySeconds = 5;

/// After the first day, the record is sent at most this often.
constexpr int shortestUploadInterval = 120;
/// After so many uploads on one day, the further ones leave out the earlier days.
constexpr int completeUploadsPerDay = 6;
/// An upload has at most so many earlier days. Someone may have played for months without a network, and more
/// would hardly fit into a request.
constexpr size_t maxEarlierDays = 20;

}  // namespace

// ---- The record

void GTUser::_sendDataToServer() {
    // Play time is added and saved before the day is looked up, so it is kept even if one of the
    // checks below ends the call.
    addPlayTime();
    userData_->saveToday();
    if (!_loadCurrentDayIndex() ||
        !ServerSendController::getInstance()->isSendCheckOk(ServerSendController::SERVER_TYPE_USER_RECORD))
        return;
    storeTotals();
    // These three calls come before the limits on the record's own upload, so they also run when
    // the record itself is not due.
    adsource::AdSourceUtils::getInstance()->requestAllSource();
    TorvexRetained::getInstance()->resetSendDay();
    TorvexRetained::getInstance()->handSendRequest();

    // The interval does not apply on day 0. From day 1 on, 119 seconds after the last accepted
    // upload are too few and 120 are enough. A skipped upload loses no counts, since the next one
    // is built from the same saved totals.
    const int today = userData_->currentDayIndex;
    if (!_isGTStatisticsUser() || !retryPause_.isOver() ||
        (today > 0 && secondsSince(acceptedUploadTime_) < shortestUploadInterval))
        return;
    GameToolNet* const net = GameToolNet::getInstance();
    std::vector<int> days = _takeSendDayIndex();
    std::string text;
    // The list is passed by pointer because it may be shortened until the request fits. The lambda
    // keeps the text of its latest call, which must be the one that is compared and remembered
    // below.
    const std::string data = net->encryptWhatFits(
        &days, [&](const std::vector<int>& fitting) { return text = compactJsonText(makeUpload(fitting)); });
    if (text == acceptedUploadText_)
        return;
    // The reply comes later, when the day may have changed. The callback therefore has its own
    // copies of the text, the day and the list, while the counters are reached through `this`.
    const auto receiveReply = [=, this](const std::string& reply) {
        if (net->checkResponeDataStatus(NET_ACT_USER_RECORD, reply)) {
            retryPause_.onSuccess();
            onUploadAccepted(text, today, days);
        } else {
            retryPause_.onFailure();
        }
    };
    // There are no retries here. A later call makes a new upload with newer counters, once
    // retryPause_ is over.
    net->sendHttp(NET_ACT_USER_RECORD, data, receiveReply, 0, retryDelaySeconds);
}

bool GTUser::_isGTStatisticsUser() {
    return TorvexFile::getInstance()->getGTStatisticsUserState() > 0;
}

/// Stores the totals once more, each under a key of its own.
void GTUser::storeTotals() const {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    settings->setIntegerForKey("gtu2128919_r_1", getUserTotalUseCount());
    settings->setIntegerForKey("gtu2128919_r_2", getUserTotalUseDays());
    // The sum passes through whole thousandths: 2.5 becomes 2500, and then 2.5 again.
    settings->setFloatForKey("gtu2128919_r_3",
                             static_cast<float>(toThousandths(getUserTotalPaySum()) / 1000.0));
    settings->setIntegerForKey("gtu2128919_r_4", getUserTotalPayCount());
    settings->setIntegerForKey("gtu2128919_r_5", getUserTotalCostGems());
    settings->setIntegerForKey("gtu2128919_r_6", getUserTotalGotGems());
}

// Only "days" depends on the argument, so an upload with fewer days still has complete totals.
// This may run several times for one upload and must not change the record. "tm" is in minutes: 90
// seconds give 1.5.
Json GTUser::makeUpload(const std::vector<int>& days) const {
    const adsource::AdSourceUtils* const source = adsource::AdSourceUtils::getInstance();
    GTDataUser& user = *userData_;
    Json upload = {
        {"v", uploadVersion},
        {"llt", engine::wallTime()},
        {"days", _makeSendDaysData(days)},
        {"md", user.currentDayIndex},
        {"up", user.userGroup},

        {"di", DeviceIdUtils::getDeviceId()},
        {"ruid", user.randomUUID},
        {"pck", user.packageName},
        {"fst", user.firstAppVersion},
        {"lst", user.appVersion},
        {"device", user.deviceName},
        {"screen", user.deviceResolution},
        {"osVersion", user.androidVersion},
        {"lg", user.languageCode},
        {"cnt", ad::AdWorthUtils::getInstance()->findCountry()},
        {"channel", source->getCurrentChannel()},
        {"sc", source->getCurrentSubChannelFrom()},

        {"flt", user.firstLoginTime},
        {"lv", user.maxLevel},
        {"tm", user.totalGameSeconds / 60.0},
        {"tuc", user.totalUseCount},
        {"tas", user.totalAdShow},
        {"fpl", user.firstPayLv},
        {"tp", user.totalPay},
        {"tpc", user.totalPayCount},
        {"gc", user.gemCount},
        {"tcg", user.totalCostGem},
        {"pps", user.getPropsString()},
        {"dcl", user.getCustomIntsString()},
        {"dbg", user.dbg},
    };

    // The first two positions are taken by what the player's ads are worth.
    upload["ci1"] = toThousandths(ad::event::AdWorthEventDataUtils::getInstance()->getSumOfTheDailyValue());
    upload["ci2"] = toThousandths(ad::AdWorthDataUtils::getInstance()->getUserTotalAdWorth());
    // The loop must start at 3, or it would overwrite the two values above with the stored
    // numbers.
    for (int position = 3; position <= GTDataUser::CUSTOM_INT_SLOT_COUNT; position++)
        upload["ci" + std::to_string(position)] = getCustomInt(position);
    return upload;
}

/// Returns the days that the next upload has to report: today, and then the earlier ones, of which those come
/// first that the server has accepted least often.
std::vector<int> GTUser::_takeSendDayIndex() const {
    const int today = userData_->currentDayIndex;
    const auto& submitCounts = userData_->submitCounts;
    std::vector<int> days;
    if (todaySendCount_ < completeUploadsPerDay) {
        for (int day = 0; day < today; day++) {
            // Days without a record are skipped, and so are those that were accepted often enough.
            if (userData_->days[day] && submitCounts[day] < GTDataUser::enoughSubmits)
                days.push_back(day);
        }
    }
    // The sort is stable, so among equal counts the older day comes first. If today is 3 and the
    // days 0, 1 and 2 have the counts 1, 0 and 1, the order is 1, 0, 2 and the result 3, 1, 0, 2.
    std::stable_sort(days.begin(), days.end(),
                     [&](int a, int b) { return submitCounts[a] < submitCounts[b]; });
    days.resize(std::min(days.size(), maxEarlierDays));
    // Today is added after the cut, which therefore cannot drop it. The list has up to 21 days.
    days.insert(days.begin(), today);
    return days;
}

/// Returns the texts of the days on which the app was used.
Json GTUser::_makeSendDaysData(const std::vector<int>& days) const {
    Json texts = Json::object();
    for (const int day : days) {
        const GTDataDay* const record = userData_->days[day].get();
        // A day that is left out here stays in `days`, and is counted as submitted like the
        // others.
        if (record && record->loggedIn)
            texts[std::to_string(day)] = record->toJsonString();
    }
    return texts;
}

/// `today` is the day on which the text was sent.
void GTUser::onUploadAccepted(const std::string& text, int today, const std::vector<int>& days) {
    // If a new day has begun since the upload was sent, todaySendCount_ no longer belongs to that
    // upload, so neither count is touched.
    if (today == userData_->currentDayIndex) {
        // A day that was left out of the first upload, because there were too many, comes with a later one.
        for (const int day : days) {
            // A day's count grows by one at most for all the uploads of today. With 25 earlier
            // days at count 0, the first upload has the days 0 to 19, which go to 1. The second
            // begins with 20 to 24, which are still at 0 and are counted too, but 0 to 19 are not
            // counted again. Today is left out, because its record can still change.
            if (day != today && (todaySendCount_ == 0 || userData_->submitCounts[day] == 0))
                userData_->submitCounts[day]++;
        }
        _saveTodaySendCount(todaySendCount_ + 1);
    }
    acceptedUploadText_ = text;
    acceptedUploadTime_ = getTime();
    userData_->saveToday();
    ServerSendController::getInstance()->onSendSuccess(ServerSendController::SERVER_TYPE_USER_RECORD);
}

// ---- Purchases and props

void GTUser::purchase(int pltid, int productId, float price, int level, const std::map<int, int>& gained,
                      int ci1, int ci2) {
    // This also refreshes today_, which is used below. If nothing is counted today, the purchase
    // leaves no trace in the totals.
    if (!_loadCurrentDayIndex())
        return;
    GTDataUser& user = *userData_;
    ad::event::AdWorthEventDataUtils::getInstance()->updatePurchaseIncreaseValue(price);
    std::vector<Json> props;
    const std::vector<int> propIndexes = addPropRecords(pltid, gained, level, ci1, ci2, &props);
    for (const auto& [id, count] : gained)
        user.props[id] += count;

    // 0 stands for no level yet. The level comes from TorvexUserData and not from `level`, and the
    // highest one is used if there is no current one. If both are 0, the next purchase tries
    // again.
    if (user.firstPayLv == 0) {
        const int currentLevel = TorvexUserData::getInstance()->getCurLevel();
        user.firstPayLv = currentLevel != 0 ? currentLevel : TorvexUserData::getInstance()->getMaxLevel();
    }
    ++user.totalPayCount;
    user.totalPay += price;
    GTDataDay& today = today_->loginGame();
    ++today.payCount;
    today.paySum += price;
    // The totals must be complete by now, because this saves them and may upload them at once.
    _sendDataToServer();

    if (!_isGTStatisticsUser())
        return;
    // The purchase refers to its props by their numbers, so the props are handed over first. An
    // empty list is fine: it still gives waiting records another chance.
    unsentProps_.send(user.packageName, props);
    const GTDataPurchase* const purchase =
        GTDataPurchase::create(pltid, productId, price, propIndexes, ci1, ci2, level, user.currentDayIndex,
                               user.totalGameSeconds, user.firstLoginTime);
    unsentPurchases_.send(user.packageName, {purchase->toJson()});
}

void GTUser::updatePropNum(int pltid, int propId, int change, int level, const std::map<int, int>& gained,
                           int ci1, int ci2) {
    // Unlike purchase(), this makes records only and does not add to the totals of the props.
    if (!_loadCurrentDayIndex())
        return;
    std::vector<Json> props;
    const std::vector<int> propIndexes = addPropRecords(pltid, gained, level, ci1, ci2, &props);
    const GTDataProp* const prop =
        GTDataProp::create(pltid, propId, change, propIndexes, ci1, ci2, level, userData_->currentDayIndex,
                           userData_->totalGameSeconds, userData_->firstLoginTime);
    // The record of the change itself comes last, as it names the numbers of the gained props. Two
    // gained props give three records, the third of which lists the first two.
    props.push_back(prop->toJson());
    if (_isGTStatisticsUser())
        unsentProps_.send(userData_->packageName, props);
    today_->loginGame();
}

/// Adds a record for each prop that the player got, and returns their numbers ("ai").
std::vector<int> GTUser::addPropRecords(int pltid, const std::map<int, int>& gained, int level, int ci1,
                                        int ci2, std::vector<Json>* records) const {
    // These records exist only in the caller's list until UnsentRecords::send() stores them.
    std::vector<int> indexes;
    for (const auto& [id, count] : gained) {
        const GTDataProp* const prop =
            GTDataProp::create(pltid, id, count, {}, ci1, ci2, level, userData_->currentDayIndex,
                               userData_->totalGameSeconds, userData_->firstLoginTime);
        records->push_back(prop->toJson());
        indexes.push_back(prop->ai);
    }
    return indexes;
}

// ---- The network

void GTUser::neworkIsOk(const std::function<void(const std::string&)>& callback) {
    // This touches no record, so it does not depend on setup(). With three retries, the answer
    // about a missing network can take a while.
    GameToolNet::getInstance()->sendHttp(NET_ACT_NETWORK_CHECK, "", callback, 3, retryDelaySeconds);
}

}  // namespace gtuser2
