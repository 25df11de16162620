/*
 * Starts the SDK's services in one fixed sequence and then passes the game's life-cycle calls on
 * to them. init() puts the delegate, the user group and the A/B value into GameContext and runs
 * the helpers of the anonymous namespace, whose later steps read what the earlier ones have set
 * up. Afterwards enterBackground() and enterForeground() enclose an absence, and the level and
 * shot functions enclose play. Play time runs in a named stopwatch of TorvexTool that has to be
 * restarted each time it has been added up, level time in the levelClock that the level functions
 * share.
 */
#include "torvex_sdk/TorvexClass/TorvexSdk.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdTimeCountUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsReader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexLanguage.h"
#include "torvex_sdk/TorvexClass/config/TorvexServerConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexTime.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"
#include "torvex_sdk/TorvexClass/eventlog/EventLog.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"
#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/GameToolNet.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/LevelClock.h"
#include "torvex_sdk/TorvexClass/statistics/ServerSendController.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/UserBehaviorData.h"
#include "torvex_sdk/TorvexClass/statistics/retained/TorvexRetained.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/LogManager.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace {

/// The version of the configuration that the server shall answer with.
constexpr const char* configVersion = "3";
/// The level of a logger that writes only errors.
constexpr int errorsOnly = 4;
/// An interval of play counts for no more than this. Nobody plays for longer without a break.
constexpr int maxPlaySeconds = 36000;

// The stopwatches of TorvexTool that run here.
constexpr const char* playTime = "GameTotalTime";
constexpr const char* launchTime = "LaunchTime";
// Runs in milliseconds, unlike the two above: levelShootStart() and levelShootEnd() must use the
// Msec functions for it.
constexpr const char* shotTime = "CurShootTime";

// Started by levelStart(), read by levelShootStart() while it runs, and stopped by levelEnd(). The
// background functions do not name it; they go through the static pauseAll() and resumeAll().
LevelClock levelClock;

/// Adds what was played since the stopwatch of the play time was started.
void addPlayTime() {
    // Only the upper end is cut: 600 seconds stay 600, but 40000 count as 36000. The stopwatch is
    // not restarted here, so a caller has to see to that before the next call, or the same seconds
    // are added twice. levelEnd() does it itself, enterBackground() leaves it to
    // enterForeground().
    const int seconds =
        std::min(TorvexTool::getInstance()->getIntervalTimeForStart(playTime), maxPlaySeconds);
    TorvexFile::getInstance()->addGameTotalTimeSec(seconds);
    TorvexUserData::getInstance()->addCurPlayGameTimeSec(seconds);
}

// ---- The parts of the start, in their order

void startConfiguration(int abTestValue) {
    TorvexTime::getInstance()->calibrateTime();
    // The bare getInstance() calls in these helpers drop their result. They are there so that the
    // service exists from this point of the start on.
    orvgoogle::OrvGoogleRemoteConfig::getInstance();
    // Chooses the file that the server configuration reads.
    ad::AdConfig::initAdConfig();
    ad::AdTimeCountUtils::getInstance();
    // Later steps such as registerAdUnits() read the server configuration, so it has to be in
    // place before startStatistics() runs.
    TorvexServerConfig::getInstance()->init(abTestValue);
    TorvexPlatform::setGameLaunchFinished();
    TorvexLanguage::getInstance();
}

void recordLaunch() {
    // Each of the first three is recorded when it is asked for the first time.
    TorvexFile* const file = TorvexFile::getInstance();
    // The results are dropped: asking now fixes the values at the first launch and not at some
    // later read.
    file->getFirstLaunchMin();
    file->getFirstLaunchSec();
    file->getFirstVersionCode();
    file->addLoginGameNum();
    TorvexUserData::getInstance()->setCurLoginGameTimeSec(getTime());
}

/// The ads themselves start later, since they may wait for the player's consent.
void registerAdUnits() {
    // The "ad" object has one entry for each ad type, under the key from getAdTypeKeyString().
    // Each reader is a temporary that registers its units and is gone again.
    const Json& ads = jsonAt(TorvexServerConfig::getInstance()->getJsonServerConfig(), "ad");
    for (const auto type : {ad::AdShowType::banner, ad::AdShowType::interstitial, ad::AdShowType::video})
        ad::AdUtilsReader(type, jsonAt(ads, ad::AdUtilsReader::getAdTypeKeyString(type))).registerUnits();
}

