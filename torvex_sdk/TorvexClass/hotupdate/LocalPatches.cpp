#include "torvex_sdk/TorvexClass/hotupdate/LocalPatches.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdint>
#include <map>
#include <numeric>
#include <optional>
#include <set>
#include <system_error>
#include <utility>
#include <vector>

#include "engine/base/Md5.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/LostTextures.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/SourceFiles.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateState.pb.h"
#include "torvex_sdk/TorvexClass/hotupdate/PatchFolders.h"

namespace TXHotUpdate {
namespace {

using Paths = google::protobuf::RepeatedPtrField<std::string>;

bool exists(const std::string& path) {
    return engine::FileUtils::getInstance()->isFileExist(path);
}

bool createFolder(const std::string& path) {
    return engine::FileUtils::getInstance()->createDirectory(path);
}

bool removeFolder(const std::string& path) {
    return engine::FileUtils::getInstance()->removeDirectory(path);
}

void correctPaths(const std::string& workFolder, Paths* paths) {
    const std::string marker = workFolder.substr(workFolder.rfind('/')) + "/";
    Paths corrected;
    for (const std::string& path : *paths) {
        const size_t found = path.rfind(marker);
        const std::string name = found == std::string::npos ? "" : path.substr(found + marker.size());
        if (isInsideFolder(name))
            *corrected.Add() = workFolder + "/" + name;
    }
    paths->Swap(&corrected);
}

/// Returns whether an installed patch has no folder any more.
bool isLost(const LocalPatchInfo& patch) {
    return patch.version() != 0 && !exists(patch.mainpath()) &&
           std::none_of(patch.temppaths().begin(), patch.temppaths().end(), exists);
}

/// Returns all folders of a patch, also those with what it has removed.
std::vector<std::string> foldersOf(const LocalPatchInfo& patch) {
    std::vector<std::string> folders{patch.mainpath()};
    folders.insert(folders.end(), patch.temppaths().begin(), patch.temppaths().end());
    folders.insert(folders.end(), patch.needdeletetemppaths().begin(), patch.needdeletetemppaths().end());
    return folders;
}

/// Removes the main folder of a patch, but not what others have in it: "event/2024" lies in that of "event".
void removeMainFolder(const LocalPatchInfo& patch, const LocalState& state) {
    const std::string start = patch.mainpath() + "/";
    std::set<std::string> others;
    for (const LocalPatchInfo& other : state.patches()) {
        for (const std::string& folder : foldersOf(other)) {
            if (other.version() != 0 && folder.starts_with(start))
                others.insert(folder.substr(start.size(), folder.find('/', start.size()) - start.size()));
        }
    }
    if (others.empty())
        removeFolder(patch.mainpath());
    else
        removeAllExcept(others, patch.mainpath());
}

/// Returns the record of the patch, or null if a new patch gets no folder.
LocalPatchInfo* findOrCreatePatch(const std::string& name, const std::string& workFolder, LocalState* state) {
    auto* const patches = state->mutable_patches();
    const auto found = std::find_if(patches->begin(), patches->end(),
                                    [&](const LocalPatchInfo& patch) { return patch.patchname() == name; });
    if (found != patches->end())
        return &*found;
    const std::string mainFolder = workFolder + "/" + name;
    if (!createFolder(mainFolder))
        return nullptr;
    LocalPatchInfo* const patch = patches->Add();
    patch->set_patchname(name);
    patch->set_mainpath(mainFolder);
    return patch;
}

/// Returns where the installed version's assets are set aside when the next version removes them.
std::string deleteFolderOf(const LocalPatchInfo& patch) {
    return fmt::format("{}___{}_delete", patch.mainpath(), static_cast<int32_t>(patch.version()));
}

/// Returns a folder like that, but one that holds nothing since an earlier installation.
std::string findUnusedDeleteFolder(const LocalPatchInfo& patch) {
    const Paths& used = patch.needdeletetemppaths();
    std::string folder = deleteFolderOf(patch);
    while (std::find(used.begin(), used.end(), folder) != used.end())
        folder += "_again";
    return folder;
}

/// Gives the installed version back what it has lost to an installation that was cut short. Returns false if
/// something is still missing. Earlier builds have not recorded whether an installation was complete, but if
/// it was, the folder is mostly named after an older version.
bool restoreRemovedAssets(LocalPatchInfo* patch) {
    Paths* const folders = patch->mutable_needdeletetemppaths();
    if (!patch->complete() && !folders->empty() && folders->rbegin()->starts_with(deleteFolderOf(*patch))) {
        if (!moveTempFilesToPatch(*folders->rbegin(), patch->mainpath()))
            return false;
        folders->RemoveLast();
    }
    patch->set_complete(true);
    return true;
}

/// Returns a text for each download and each asset of a version.
std::vector<std::string> describeContent(const PatchUpdateInfo& patch) {
    std::vector<std::string> parts;
    for (const AssetDownloadState& entry : patch.assetdownloadstates())
        parts.push_back(entry.fileid() + "\n" + entry.md5() + "\n");
    for (const AssetCommitState& entry : patch.assetcommitstates())
        parts.push_back(fmt::format("{}\n{}\n{}\n", static_cast<int>(entry.operation()), entry.assetid(),
                                    entry.assetrelativepath()));
    return parts;
}

std::string digestOf(const std::vector<std::string>& parts) {
    const std::string text = fmt::format("{}", fmt::join(parts, ""));
    return engine::md5(text.data(), text.size());
}

/// Returns a text that differs for any two versions that would not be the same once they are installed.
std::string contentOf(const PatchUpdateInfo& patch) {
    return digestOf(describeContent(patch));
}

/// Returns whether the disk has no room, or none for this app, or is damaged. Other errors come from how the
/// server has described the asset.
bool isDiskFailure(const std::error_code& error) {
    constexpr std::array failures = {ENOSPC, EDQUOT, EFBIG, EIO, EROFS};
    return std::find(failures.begin(), failures.end(), error.value()) != failures.end();
}

std::string sourceOf(const AssetCommitState& entry, const PatchUpdateInfo& patch) {
    return pathInFolder(patch.patchfoldername(), entry.assetid());
}

std::string targetOf(const AssetCommitState& entry, const PatchUpdateInfo& patch) {
    return pathInFolder(patch.patchfoldername(), entry.assetrelativepath());
}

/// Tells which assets of a version may take their downloaded file away. The others need a copy.
class DownloadUses {
public:
    explicit DownloadUses(const PatchUpdateInfo& patch) {
        for (const AssetCommitState& entry : patch.assetcommitstates()) {
            openUses_[entry.assetid()]++;
            if (targetOf(entry, patch) == sourceOf(entry, patch))
                assetsInPlace_.insert(entry.assetid());
        }
    }

