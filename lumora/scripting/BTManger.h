#pragma once

#include <map>
#include <string>

#include "engine/base/Trackable.h"
#include "lumora/scripting/BehaviacFileManager.h"
#include "lumora/scripting/QuorvelErrorInfo.h"
#include "lumora/scripting/ScriptText.h"

/// What the scripts of all scenes share: the access to tree files, the clock of their wait nodes, and the
/// global variables.
class BTManger : public engine::Trackable {
public:
    /// Returns the instance. It is created, and its clock started, on first use, which must come before the
    /// first tree is loaded.
    static BTManger* getInstance();

    /// Starts the clock and the count of frames at 0.
    void startGame();
    /// Counts a frame and sets the clock. The scheduler calls it in each frame.
    void update();
    /// Sets the clock without counting a frame.
    void updateTime() const;

    void setGlobalDataVar(const std::string& name, const std::string& value) {
        globalVariables_[name] = value;
    }
    /// Returns the variable. If it is missing, returns "" and sets `error`.
    std::string getGlobalDataVar(const std::string& name, QuorvelErrorInfo& error) const;

private:
    BTManger();

    BehaviacFileManager files_;
    double startTime_ = 0;
    int frames_ = 0;
    std::map<lumora::ScriptText, lumora::ScriptText> globalVariables_;
};