void startStatistics(int userGroup) {
    // Its first use seeds rand(), which must not happen during a level.
    GameToolNet::getInstance();
    // The first report has what the player's ads were worth.
    registerAdUnits();
    GameTimeDataMonitor::getInstance();
    ad::AdWorthUtils::getInstance();
    ad::AdWorthDataUtils::getInstance();
    ad::event::AdWorthEventDataUtils::getInstance();
    TorvexRetained::getInstance()->init();
    gtuser2::GTUser::getInstance()->setup(userGroup);
    // Which of these events exist may depend on the player's record.
    ad::event::AdWorthEventUtils::getInstance();
    adsource::AdSourceUtils::getInstance()->requestAllSource();
    // The user group goes to GTUser above and to this record, and both get the value that init()
    // has put into GameContext, so the three agree.
    TorvexRetained::getInstance()->setGroup1_10(userGroup);
}

void startAds() {
    // Both log modes are set before AdUtils starts, so that they already hold for what its init()
    // does. The eCPM values are fetched only if the app uses the ad SDK, while AdUtils is started
    // in either case.
    ad::AdFlowLogHandle::setAdRequestLogMode(true);
    ad::AdFlowLogHandle::setFlowLogMode(true);
    ad::AdUtils::shared()->init();
    if (TorvexAppConfig::getInstance()->isUseAdSdk())
        ad::AdWorthUtils::getInstance()->readEcpmFromServer();
}

void reportLaunch(int levelType) {
    if (TorvexFile::getInstance()->isFirstLaunchGame())
        TorvexLevelStatistics::getInstance()->levelStart_statistics(levelType, 0);
    TorvexRetained::getInstance()->setLevelType(levelType);
    // The first start of the play time. addPlayTime() measures from here, so no level may end and
    // the game may not go to the background before init() has come this far.
    TorvexTool::getInstance()->setStartTime(playTime);
    TorvexTool::getInstance()->setStartTime(launchTime);
    UserBehaviorData::getInstance()->sendUserInfo();
    // Only the launch passes true; leaving the screen and ending a level pass false.
    UserBehaviorData::getInstance()->sendGameOutInfo(true);
}

void askForConsent() {
    // The check below uses the stored level. levelEnd() repeats it with the level that has just
    // ended, so a player who is not asked now is looked at again after each level.
    ad::AdConfig::initGDPR();
    ad::AdConfig::autoCheckPrivacyBanner(TorvexUserData::getInstance()->getCurLevel());
}

void startTiktok() {
    const TorvexAppConfig* const config = TorvexAppConfig::getInstance();
    // An app whose configuration does not list "tiktok" never reaches the Java side here, so its
    // two ids are not read.
    if (config->isInitSDK("tiktok"))
        TorvexPlatform::initTiktokSDK(config->getTiktokAppId(), config->getTiktokTTAppId());
}

// ----

/// Stores the ad settings that the server has answered with. Any other text changes nothing.
void takeServerConfig(const std::string& reply) {
    // The result of this first parse is not checked on its own. A broken reply is caught below,
    // where the text inside it has to parse as well.
    Json envelope;
    parseJsonText(reply, &envelope);
    const Json& data = jsonAt(envelope, "data");
    Json config;
    // The settings are JSON within JSON: "adJson" is an encrypted text that must itself parse once
    // it is decrypted. A failure returns before anything is stored, so the version stays as well
    // and the next request still names the old one.
    if (!parseJsonText(TorvexTool::getInstance()->decrypt(jsonString(data, "adJson")), &config))
        return;
    // Settings without an "ad" entry would leave registerAdUnits() with nothing to register, so
    // they do not replace the stored ones. The version below is taken all the same.
    if (!jsonAt(config, "ad").is_null()) {
        // The same text is stored and applied, so that the running game and the next start work
        // with equal settings.
        const std::string text = compactJsonText(config);
        TorvexServerConfig::getInstance()->setServerConfig(text);
        TorvexServerConfig::getInstance()->updateJsonParameters(text);
    }
    // The version counts only if it is a string; otherwise the stored one stays. strtol() reads
    // the leading digits, so "12" and "12b" both give 12, and a text without digits gives 0.
    // requestConfigDataFromServer() sends the number back with the next request.
    if (const Json& version = jsonAt(data, "adVersion"); version.is_string()) {
        const long number = std::strtol(jsonString(version).c_str(), nullptr, 10);
        TorvexFile::getInstance()->setServerConfigAdVersion(static_cast<int>(number));
    }
}

}  // namespace