    /// Must be called once for each asset, in their order.
    bool mayTakeSource(const AssetCommitState& entry) {
        return --openUses_[entry.assetid()] == 0 && !assetsInPlace_.contains(entry.assetid());
    }

private:
    /// How many of the entries to come need each downloaded file.
    std::map<std::string, int> openUses_;
    /// The downloaded files that are assets under their own names, and so stay where they are.
    std::set<std::string> assetsInPlace_;
};

uint64_t countCopies(const PatchUpdateInfo& patch) {
    DownloadUses uses(patch);
    // An asset can be the download of a later one.
    std::map<std::string, uint64_t> placed;
    uint64_t bytes = 0;
    for (const AssetCommitState& entry : patch.assetcommitstates()) {
        if (entry.operation() == Remove)
            continue;
        const bool isCopied = !uses.mayTakeSource(entry);
        const std::string target = targetOf(entry, patch);
        if (placed.contains(target) || exists(target))
            continue;
        const std::string source = sourceOf(entry, patch);
        const auto found = placed.find(source);
        const int64_t size = engine::FileUtils::getInstance()->getFileSize(source);
        placed[target] = found != placed.end() ? found->second : std::max<int64_t>(size, 0);
        if (isCopied)
            bytes += placed[target];
    }
    return bytes;
}

/// One commit. Its operations return "", the text of a failure with a place for the asset's path, or nullopt
/// if there was nothing to do.
class Commit {
public:
    Commit(const PatchUpdateInfo& update, LocalPatchInfo* patch, const std::function<bool()>& store)
        : update_(update),
          uses_(update),
          deleteFolder_(findUnusedDeleteFolder(*patch)),
          patch_(patch),
          store_(store) {}

    std::optional<std::string> add(const AssetCommitState& entry) {
        const std::string source = sourceOf(entry, update_);
        const std::string target = targetOf(entry, update_);
        const bool mayTakeSource = uses_.mayTakeSource(entry);
        if (!isInsideFolder(entry.assetid()) || !isInsideFolder(entry.assetrelativepath()))
            return failed;
        // An archive may bring a file at its place, and so may an earlier entry.
        if (exists(target)) {
            if (mayTakeSource)
                engine::FileUtils::getInstance()->removeFile(source);
            return std::nullopt;
        }
        if (!exists(source))
            return "Commit错误:下载资源不存在: {}";
        std::error_code error = ensureDirectoryExists(target);
        if (!error)
            error = mayTakeSource ? moveEntry(source, target) : copyFile(source, target);
        return resultOf(error, failed);
    }

