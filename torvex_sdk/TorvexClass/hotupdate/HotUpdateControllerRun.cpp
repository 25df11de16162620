#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "engine/app/MainThread.h"
#include "engine/base/Utf8.h"
#include "engine/files/DiskSpace.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Unzip.h"
#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/hotupdate/AssetDownload.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateInstructions.h"
#include "torvex_sdk/TorvexClass/hotupdate/HttpRequestConfig.h"
#include "torvex_sdk/TorvexClass/hotupdate/LocalPatches.h"
#include "torvex_sdk/TorvexClass/hotupdate/SettingChanges.h"
#include "torvex_sdk/TorvexClass/net/ArrivedFiles.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

// The part of the controller that runs on its own thread, from the question to the server to the files in
// use.

namespace TXHotUpdate {
namespace {

/// A run needs six steps. With a limit, no stage can keep it going for ever.
constexpr int mostSteps = 16;

/// What an update may take on the disk until it is installed: its downloads, the content of its archives, and
/// the copies of files that have several places. The game's own assets have 20 MB.
constexpr uint64_t largestUpdate = 500 << 20;

bool isEndStage(HotUpdateStage stage) {
    return stage == Waiting || stage == HotUpdateComplete || stage == Error;
}

/// Returns how many bytes a file has, or 0 if there is none.
uint64_t sizeOf(const std::string& path) {
    return static_cast<uint64_t>(std::max<int64_t>(engine::FileUtils::getInstance()->getFileSize(path), 0));
}

/// Unpacks a downloaded archive into the folder that it lies in. It may take `room` bytes, which is reduced
/// by what it has taken, and is 0 if that is too little. Returns false after a failure. An archive that is
/// wrong is refused then.
bool extractZipedFile(AssetDownloadState* entry, const std::string& folder, uint64_t* room) {
    const bool hasRoom = engine::getSpareSpace(folder) >= *room;
    const bool isUnpacked = engine::unzipFile(folder + "/" + entry->fileid(), folder, {}, room);
    entry->set_stage(isUnpacked ? ASSET_UNZIPED : ASSET_DOWNLOAD_ERROR);
    if (!isUnpacked && hasRoom && *room > 0)
        refuseDownload(*entry);
    return isUnpacked;
}

/// Returns whether the game can use all files that have come for a patch, except for `archives`. Otherwise
/// all its downloads are refused.
bool checkFiles(const PatchUpdateInfo& patch, const std::set<std::string>& archives) {
    // The game's own property lists have 300 KB. New players receive all patches at once, which others have
    // received one after the other, so each counts for itself.
    ArrivedFiles arrived({.sheetBytes = 4 << 20});
    for (const std::string& path : ArrivedFiles::listFiles(patch.patchfoldername())) {
        const std::string fault = archives.contains(path) ? "" : arrived.findFault(path);
        if (fault.empty())
            continue;
        torvex::sdkLog().error("The patch {} cannot be used: {}", patch.patchname(), fault);
        refuseDownloads(patch);
        return false;
    }
    return true;
}

/// Unpacks the downloaded archives of all patches, and makes sure that all files can be used. Returns null,
/// or the patch that has failed. The next run then finds all downloads. `room` is how many bytes may come
/// out, and is reduced by those that have. It is 0 if they are too few.
PatchUpdateInfo* extractZipedFiles(DownloadState* run, uint64_t* room) {
    std::set<std::string> archives;
    const auto extract = [&](PatchUpdateInfo& patch) {
        const std::string& folder = patch.patchfoldername();
        for (AssetDownloadState& entry : *patch.mutable_assetdownloadstates()) {
            if (!entry.iszip() || entry.stage() != ASSET_DOWNLOADED)
                continue;
            archives.insert(folder + "/" + entry.fileid());
            if (!extractZipedFile(&entry, folder, room))
                return false;
        }
        return checkFiles(patch, archives);
    };
    auto* const patches = run->mutable_patches();
    const auto failed = std::find_if_not(patches->begin(), patches->end(), extract);
    if (failed == patches->end())
        return nullptr;
    std::for_each(patches->begin(), patches->end(), removeEarlierAttempt);
    return &*failed;
}

/// Removes the archives, which are unpacked, if the disk then has room for so many bytes. Returns false if it
/// has too little even so. The next run then finds all downloads.
bool replaceArchives(const DownloadState& run, const std::string& workFolder, uint64_t bytes) {
    uint64_t room = engine::getSpareSpace(workFolder);
    std::vector<std::string> archives;
    for (const PatchUpdateInfo& patch : run.patches()) {
        for (const AssetDownloadState& entry : patch.assetdownloadstates()) {
            if (entry.stage() != ASSET_UNZIPED)
                continue;
            archives.push_back(patch.patchfoldername() + "/" + entry.fileid());
            room += static_cast<uint64_t>(entry.downloadedsize());
        }
    }
    if (bytes > room) {
        std::for_each(run.patches().begin(), run.patches().end(), removeEarlierAttempt);
        return false;
    }
    for (const std::string& archive : archives)
        engine::FileUtils::getInstance()->removeFile(archive);
    return true;
}

/// Returns whether the server offers a file for the patch that was refused lately, or the same files as then.
bool hasRefusedFile(const PatchUpdateInfo& patch) {
    const auto& entries = patch.assetdownloadstates();
    const auto refused = std::find_if(entries.begin(), entries.end(), isRefused);
    if (patch.toversion() == 0 || (refused == entries.end() && !areRefused(patch)))
        return false;
    torvex::logErrorOnce(
        "{} was wrong or damaged, and is not tried again yet.",
        refused == entries.end() ? "The patch " + patch.patchname() : withoutQuery(refused->downloadurl()));
    return true;
}

}  // namespace

void HotUpdateController::_addHotUpdateTask(HotUpdateTiming timing, const Json::object_t& parameters) {
    pendingRuns_++;
    auto info = getHotUpdateDefaultClientInfo();
    updateWorker_.run([this, timing, parameters, info, time = engine::wallTime()]() mutable {
        const std::lock_guard lock(stateMutex_);
        info.merge(describeInstalled(localState_));
        for (const auto& [name, value] : parameters)
            info[name] = value;
        const std::string body = compactJsonText(Json(info));
        // A run that was cut short goes on where it was, unless the player's state has changed.
        if (isEndStage(downloadState_.stage()) || downloadState_.stage() == Start ||
            body != downloadState_.requestbody())
            _setToStartState(body, time);
        _execHotUpdate(timing);
        pendingRuns_--;
    });
}

void HotUpdateController::_setToStartState(const std::string& body, int64_t time) {
    downloadState_.Clear();
    downloadState_.set_stage(Start);
    downloadState_.set_requestbody(body);
    lastRequestTime_ = time;
    localState_.set_lastlocalrequesttime(time);
    _onStateChanged();
}

void HotUpdateController::_execHotUpdate(HotUpdateTiming timing) {
    hotUpdateStartObservers.notify();
    for (int step = 0; step < mostSteps; step++) {
        performStep(timing);
        _onStateChanged();
        if (isEndStage(downloadState_.stage()))
            break;
    }
    if (downloadState_.stage() == Error) {
        const std::string& reason = downloadState_.lasterrormsg();
        if (!server_.empty())
            torvex::logErrorOnce("The hot update from {} has failed: {}", server_, reason);
        sendEvent("HotUpdateFail", reason);
    }
    hotUpdateEndObservers.notify(summarize());
}

void HotUpdateController::performStep(HotUpdateTiming timing) {
    switch (downloadState_.stage()) {
        case Start:
        case Syncing:
            return _syncHotUpdatePatchs();
        case SyncComplete:
        case FetchingList:
            return _fetchHotUpdateInstructions(timing);
        case FetchListComplete:
        case DownloadingResources:
            return _downloadResources();
        case DownloadResourcesComplete:
        case Commiting:
            return _commitResources();
        case CommitComplete:
        case ApplingLocalPatch:
            return _applyLocalPatch();
        case ApplyLocalPatchComplete:
            downloadState_.set_stage(HotUpdateComplete);
            return sendEvent("HotUpdateComplete");
        default:
            return;
    }
}

void HotUpdateController::_syncHotUpdatePatchs() {
    downloadState_.set_stage(SyncComplete);
    if (const std::string error = completeLocalPatches(&localState_); !error.empty())
        _setErrorState(error);
}

void HotUpdateController::_fetchHotUpdateInstructions(HotUpdateTiming timing) {
    constexpr int accepted = 200;
    if (server_.empty())
        return _setErrorState("\"app.txt\" names no server.");
    TXUtils::HttpRequestConfig request(
        server_ + (timing == HotUpdateTiming::OnStart ? "/hot-update/OnStart" : "/hot-update/Normal"));
    request.body = downloadState_.requestbody();
    const TXUtils::HttpReply reply = requestWithRetry(request);
    if (reply.status < 0)
        return _setErrorState(reply.error);
    if (reply.status != accepted)
        return _setErrorState(fmt::format("请求失败: {} body: {}", reply.status, reply.body));

    downloadState_.set_stage(FetchListComplete);
    if (const auto demand = processInstructions(reply.body, workDir_, &downloadState_))
        askUpgradeObservers.notify(*demand);
}

void HotUpdateController::_downloadResources() {
    // Some servers offer what the app has already, over and over.
    dropSettledPatches(localState_, &downloadState_);
    if (areTooMany(downloadState_, localState_))
        return _setErrorState("The server offers too many patches.");
    removeForgottenFolders(workDir_, localState_, downloadState_);
    auto* const patches = downloadState_.mutable_patches();
    if (patches->empty() && downloadState_.kvinfos().empty()) {
        downloadState_.set_stage(HotUpdateComplete);
        return;
    }
    if (localState_.refusedupdate() == contentOf(downloadState_))
        return refuseUpdate();
    if (const auto refused = std::find_if(patches->begin(), patches->end(), hasRefusedFile);
        refused != patches->end())
        return failDownload(&*refused);
    uint64_t room = largestUpdate;
    for (PatchUpdateInfo& patch : *patches) {
        if (patch.toversion() == 0)
            patch.set_downloadstage(PATCH_DOWNLOADED);
        else if (!_downloadPatch(&patch, &room))
            return;
    }
    unpackDownloads(room);
}

bool HotUpdateController::_downloadPatch(PatchUpdateInfo* patch, uint64_t* room) {
    if (patch->downloadstage() == PATCH_DOWNLOADED)
        return true;
    const std::string folder = findUnusedFolder(patch->patchfoldername(), localState_);
    patch->set_patchfoldername(folder);
    if (!engine::FileUtils::getInstance()->createDirectory(folder)) {
        patch->set_downloadstage(PATCH_DOWNLOAD_ERROR);
        _setErrorState(fmt::format("创建补丁目录失败: {}", folder));
        return false;
    }
    removeEarlierAttempt(*patch);
    patch->set_downloadstage(PATCH_DOWNLOADING);
    bool isComplete = true;
    std::set<std::string> paths;  // Some servers list a file once for each of its places.
    for (AssetDownloadState& entry : *patch->mutable_assetdownloadstates()) {
        isComplete = downloadFile(&entry, folder) && isComplete;
        const std::string path = folder + "/" + entry.fileid();
        const uint64_t size = paths.insert(path).second ? sizeOf(path) : 0;
        if (size > *room) {
            refuseUpdate();
            return false;
        }
        *room -= size;
        downloadState_.set_downloadedbytes(downloadState_.downloadedbytes() + entry.filesize());
        downloadState_.set_downloadedcount(downloadState_.downloadedcount() + 1);
        stateChangedObservers.notify(downloadState_);
    }
    if (isComplete)
        patch->set_downloadstage(PATCH_DOWNLOADED);
    else
        failDownload(patch);
    return isComplete;
}

void HotUpdateController::unpackDownloads(uint64_t room) {
    if (PatchUpdateInfo* const failed = extractZipedFiles(&downloadState_, &room))
        return room == 0 ? refuseUpdate() : failDownload(failed);
    const uint64_t copies = countCopies(downloadState_);
    if (copies > room)
        return refuseUpdate();
    if (!replaceArchives(downloadState_, workDir_, copies))
        return _setErrorState("The disk has too little room for the update.");
    downloadState_.set_stage(DownloadResourcesComplete);
}

void HotUpdateController::failDownload(PatchUpdateInfo* patch) {
    patch->set_downloadstage(PATCH_DOWNLOAD_ERROR);
    _setErrorState(fmt::format("下载资源失败: {}", patch->patchname()));
}

void HotUpdateController::refuseUpdate() {
    localState_.set_refusedupdate(contentOf(downloadState_));
    removeForgottenFolders(workDir_, localState_, DownloadState());
    _setErrorState(fmt::format("The update needs more than {} MB.", largestUpdate >> 20));
}

void HotUpdateController::_commitResources() {
    std::set<std::string> failedPatches;
    for (PatchUpdateInfo& patch : *downloadState_.mutable_patches()) {
        // A further version may build on the one that is missing. And what this run has withdrawn cannot
        // return yet.
        if (failedPatches.contains(patch.patchname()) || isSettled(patch, localState_))
            continue;
        const std::string error =
            commitPatch(workDir_, &patch, &localState_, [this] { return storeLocalState(); });
        if (!error.empty())
            _setErrorState(error);
        if (patch.commitstage() == PATCH_COMMIT_ERROR)
            failedPatches.insert(patch.patchname());
        stateChangedObservers.notify(downloadState_);
    }
    commitSettings();
    if (downloadState_.stage() != Error) {
        downloadState_.set_stage(CommitComplete);
        return;
    }
    // The run ends here. The game no longer finds what the installed versions have removed, so it must find
    // what they have added.
    engine::performOnMainThread([installed = localState_] { updateSearchPaths(installed); });
}

void HotUpdateController::commitSettings() {
    // The record of what is installed only grows, and is stored after each step. This is room for a thousand
    // changes of settings, even if each of them has a text of some kilobytes.
    constexpr size_t largestRecord = 4 << 20;
    size_t recordSize = localState_.ByteSizeLong();
    std::set<std::string> installed;
    for (const KVInfo& update : localState_.kvinfos())
        installed.insert(update.id());
    for (const KVInfo& update : downloadState_.kvinfos()) {
        if (!installed.insert(update.id()).second)
            continue;
        recordSize += update.ByteSizeLong();
        if (recordSize > largestRecord) {
            torvex::sdkLog().error("There is no room for further changes of settings.");
            break;
        }
        *localState_.add_kvinfos() = update;
    }
}

void HotUpdateController::_applyLocalPatch() {
    const LocalState installed = localState_;
    const std::set<std::string> newUpdates = markAsApplied(&localState_);
    {
        const std::lock_guard lock(unwrittenMutex_);
        unwrittenUpdates_.insert(newUpdates.begin(), newUpdates.end());
    }
    engine::performOnMainThread([this, installed, newUpdates] {
        updateSearchPaths(installed);
        applyKVInfos(installed);
        if (newUpdates.empty())
            return;
        {
            const std::lock_guard lock(unwrittenMutex_);
            for (const std::string& id : newUpdates)
                unwrittenUpdates_.erase(id);
        }
        updateWorker_.run([this] {
            const std::lock_guard lock(stateMutex_);
            _storeState();
        });
    });
    downloadState_.set_stage(newUpdates.empty() ? HotUpdateComplete : ApplyLocalPatchComplete);
}

void HotUpdateController::_setErrorState(const std::string& message) {
    // A server's error page may be anything, but the record takes only valid UTF-8, is stored after each
    // step, and becomes an event.
    constexpr size_t longestMessage = 500;
    downloadState_.set_stage(Error);
    downloadState_.set_lasterrormsg(engine::firstCharacters(message, longestMessage));
}

void HotUpdateController::sendEvent(const std::string& name, const std::string& error) const {
    std::map<std::string, std::string> properties{{"hotupdate_patch_info", patchInfo()},
                                                  {"hotupdate_kv_info", settingsInfo()}};
    if (!error.empty())
        properties["error_msg"] = error;
    engine::performOnMainThread([name, properties]() mutable {
        properties["crash_count"] = std::to_string(TorvexFile::getInstance()->getCrashTimes());
        orvAnalytics::OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent(name, properties);
    });
}

DownloadSummary HotUpdateController::summarize() const {
    DownloadSummary summary{.success = downloadState_.stage() == HotUpdateComplete,
                            .downloadedBytes = static_cast<int32_t>(downloadState_.downloadedbytes()),
                            .downloadedCount = downloadState_.downloadedcount(),
                            .updatedPaths = {}};
    for (const PatchUpdateInfo& patch : downloadState_.patches()) {
        for (const AssetCommitState& entry : patch.assetcommitstates()) {
            const std::string& path = entry.assetrelativepath();
            summary.updatedPaths.push_back(path.starts_with('/') ? path.substr(1) : path);
        }
    }
    return summary;
}

}  // namespace TXHotUpdate