TorvexSdk* TorvexSdk::getInstance() {
    // Created at the first call and never deleted, so it can still be used while the program shuts
    // down.
    static auto* const instance = new TorvexSdk();
    return instance;
}

void TorvexSdk::setLogMode(bool on) {
    TorvexTool::SetLogMode(on);
    iap::IAPUtils::getInstance()->setLogMode(on);
    TorvexPlatform::setLogMode(on);
    // Switching the log off also limits the loggers of LogManager to errors. Switching it on
    // leaves their levels as they are.
    if (!on)
        torvex::LogManager::getInstance()->setAllLogMode(errorsOnly);
}

bool TorvexSdk::isLogMode() const {
    return TorvexTool::IsLogMode();
}

void TorvexSdk::init(TorvexDelegate* delegate, int levelType, int userGroup) {
    // The context is filled before anything else, because the services started below may ask for
    // the delegate or the user group as soon as they run.
    GameContext& game = GameContext::getInstance();
    game.delegate = delegate;
    game.userGroup = userGroup;
    // The game starts in the foreground. An enterForeground() that comes without an earlier
    // enterBackground() therefore reports no resume to the analytics.
    _wasInBackground = false;

    // A service finds those that were started before it, so the order matters. The hot update is the first,
    // because it may replace the files that the others read.
    _addOnAskUpgradeTrigger();
    const std::set<int> groups = TorvexAppConfig::getInstance()->getAdTestGroup();
    // Drawn before startConfiguration(), which hands the value to the server configuration.
    game.abTestValue = TorvexTool::getInstance()->getABTestRandomValue("KEX_Evolution_AdTest", groups);
    startConfiguration(game.abTestValue);
    recordLaunch();
    startStatistics(userGroup);
    startAds();
    reportLaunch(levelType);
    // At the latest here the analytics are created. Their _init() sends the app start event at
    // once and needs the user's random id and first version, so it follows recordLaunch().
    orvAnalytics::OrvGoogleAnalytics::getInstance();
    iap::IAPUtils::getInstance()->loadIAPConfig();
    // The reply comes later and goes to takeServerConfig(). This start continues with the settings
    // that are already there.
    requestConfigDataFromServer();
    orvlog::confirmLoggingState();
    // The start counts as a resume, so that the first applicationOnPause() has a beginning to pair
    // with.
    TorvexRetained::getInstance()->applicationOnResume();
    UnityEventManager::GetUnityEventManager()->SendSessionEventByAuto();
    UnityEventManager::GetUnityEventManager()->scanUnityEventRevenue();
    ad::event::AdWorthEventUtils::getInstance()->sendTotalWorthForEventByGame();
    askForConsent();
    startTiktok();
    torvex::OrvMusic::getInstance()->onGameLaunch();
}

TorvexDelegate* TorvexSdk::getTorvexDelegate() const {
    TorvexDelegate* const delegate = GameContext::getInstance().delegate;
    // Within this class only init() sets the delegate, so the assertion reports a call that comes
    // too early.
    TXASSERT(delegate, "请设置代理");
    return delegate;
}

void TorvexSdk::_addOnAskUpgradeTrigger() {
    // Each call appends one more observer, which is one reason why init() may run only once: after
    // two runs a single upgrade would ask the player twice.
    TXHotUpdate::HotUpdateController::getInstance()->askUpgradeObservers.append(
        [](const TXHotUpdate::AskForUpdateConfig& config) {
            // The dialog is shown from the main thread, whichever thread reports the upgrade. The
            // configuration is captured by value, since the reference may be gone when the task
            // runs.
            engine::performOnMainThread([config] {
                torvex::sdkLog().info("【热更】Ask for upgrade trigger.");
                TorvexPlatform::showUpdateGameDialog(TorvexPlatform::getPackageName(), config.isForce != 0);
            });
        });
}

