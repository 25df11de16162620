#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <set>
#include <string>

#include "engine/base/ObserverList.h"
#include "engine/schedule/WorkerThread.h"
#include "torvex_sdk/TorvexClass/hotupdate/AskForUpdateConfig.h"
#include "torvex_sdk/TorvexClass/hotupdate/DownloadSummary.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateState.pb.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace TXHotUpdate {

/// When a run was asked for. The server may answer a launch differently.
enum class HotUpdateTiming { Normal, OnStart };

/// Downloads patches of the game's assets and settings, and puts them into use.
///
/// Each patch has a folder on the search path. A new version is prepared in a folder of its own, which goes
/// in front of that once it is complete, and is merged into it at the next start, before the game reads from
/// either. So the game finds all of a version or none of it, whenever the process ends. Until that start,
/// nothing is removed that the game may have loaded, because it reads pictures again when the GL context was
/// lost.
///
/// Runs happen on a thread of their own, one after the other. Unless it says otherwise, an operation belongs
/// to the main thread.
class HotUpdateController {
public:
    /// Returns the controller, which is created on first use and never destroyed. Its creation puts into use
    /// what is installed and asks the server for news, if the package's "app.txt" names one that speaks
    /// HTTPS.
    static HotUpdateController* getInstance();

    /// Asks the server again if the last time was 20 minutes ago. Must be called when the player returns.
    void onResume();
    /// Asks the server now, and adds `parameters` to the request. Returns false if a run is on its way
    /// already.
    bool startHotUpdate(const Json::object_t& parameters = {});
    /// Asks the server as soon as the runs that are on their way have ended.
    void forceUpdate() { _addHotUpdateTask(HotUpdateTiming::Normal, {}); }

    // ---- What is installed. Any thread but that of the observers may ask, and waits until a run has ended.

    LocalState getCurrentLocalState() const;
    /// Returns the installed patches as "NAME:VERSION_NAME:VERSION". Does not wait, but returns "" during a
    /// run.
    std::string getCurrentHotUpdatePatchInfo() const;
    /// Returns the ids of the installed changes of settings as "ID_ID".
    std::string getCurrentHotUpdateKVInfo() const;
    /// Returns all of it in a form to be read by people.
    Json getCurrentLocalStateDebugInfo() const;

    // ---- These are notified on the thread of the runs.

    engine::ObserverList<DownloadState> stateChangedObservers;
    engine::ObserverList<> hotUpdateStartObservers;
    engine::ObserverList<DownloadSummary> hotUpdateEndObservers;
    /// The server demands that the player installs a new version of the app.
    engine::ObserverList<AskForUpdateConfig> askUpgradeObservers;

private:
    HotUpdateController();

    void _restoreState();
    /// Puts into use what is installed. Returns whether there were new settings.
    bool _applyLocalPatchSync();
    void _addHotUpdateTask(HotUpdateTiming timing, const Json::object_t& parameters);

    // ---- These belong to a run.

    void _setToStartState(const std::string& body, int64_t time);
    void _execHotUpdate(HotUpdateTiming timing);
    void performStep(HotUpdateTiming timing);
    void _syncHotUpdatePatchs();
    void _fetchHotUpdateInstructions(HotUpdateTiming timing);
    void _downloadResources();
    /// Reduces `room` by the size of the downloads. Refuses the update if they are larger.
    bool _downloadPatch(PatchUpdateInfo* patch, uint64_t* room);
    /// Prepares the downloads for the installation. Refuses the update if that takes more than `room`.
    void unpackDownloads(uint64_t room);
    void failDownload(PatchUpdateInfo* patch);
    /// Removes an update that is too large, and does not download it again before the server offers another.
    void refuseUpdate();
    void _commitResources();
    void commitSettings();
    void _applyLocalPatch();
    void _setErrorState(const std::string& message);
    void sendEvent(const std::string& name, const std::string& error = {}) const;
    DownloadSummary summarize() const;

    /// Stores both records and notifies the observers.
    void _onStateChanged();
    void _storeState();
    /// Stores the record of what is installed. Returns false if that was not possible.
    bool storeLocalState();

    std::string patchInfo() const;
    std::string settingsInfo() const;

    const std::string server_;  ///< named by the package; empty if it names none
    std::string workDir_;       ///< without a slash at the end; empty without a server

    /// Held during a whole run. Guards the two records.
    mutable std::mutex stateMutex_;
    DownloadState downloadState_;
    LocalState localState_;

    std::atomic<int64_t> lastRequestTime_ = 0;
    std::atomic<int> pendingRuns_ = 0;

    std::mutex unwrittenMutex_;
    /// The changes of settings that a run has handed to the main thread and that are not written yet. They
    /// are stored as not applied, so that the next start writes them if the process ends first.
    std::set<std::string> unwrittenUpdates_;

    engine::WorkerThread updateWorker_;
};

}  // namespace TXHotUpdate
