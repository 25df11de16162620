#include "bot/Phone.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <utility>

#include "content/Script.h"
#include "engine/app/Application.h"
#include "engine/app/MainThread.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "host/OtherThreads.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"
#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"

namespace bot {

namespace {

constexpr int framesBetweenAnswers = 30;
// The game time of that many frames. It multiplies before it divides, to lose as little as
// possible to rounding: 3600 frames a minute would give 500 ms.
constexpr std::chrono::milliseconds timeBetweenAnswers{1000 * 60 * framesBetweenAnswers /
                                                       SteppedEngine::framesPerMinute};

const engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

void giveDeviceId() {
    const std::string id = "monkey";
    TorvexIconAdController::getInstance()->firstRequestAd(id);
    TorvexTableViewAdController::getInstance()->firstRequestAd(id);
}

// The ids are stored before the two calls, so that they are in place for whatever these set off.
void giveReferrer() {
    engine::SettingsStore::getInstance()->setStringForKey("adsource_idfa", "monkey");
    engine::SettingsStore::getInstance()->setStringForKey("adsource_idfa_real", "monkey");
    adsource::AdSourceUtils::getInstance()->platformCallback_onGoogleReferrerApiGot("");
    adsource::AdSourceUtils::getInstance()->callS2SApi();
}

void finishRemoteConfig() {
    orvgoogle::OrvGoogleRemoteConfig::getInstance()->callbackWithFetchActiveFinished();
}

}  // namespace

Phone::Phone(const SampleContent& content, unsigned seed) {
    services_->failAtRandom(seed);
    services_->passTime(timeBetweenAnswers);
    const std::string settings = "app.txt";
    // The services' settings are appended to the text that the file already has, which keeps the
    // sample's own settings.
    content.write(settings, files().getStringFromFile(settings) + services_->settings());
    answerCalls();
}

Phone::~Phone() {
    // What the SDK still does must not find its storage gone.
    services_.reset();
    // The members are destroyed only after this body, so the threads can finish while java_ and
    // storage_ still exist.
    waitForOtherThreads();
}

/// Lets the Java side answer later, as it does on a phone.
void Phone::answerCalls() {
    java_.answer("getPackageName", std::string("com.brisvale.desktop"));
    constexpr std::pair<const char*, void (*)()> answers[] = {
        {"requestDeviceId", giveDeviceId},
        {"callGoogleReferrerApi", giveReferrer},
        {"remoteConfigFetchAndActivate", finishRemoteConfig},
        {"nativeAutoShowGDPR", ad::AdConfig::updateGDPRConsentCallBack},
        {"nativeManualShowGDPR", ad::AdConfig::updateGDPRConsentCallBack},
    };
    for (const auto& [method, answer] : answers)
        java_.answerBy(method, [answer = answer](const auto&) {
            // The caller gets an empty value at once, and the real answer comes through the main
            // thread. The lambda holds its own copy of the function pointer, as the table is gone
            // when this method returns.
            engine::performOnMainThread(answer);
            return engine::java::Value();
        });
    // The SDK shows one when it cannot go on, and the player can then only leave.
    java_.answerBy("showDialog", [](const FakeAdLayer::Arguments& arguments) {
        engine::log("a dialog ends the game: %s", std::get<std::string>(arguments[1]).c_str());
        return engine::java::Value();
    });
}

void Phone::launch() {
    engine::Application::getInstance()->applicationDidFinishLaunching();
}

// The counter starts at 0, so the very first frame hands over answers. It is then set to 29, the
// next 29 calls return early, and the one after them answers again: one call in 30.
void Phone::onFrame() {
    if (framesUntilAnswers_-- > 0)
        return;
    framesUntilAnswers_ = framesBetweenAnswers - 1;
    // Waiting before the time passes lets the threads finish what they are sending, so that their
    // speed does not decide which requests are answered now. The second wait lets them deal with
    // the answers before the requests are forgotten.
    waitForOtherThreads();
    services_->passTime(timeBetweenAnswers);
    waitForOtherThreads();
    services_->forgetRequests();
}

void Phone::changeNetworks(std::mt19937& random) {
    // True three times in four. The braces below evaluate their members in order, which keeps the
    // draws in a fixed sequence for a seed. An unlucky price takes no second draw.
    const auto isLucky = [&random] { return random() % 4 > 0; };
    for (auto& [key, network] : java_.networks)
        network = {.answers = isLucky(),
                   .fills = isLucky(),
                   .shows = isLucky(),
                   .price = isLucky() ? static_cast<float>(random() % 100) / 10 : 0,
                   .token = isLucky() ? "token" : "",
                   .seconds = static_cast<float>(random() % 60)};
}

void Phone::closeAd(std::mt19937& random) {
    if (!hasOpenAd())
        return;
    // Most ads are activities of their own, which send the game to the background.
    const bool coversGame = random() % 4 > 0;
    if (coversGame)
        engine::Application::getInstance()->enterBackground();
    if (random() % 4 == 0)
        java_.click();
    // The unit is looked up while openAd still names it, and a reward goes out before the ad
    // closes. Only a video draws a number for the reward, and earns it three times in four.
    const ad::AdAdapter* const unit = ad::AdAdapterFactory::getInstance()->getAdapter(java_.openAd);
    if (unit->getAdShowType() == ad::AdShowType::video && random() % 4 > 0)
        java_.reward();
    java_.close();
    if (coversGame)
        engine::Application::getInstance()->enterForeground();
}

void Phone::offerPatch(std::mt19937& random) {
    constexpr int assetCount = 3;
    std::vector<std::filesystem::path> assets;
    for (const auto& asset : std::filesystem::directory_iterator(SampleContent::sampleFolder()))
        if (asset.is_regular_file() && asset.path().filename() != "app.txt")
            assets.push_back(asset.path());
    // A directory is listed in no particular order, so without sorting the same seed could pick
    // other assets.
    std::sort(assets.begin(), assets.end());

    PatchServer::Files replaced;
    // The same asset may be drawn twice and then fills one entry, so a patch replaces one to three
    // files.
    for (int i = 0; i < assetCount; i++) {
        const std::filesystem::path& asset = assets[random() % assets.size()];
        replaced["/" + asset.filename().string()] = content::readFile(asset);
    }
    services_->patches().clear();
    // The first patch has version 1, and each later one a higher version than the one before.
    services_->patches().offerPatch(++patchVersion_, replaced);
}

}  // namespace bot
