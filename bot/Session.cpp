#include "bot/Session.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <span>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/GameApplication.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/effects/particles/PyrelParticleSystem.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/PreloadLists.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "bot/MoveChooser.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Strings.h"
#include "engine/label/Label.h"
#include "engine/math/Random.h"
#include "engine/particle/ParticleSystem.h"
#include "engine/schedule/Scheduler.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/oparticle/ParticleSystemManager.h"
#include "offscreen/Context.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"

using engine::Director;

namespace bot {

namespace {

constexpr int framesPerMinute = SteppedEngine::framesPerMinute;
/// How often a wait looks whether it is over.
constexpr int framesBetweenLooks = 10;
constexpr float secondsAfterLevel = 10;
constexpr int mostLooksAtTimers = 60;
/// The timers that the SDK's services keep once they have seen their first ad.
constexpr int lateTimersOfSdk = 3;
/// The real time after which a step counts as hanging.
constexpr unsigned patienceSeconds = 300;

void require(bool condition, const std::string& complaint) {
    if (!condition)
        throw Fault(complaint);
}

bool startsWithAny(const std::string& line, std::span<const char* const> starts) {
    return std::any_of(starts.begin(), starts.end(),
                       [&line](const char* start) { return line.starts_with(start); });
}

/// Any other line of the log tells of a failed assertion, a missing asset or some other mistake.
bool isRoutine(const std::string& line) {
    constexpr const char* starts[] = {"GameApplication::start", "WylMainLayer: all is loaded", "Game: "};
    return startsWithAny(line, starts);
}

/// Returns whether the line tells of a server or an ad network that has failed: it did not answer, refused a
/// request, or sent something damaged.
bool blamesServer(const std::string& line) {
    constexpr const char* starts[] = {
        "A request to ",
        "http://127.0.0.1:",  // a download that failed, or was of no use
        "The checksum of ",
        "Error opening zip archive: ",
        "Error reading zip file: ",
        "The hot update from ",
        "The house ad ",
        "The event log cannot ",
        "The server \"ad_worth\" answers no prices",
        "The country service answers ",
        "The attribution ",
        "The time of ",
        "Google Ads has not taken a conversion",
        "A conversion for Google Ads is lost",
        "Unity Ads has refused ",
        "Ads: The ad of ",
        "Ads: The network of ",
        "Ads: The end of the ad of ",
        "Ads: Nobody waits for the reward ",
    };
    return startsWithAny(line, starts);
}

bool offersMove() {
    std::mt19937 unused;
    return CtlGameInput::getInstance()->canInput() && CtlMoveLimit::getInstance()->getMoveLimit() > 0 &&
           chooseMove(unused) != board::noCell;
}

}  // namespace

Session::Session(std::optional<unsigned> phoneSeed) {
    alarm(patienceSeconds);
    GameApplication::start();
    GameApplication::setEngineSwitches();
    game::createShaderGLProgram();
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_rainbow.plist");
    preloadSounds();
    stage_.onFrameEnd = [this](double milliseconds) { onFrameEnd(milliseconds); };
    if (phoneSeed) {
        phone_.emplace(content_, *phoneSeed).launch();
    } else {
        ads_.emplace();
        // Otherwise the SDK would ask for the player's consent after some level.
        ad::AdConfig::updateGDPRConsentCallBack();
    }
    // Some controllers start to listen when the first level needs them, and go on for good.
    begin(noTask_, 0);
    level_.open(noTask_.level);
    end();
    // So do the manager of the particles that celebrate the first win, and the SDK's figures about it.
    OPX::ParticleSystemManager::getInstance();
    ad::event::AdWorthEventDataUtils::getInstance();
    atStart_ = takeCensus();
    atStart_.timers += phone_ ? lateTimersOfSdk : 0;
}

// A loading screen would otherwise wait for another thread, and so for a different number of frames each
// time.
void Session::preloadSounds() {
    std::vector<const char*> files = PRELOAD_EFFECT_1;
    files.insert(files.end(), PRELOAD_EFFECT.begin(), PRELOAD_EFFECT.end());
    const auto pending = std::make_shared<size_t>(files.size());
    for (const char* const file : files)
        CtlAudioMgr::getInstance()->preLoadEffect(file, [pending](bool) { --*pending; });
    require(stage_.stepUntil([&pending] { return *pending == 0; }), "the sounds do not load");
}

void Session::onFrameEnd(double milliseconds) {
    task_->frames++;
    frames_.onFrameEnd(milliseconds, task_->frameTimes);
    stage_.clock().advance(std::chrono::microseconds(std::chrono::minutes(1)) / framesPerMinute);
    if (phone_)
        phone_->onFrame();
}

// ---- A play

void Session::begin(Task& task, unsigned seed) {
    task_ = &task;
    stage_.clear();
    java().forgetCalls();
    if (ads_)
        ads_->placements.clear();
    progress_.settings.values.clear();
    progress_.restart();
    while (PlayerData::getInstance()->getMaxLevel() < task.level)
        PlayerData::getInstance()->updateMaxLevel();
    game::_levelType = task.set;

    std::seed_seq sequence{seed, static_cast<unsigned>(task.level)};
    random_.seed(sequence);
    std::srand(random_());
    engine::seedRandom(random_());
}

void Session::beginStep() {
    alarm(patienceSeconds);
    checkLog();
    require(++task_->steps != task_->lastStep, "this is the last step");
}

void Session::checkLog() {
    for (const std::string& line : log_.lines())
        require(isRoutine(line) || (phone_ && blamesServer(line)), "the log says: " + line);
    log_.take();
}

bool Session::awaitTurn() {
    for (const int64_t start = task_->frames; task_->frames - start < framesPerMinute;) {
        require(level_.waitForRest(), "the board does not come to rest: " + level_.formatPieces());
        if (!game::_lyGame || PlayedLevel::hasEnded())
            return false;
        if (offersMove()) {
            const std::string fault = level_.findFault();
            require(fault.empty(), fault);
            if (const std::string piece = level_.findUnsettledPiece(); !piece.empty())
                waitUntil([this] { return !game::_lyGame || level_.findUnsettledPiece().empty(); }, piece);
            return true;
        }
    }
    throw Fault("the level neither offers a move nor ends: " + level_.formatPieces());
}

void Session::waitUntil(const std::function<bool()>& isDone, const std::string& complaint) {
    for (int frames = 0; !isDone(); frames += framesBetweenLooks) {
        require(frames < framesPerMinute, complaint);
        stage_.step(framesBetweenLooks);
    }
}

// ---- What is left over

void Session::end() {
    stage_.clear();
    // Fades and delayed sounds run out. These empty frames would flatter the speed, so they are not counted.
    task_ = &noTask_;
    level_.wait(secondsAfterLevel);
    checkLog();
    require(GameCandy::_count == 0, engine::format("%d pieces outlive the level", GameCandy::_count));
    const int effects = CtlGamePool::getInstance()->countUsedNodes();
    require(effects == 0, engine::format("%d effects do not return to their pools", effects));
}

Session::Census Session::takeCensus() {
    // The countdown to the next life rightly goes on between levels.
    progress_.restart();
    // The singleton cannot be replaced, so it is destroyed and reconstructed in place.
    std::destroy_at(CtlGamePool::getInstance());
    std::construct_at(CtlGamePool::getInstance());
    return {engine::Node::getLiveCount(), Director::getInstance()->getScheduler()->countRunningCalls(),
            Director::getInstance()->getEventDispatcher()->countListeners()};
}

void Session::checkPiles() {
    Census now = takeCensus();
    // An ad that loads and a request that is repeated have timers too, but those come and go.
    for (int looks = 0; phone_ && now.timers > atStart_.timers && looks < mostLooksAtTimers; looks++) {
        level_.wait(secondsAfterLevel);
        now = takeCensus();
    }
    require(
        now.nodes <= atStart_.nodes && now.timers <= atStart_.timers && now.listeners <= atStart_.listeners,
        engine::format("%d nodes, %d timers and %d listeners have piled up", now.nodes - atStart_.nodes,
                       now.timers - atStart_.timers, now.listeners - atStart_.listeners));
}

bool Session::savePicture(const std::string& path) {
    constexpr engine::Size size = SteppedEngine::viewSize;
    const offscreen::Context context(static_cast<int>(size.width), static_cast<int>(size.height));
    if (!context.isValid() || stage_.scene()->getChildrenCount() == 0)
        return false;
    Director::getInstance()->setView(engine::View::create(size));
    Director::getInstance()->startAnimation();
    stage_.step(1, 0);
    return context.savePng(path);
}

}  // namespace bot