void TorvexSdk::requestDeviceId() {
    if (TorvexFile::getInstance()->getDeviceId().empty())
        TorvexPlatform::requestDeviceId();
}

void TorvexSdk::requestConfigDataFromServer() {
    // Numbers are sent as texts too, so version 12 goes out as "12". takeServerConfig() expects
    // "adVersion" in the same form.
    const OrderedJson request = {
        {"sdkVersion", configVersion},
        {"appVersion", std::to_string(TorvexPlatform::getAppVersion())},
        {"adVersion", std::to_string(TorvexFile::getInstance()->getServerConfigAdVersion())},
        {"packname", TorvexPlatform::getPackageName()},
        {"uid", TorvexFile::getInstance()->getRandomUUID()},
    };
    // The reply handler is a free function and holds no object, so a late reply depends on nothing
    // that may have gone.
    TorvexNet::getInstance()->sendHttp(
        NET_ACT_SDK_CONFIG, UrlEncodeHelper::url_encode(compactJsonText(request)), takeServerConfig, 1, 5);
}

void TorvexSdk::enterBackground() {
    // The clocks stop before any service is told, so that the work below does not count as level
    // time.
    LevelClock::pauseAll();
    ServerSendController::getInstance()->resetAllOnPause();
    ad::AdUtils::shared()->onPause();
    gtuser2::GTUser::getInstance()->onPause();
    ad::AdWorthLogSender::getInstance()->onAppPause();
    ad::AdTimeCountUtils::getInstance()->onAppPause();
    // Has to come before the reports below, so that the totals they read include the last stretch
    // of play. levelEnd() keeps the same order.
    addPlayTime();
    GameTimeDataMonitor::getInstance()->onApplicationPause();
    LevelActionStatistics::getInstance()->onPause();
    UserBehaviorData::getInstance()->sendUserInfo();
    UserBehaviorData::getInstance()->sendGameOutInfo(false);
    UserBehaviorData::getInstance()->sendPlayLevelInfo();
    TorvexRetained::getInstance()->applicationOnPause();
    // While an ad of the SDK is open the player has not really left, so the analytics session goes
    // on.
    if (!ad::AdUtils::shared()->isAdOpen())
        orvAnalytics::OrvGoogleAnalytics::getInstance()->onAppPause();
    _wasInBackground = true;
    // The last step, so that the events sent above have reached the event log before it is told of
    // the pause.
    orvlog::onPause();
}

void TorvexSdk::enterForeground() {
    RetryPause::endAll();
    LevelClock::resumeAll();
    // The flag keeps a call right after the launch from counting as a resume, because the
    // analytics have already noted their start time in _init(). An open ad is left out as in
    // enterBackground().
    if (_wasInBackground && !ad::AdUtils::shared()->isAdOpen())
        orvAnalytics::OrvGoogleAnalytics::getInstance()->onAppResume();
    _wasInBackground = false;
    ad::AdUtils::shared()->onResume();
    GameTimeDataMonitor::getInstance()->onApplicationResume();
    gtuser2::GTUser::getInstance()->onResume();
    ad::AdWorthLogSender::getInstance()->onAppResume();
    // Time in the background is not played time: 600 seconds of play, 3000 away and 60 more add up
    // to 660, because the count begins again here.
    TorvexTool::getInstance()->setStartTime(playTime);
    ad::AdTimeCountUtils::getInstance()->onAppResume();
    TorvexRetained::getInstance()->applicationOnResume();
    UnityEventManager::GetUnityEventManager()->scanUnityEventLogSend();
    orvlog::onResume();
    TXHotUpdate::HotUpdateController::getInstance()->onResume();
}

void TorvexSdk::becomeActive() {
    torvex::OrvMusic::getInstance()->onAppBecomeActive();
}

void TorvexSdk::levelStart(int level) {
    levelClock.start();
    // levelShootEnd() files its records under the play number, so the number has to change before
    // the first shot of a new attempt.
    TorvexFile::getInstance()->addPlayNumForLevel(level);
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
    UserBehaviorData* const behavior = UserBehaviorData::getInstance();
    // The shot number begins anew, so that the first levelShootStart() makes it 1, on which the
    // format in levelShootEnd() depends.
    behavior->resetCurShootStepNum();
    behavior->setCurLevelStar(0);
    // 0 stands for a level in play, until levelEnd() puts its result of 1 to 3 there.
    behavior->setCurGameState(0);
    behavior->resetCurAreaVer2();
    behavior->sendPlayLevelInfo();
}

