#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"

#include <fmt/format.h>

#include <vector>

#include "engine/files/FileUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateStateFile.h"
#include "torvex_sdk/TorvexClass/hotupdate/LocalPatches.h"
#include "torvex_sdk/TorvexClass/hotupdate/SettingChanges.h"
#include "torvex_sdk/TorvexClass/net/ServerRequest.h"
#include "torvex_sdk/TorvexClass/tools/ProtectedServer.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace TXHotUpdate {
namespace {

constexpr const char* workFolderName = "tx_hot_update";
constexpr const char* dataFileName = "/tx_hot_update_data.bin";
constexpr const char* localStateFileName = "/tx_hot_update_local_state.bin";

constexpr int64_t resumeIntervalSeconds = 1200;

/// Returns the address of the server, or "" if there is none that can be trusted.
std::string configuredServer() {
    const std::string server = withScheme(TorvexAppConfig::getInstance()->getHotUpdateHost(), "https://");
    return !server.empty() && isProtectedServer(server) ? server : std::string();
}

}  // namespace

HotUpdateController* HotUpdateController::getInstance() {
    static auto* const instance = new HotUpdateController();
    return instance;
}

HotUpdateController::HotUpdateController() : server_(configuredServer()) {
    if (server_.empty())
        return;
    engine::FileUtils* const files = engine::FileUtils::getInstance();
    workDir_ = files->getWritablePath() + workFolderName;
    files->createDirectory(workDir_);
    _restoreState();
    localState_.set_stateversion(1);
    const bool hasNewSettings = _applyLocalPatchSync();
    // A patch may have replaced "app.txt". The server stays the one of the package: otherwise, whoever could
    // forge a single answer would have the app for ever.
    TorvexAppConfig::getInstance()->reload();
    if (hasNewSettings)
        _addHotUpdateTask(HotUpdateTiming::OnStart, {});
    _addHotUpdateTask(HotUpdateTiming::OnStart, {});
}

void HotUpdateController::onResume() {
    if (secondsSince(lastRequestTime_) >= resumeIntervalSeconds)
        startHotUpdate();
}

bool HotUpdateController::startHotUpdate(const Json::object_t& parameters) {
    if (pendingRuns_ > 0)
        return false;
    _addHotUpdateTask(HotUpdateTiming::Normal, parameters);
    return true;
}

LocalState HotUpdateController::getCurrentLocalState() const {
    const std::lock_guard lock(stateMutex_);
    return localState_;
}

std::string HotUpdateController::getCurrentHotUpdatePatchInfo() const {
    const std::unique_lock lock(stateMutex_, std::try_to_lock);
    return lock ? patchInfo() : std::string();
}

std::string HotUpdateController::getCurrentHotUpdateKVInfo() const {
    const std::lock_guard lock(stateMutex_);
    return settingsInfo();
}

Json HotUpdateController::getCurrentLocalStateDebugInfo() const {
    const LocalState state = getCurrentLocalState();
    Json patches = Json::array();
    for (const LocalPatchInfo& patch : state.patches()) {
        patches.push_back({{"patch_name", patch.patchname()},
                           {"version", static_cast<int32_t>(patch.version())},
                           {"main_path", patch.mainpath()},
                           {"temp_paths", patch.temppaths()},
                           {"need_delete_temp_paths", patch.needdeletetemppaths()}});
    }
    Json updates = Json::array();
    for (const KVInfo& update : state.kvinfos()) {
        Json pairs = Json::array();
        for (const LocalKeyValuePairs& pair : update.kvpairs())
            pairs.push_back({{"key", pair.key()}, {"value", pair.value()}, {"type", pair.type()}});
        updates.push_back({{"id", update.id()}, {"applied", update.applied()}, {"kv_pairs", pairs}});
    }
    return {{"last_local_request_time", static_cast<int32_t>(state.lastlocalrequesttime())},
            {"patches", patches},
            {"kv_infos", updates}};
}

std::string HotUpdateController::patchInfo() const {
    std::vector<std::string> patches;
    for (const LocalPatchInfo& patch : localState_.patches())
        patches.push_back(fmt::format("{}:{}", patch.patchname(), patch.version()));
    return fmt::format("{}", fmt::join(patches, "_"));
}

std::string HotUpdateController::settingsInfo() const {
    std::vector<std::string> ids;
    for (const KVInfo& update : localState_.kvinfos())
        ids.push_back(update.id());
    return fmt::format("{}", fmt::join(ids, "_"));
}

void HotUpdateController::_restoreState() {
    deserializeHotUpdateState(&downloadState_, workDir_ + dataFileName);
    deserializeHotUpdateState(&localState_, workDir_ + localStateFileName);
    correctStoredPaths(workDir_, &localState_);
    lastRequestTime_ = localState_.lastlocalrequesttime();
}

bool HotUpdateController::_applyLocalPatchSync() {
    // The game does not read from the folders yet. Later, it could miss a file that is being moved, or need
    // one again that is removed: a picture that it still shows, after the GL context was lost.
    organizeLocalPatches(&localState_);
    updateSearchPaths(localState_);
    applyKVInfos(localState_);
    const bool isNew = !markAsApplied(&localState_).empty();
    downloadState_.set_stage(isNew ? ApplyLocalPatchComplete : HotUpdateComplete);
    _onStateChanged();
    return isNew;
}

void HotUpdateController::_onStateChanged() {
    _storeState();
    stateChangedObservers.notify(downloadState_);
}

void HotUpdateController::_storeState() {
    if (workDir_.empty())
        return;
    serializeHotUpdateState(downloadState_, workDir_ + dataFileName);
    storeLocalState();
}

bool HotUpdateController::storeLocalState() {
    LocalState stored = localState_;
    {
        const std::lock_guard lock(unwrittenMutex_);
        for (KVInfo& update : *stored.mutable_kvinfos()) {
            if (unwrittenUpdates_.count(update.id()) > 0)
                update.set_applied(false);
        }
    }
    return serializeHotUpdateState(stored, workDir_ + localStateFileName);
}

}  // namespace TXHotUpdate