    std::optional<std::string> remove(const AssetCommitState& entry) {
        if (!isInsideFolder(entry.assetrelativepath()))
            return failed;
        // From the oldest to the newest, so that no older version of the asset comes to light meanwhile.
        std::vector<std::string> folders{patch_->mainpath()};
        folders.insert(folders.end(), patch_->temppaths().begin(), patch_->temppaths().end());
        std::optional<std::string> result;
        for (const std::string& folder : folders) {
            const std::string file = pathInFolder(folder, entry.assetrelativepath());
            if (!exists(file))
                continue;
            if (const std::error_code error = makeDeleteFolder())
                return resultOf(error, "创建删除文件夹失败: {}");
            const std::string target = pathInFolder(deleteFolder_, entry.assetrelativepath());
            std::error_code error = ensureDirectoryExists(target);
            if (!error)
                error = moveEntry(file, target);
            if (error)
                return resultOf(error, failed);
            engine::LostTextures::followFile(file, target);
            result = "";
        }
        return result;
    }

    bool hasDiskFailed() const { return hasDiskFailed_; }

private:
    static constexpr const char* failed = "资源提交失败: {}";

    /// Returns the text, or "" if there is no error. Keeps in mind whether the disk has failed.
    const char* resultOf(const std::error_code& error, const char* text) {
        hasDiskFailed_ = hasDiskFailed_ || isDiskFailure(error);
        return error ? text : "";
    }

    /// The folder is remembered before anything lies in it, so that its content will be given back or removed
    /// whatever happens.
    std::error_code makeDeleteFolder() {
        if (!std::exchange(hasDeleteFolder_, true)) {
            patch_->set_complete(false);
            patch_->add_needdeletetemppaths(deleteFolder_);
            if (!store_())
                return std::make_error_code(std::errc::io_error);
        }
        return ensureDirectoryExists(deleteFolder_ + "/");
    }