void TorvexSdk::levelEnd(int level, int result) {
    ad::AdConfig::autoCheckPrivacyBanner(level);
    const int seconds = levelClock.stop();
    TorvexFile::getInstance()->addLevelTotalTimeSec(seconds);
    UserBehaviorData* const behavior = UserBehaviorData::getInstance();
    // Replaces the time that the last levelShootStart() has set, so that the closing report has
    // the full length of the level.
    behavior->setCurPlayLevelTimeSec(seconds);
    behavior->setCurGameState(result);
    behavior->sendPlayLevelInfo();
    addPlayTime();
    behavior->sendUserInfo();
    behavior->sendGameOutInfo(false);
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
    // Belongs to addPlayTime() above. The stopwatch runs on between levels, so time spent in menus
    // counts as play time too.
    TorvexTool::getInstance()->setStartTime(playTime);
}

void TorvexSdk::levelShootStart() {
    UserBehaviorData* const behavior = UserBehaviorData::getInstance();
    // Counted at the start, so that levelShootEnd() reads the number of the shot it closes.
    behavior->addCurShootStepNum();
    TorvexTool::getInstance()->setStartTimeMsec(shotTime);
    // If the player leaves during the level, the report from enterBackground() has the level time
    // as of this shot.
    behavior->setCurPlayLevelTimeSec(levelClock.getSeconds());
    // These values describe a single shot and are cleared at its start. The touched area is not
    // among them: levelShootEnd() clears it after use, so it also takes in what is recorded
    // between two shots.
    behavior->resetCurMoveTimeMsecString();
    behavior->resetCurClickSwapNum();
    behavior->resetCurShootCollisionNum();
    behavior->resetCurShootExplodeNum();
    behavior->resetCurShootDropNum();
    behavior->resetCurContinueShootNum();
    behavior->resetCurShootScoreNum();
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
}

void TorvexSdk::levelShootEnd() {
    UserBehaviorData* const behavior = UserBehaviorData::getInstance();
    const int step = behavior->getCurShootStepNum();
    std::string moveTimes = behavior->getCurMoveTimeMsecString();
    // Without a move the text is empty, and pop_back() on an empty string is undefined.
    if (!moveTimes.empty())
        moveTimes.pop_back();  // the separator behind the last time
    const engine::Vec2 low = behavior->getCurAreaMinVec2();
    const engine::Vec2 high = behavior->getCurAreaMaxVec2();
    // The second shot, with 850 ms, one move of 300, corners (10.7, 20) and (200, 400) and the
    // counts 1 to 5, gives ",2,850,300@10,20,200,400,1,2,3,4,5". The casts drop the fraction. Only
    // the first shot has no leading comma, so the records of an attempt can simply be appended to
    // each other.
    const std::string record = fmt::format(
        "{}{},{},{}@{},{},{},{},{},{},{},{},{}",  //
        step == 1 ? "" : ",", step, TorvexTool::getInstance()->getIntervalTimeMsecForStart(shotTime),
        moveTimes, static_cast<int>(low.x), static_cast<int>(low.y), static_cast<int>(high.x),
        static_cast<int>(high.y), behavior->getCurClickSwapNum(), behavior->getCurShootCollisionNum(),
        behavior->getCurShootExplodeNum(), behavior->getCurShootDropNum(),
        behavior->getCurContinueShootNum());
    const TorvexUserData* const user = TorvexUserData::getInstance();
    const int level = user->getCurLevel();
    // Level and play number together form the key, so a second attempt at a level does not mix
    // with the first.
    behavior->addLevelInfoForShootStep(level, user->getPlayNumForLevel(level), record);
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
    behavior->resetCurAreaVer2();
}

bool TorvexSdk::isPrivacySettingsButtonEnabled() const {
    return ad::AdConfig::shouldShowGDPR();
}

void TorvexSdk::showGDPRPrivacySettings() {
    ad::AdConfig::manualShowGDPRBanner();
}
