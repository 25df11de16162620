#pragma once

#include "engine/base/ObserverList.h"
#include "torvex_sdk/TorvexClass/hotupdate/AskForUpdateConfig.h"

namespace TXHotUpdate {

/// Downloads and applies patches of the game's assets. It is not implemented yet.
class HotUpdateController {
public:
    static HotUpdateController* getInstance() {
        static auto* const instance = new HotUpdateController();
        return instance;
    }

    /// Asks the server again if the last answer is old.
    void onResume() {}

    /// Notified on the hot update's thread when the server demands a new version of the app.
    engine::ObserverList<AskForUpdateConfig> onAskUpgrade;

private:
    HotUpdateController() = default;
};

}  // namespace TXHotUpdate