    const PatchUpdateInfo& update_;
    DownloadUses uses_;
    const std::string deleteFolder_;
    bool hasDeleteFolder_ = false;
    bool hasDiskFailed_ = false;
    LocalPatchInfo* const patch_;
    const std::function<bool()>& store_;
};

}  // namespace

void correctStoredPaths(const std::string& workFolder, LocalState* state) {
    auto* const patches = state->mutable_patches();
    for (LocalPatchInfo& patch : *patches) {
        patch.set_mainpath(workFolder + "/" + patch.patchname());
        correctPaths(workFolder, patch.mutable_temppaths());
        correctPaths(workFolder, patch.mutable_needdeletetemppaths());
    }
    const auto isUseless = [](const LocalPatchInfo& patch) {
        return !isInsideFolder(patch.patchname()) || isLost(patch);
    };
    patches->erase(std::remove_if(patches->begin(), patches->end(), isUseless), patches->end());
}

void organizeLocalPatches(LocalState* state) {
    for (LocalPatchInfo& patch : *state->mutable_patches()) {
        Paths* const removed = patch.mutable_needdeletetemppaths();
        if (restoreRemovedAssets(&patch))
            removed->erase(std::remove_if(removed->begin(), removed->end(), removeFolder), removed->end());
        Paths* const folders = patch.mutable_temppaths();
        if (patch.version() == 0) {
            removeMainFolder(patch, *state);
            std::for_each(folders->begin(), folders->end(), removeFolder);
            folders->Clear();
        }
        while (!folders->empty() && moveTempFilesToPatch(folders->Get(0), patch.mainpath()))
            folders->erase(folders->begin());
    }
}

std::string completeLocalPatches(LocalState* state) {
    for (LocalPatchInfo& patch : *state->mutable_patches()) {
        if (!restoreRemovedAssets(&patch))
            return fmt::format("整理本地补丁失败: {}", patch.mainpath());
    }
    return {};
}

bool isSettled(const PatchUpdateInfo& patch, const LocalState& state) {
    return std::any_of(state.patches().begin(), state.patches().end(), [&](const LocalPatchInfo& installed) {
        if (installed.patchname() != patch.patchname())
            return false;
        const auto version = static_cast<uint64_t>(patch.toversion());
        if (installed.version() == 0)
            return version == 0 || !installed.temppaths().empty();
        return installed.version() == version && installed.content() == contentOf(patch);
    });
}

void dropSettledPatches(const LocalState& state, DownloadState* run) {
    std::set<std::string> settled;
    for (int i = run->patches_size() - 1; i >= 0; i--) {
        const PatchUpdateInfo& patch = run->patches(i);
        if (isSettled(patch, state))
            settled.insert(patch.patchname());
        if (settled.contains(patch.patchname()))
            run->mutable_patches()->DeleteSubrange(i, 1);
    }
}

std::string contentOf(const DownloadState& run) {
    std::vector<std::string> parts;
    for (const PatchUpdateInfo& patch : run.patches()) {
        for (const std::string& part : describeContent(patch))
            parts.push_back(patch.patchname() + "\n" + part);
    }
    std::sort(parts.begin(), parts.end());
    return digestOf(parts);
}

bool areTooMany(const DownloadState& run, const LocalState& state) {
    // Each patch slows down every search for a file, and so does each version until the next start. Servers
    // have a handful of patches.
    constexpr int mostPatches = 100;
    constexpr int mostVersions = 1000;
    std::set<std::string> names;
    for (const LocalPatchInfo& patch : state.patches()) {
        if (patch.version() != 0)
            names.insert(patch.patchname());
    }
    for (const PatchUpdateInfo& patch : run.patches()) {
        if (patch.toversion() != 0)
            names.insert(patch.patchname());
        else
            names.erase(patch.patchname());
    }
    return names.size() > mostPatches || run.patches_size() > mostVersions;
}

void updateSearchPaths(const LocalState& state) {
    engine::FileUtils* const files = engine::FileUtils::getInstance();
    std::vector<std::string> paths = files->getSearchPaths();
    for (const LocalPatchInfo& patch : state.patches()) {
        std::vector<std::string> folders{patch.mainpath()};
        folders.insert(folders.end(), patch.temppaths().begin(), patch.temppaths().end());
        for (const std::string& folder : folders) {
            std::erase(paths, folder + "/");
            if (patch.version() != 0)
                paths.insert(paths.begin(), folder + "/");
        }
    }
    // Other threads may be reading, and must not see an older version in front meanwhile. This also drops
    // what the engine remembers of earlier lookups.
    files->setSearchPaths(paths);
    engine::SpriteFrameCache::getInstance()->noticeReplacedSheets();
    mtp::noticeReplacedFiles();
}

void removeForgottenFolders(const std::string& workFolder, const LocalState& state,
                            const DownloadState& run) {
    std::vector<std::string> used;
    for (const LocalPatchInfo& patch : state.patches()) {
        const std::vector<std::string> folders = foldersOf(patch);
        used.insert(used.end(), folders.begin(), folders.end());
    }
    for (const PatchUpdateInfo& patch : run.patches())
        used.push_back(patch.patchfoldername());
    for (const std::string& folder : foldersIn(workFolder)) {
        // A patch may also lie deeper, if its name has several parts.
        if (std::none_of(used.begin(), used.end(),
                         [&](const std::string& path) { return (path + "/").starts_with(folder + "/"); }))
            removeFolder(folder);
    }
}

std::string findUnusedFolder(std::string folder, const LocalState& state) {
    const auto isUsed = [&](const LocalPatchInfo& patch) {
        const Paths& used = patch.temppaths();
        return std::find(used.begin(), used.end(), folder) != used.end();
    };
    while (std::any_of(state.patches().begin(), state.patches().end(), isUsed))
        folder += "_again";
    return folder;
}

void removeEarlierAttempt(const PatchUpdateInfo& patch) {
    std::set<std::string> downloads;
    for (const AssetDownloadState& entry : patch.assetdownloadstates())
        downloads.insert(entry.fileid());
    removeAllExcept(downloads, patch.patchfoldername());
}

uint64_t countCopies(const DownloadState& run) {
    return std::accumulate(
        run.patches().begin(), run.patches().end(), uint64_t{0},
        [](uint64_t bytes, const PatchUpdateInfo& patch) { return bytes + countCopies(patch); });
}

std::string commitPatch(const std::string& workFolder, PatchUpdateInfo* patch, LocalState* state,
                        const std::function<bool()>& store) {
    LocalPatchInfo* const installed = findOrCreatePatch(patch->patchname(), workFolder, state);
    if (!installed) {
        patch->set_commitstage(PATCH_COMMIT_ERROR);
        return fmt::format("创建本地补丁失败: {}", patch->patchname());
    }
    std::string error;
    Commit commit(*patch, installed, store);
    for (AssetCommitState& entry : *patch->mutable_assetcommitstates()) {
        const std::optional<std::string> failure =
            entry.operation() == Remove ? commit.remove(entry) : commit.add(entry);
        if (!failure)
            continue;
        entry.set_stage(failure->empty() ? ASSET_COMITED : ASSET_COMMIT_ERROR);
        if (!failure->empty())
            error = fmt::format(fmt::runtime(*failure), entry.assetrelativepath());
        if (commit.hasDiskFailed()) {
            // The server offers the version again, but only as long as it does not count as installed.
            restoreRemovedAssets(installed);
            removeEarlierAttempt(*patch);
            patch->set_commitstage(PATCH_COMMIT_ERROR);
            return error;
        }
    }
    patch->set_commitstage(PATCH_COMMITED);
    installed->add_temppaths(patch->patchfoldername());
    installed->set_version(static_cast<uint64_t>(patch->toversion()));
    installed->set_content(contentOf(*patch));
    installed->set_complete(true);
    return error;
}

}  // namespace TXHotUpdate
