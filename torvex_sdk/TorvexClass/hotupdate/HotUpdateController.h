#pragma once

#include "engine/base/ObserverList.h"
#include "torvex_sdk/TorvexClass/hotupdate/AskForUpdateConfig.h"
#include "torvex_sdk/TorvexClass/hotupdate/DownloadSummary.h"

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

    // These are notified on the hot update's thread.

    /// A run has ended.
    engine::ObserverList<DownloadSummary> hotUpdateEndObservers;
    /// The server demands that the player installs a new version of the app.
    engine::ObserverList<AskForUpdateConfig> askUpgradeObservers;

private:
    HotUpdateController() = default;
};

}  // namespace TXHotUpdate
