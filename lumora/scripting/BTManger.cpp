/*
 * Feeds the behaviour workspace a frame count and a time that both start at 0 with startGame(),
 * and looks up global variables.
 */
#include "lumora/scripting/BTManger.h"

#include "behaviour/Workspace.h"
#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"

BTManger* BTManger::getInstance() {
    // A pointer, so no destructor runs at exit while the scheduler's callback still holds `this`.
    static auto* const instance = new BTManger();
    return instance;
}

BTManger::BTManger() {
    startGame();
}

void BTManger::startGame() {
    startTime_ = engine::Director::getInstance()->getTotalTime();
    frames_ = 0;
    // Publishes frame 0 at once, before the first scheduled update.
    updateTime();
    engine::mainScheduler().scheduleUpdate([this](float) { update(); }, this, 0, false);
}

void BTManger::update() {
    ++frames_;
    updateTime();
}

void BTManger::updateTime() const {
    behaviour::Workspace* const workspace = behaviour::Workspace::getInstance();
    workspace->SetFrameSinceStartup(frames_);
    // Started at 12.5 and now at 15, the clock reads 2.5.
    workspace->SetTimeSinceStartup(engine::Director::getInstance()->getTotalTime() - startTime_);
}

std::string BTManger::getGlobalDataVar(const std::string& name, QuorvelErrorInfo& error) const {
    const auto found = globalVariables_.find(name);
    if (found != globalVariables_.end())
        return static_cast<const std::string&>(found->second);
    error = {QuorvelErrorInfo::target, "没有找到全局变量[" + name + "]"};
    return {};
}
