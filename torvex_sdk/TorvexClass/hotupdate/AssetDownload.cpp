#include "torvex_sdk/TorvexClass/hotupdate/AssetDownload.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <fstream>
#include <string_view>

#include "engine/base/Md5.h"
#include "engine/base/Strings.h"
#include "engine/files/DiskSpace.h"
#include "engine/files/FileUtils.h"
#include "engine/net/Downloader.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpTransfer.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateState.pb.h"
#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

namespace TXHotUpdate {
namespace {

constexpr int wholeFile = 200;
constexpr int partOfFile = 206;
/// There is nothing behind the point from which the rest was requested.
constexpr int noFurtherPart = 416;

/// Why a file is not there after an attempt to download it.
enum class Failure {
    None,
    Interrupted,  ///< the next attempt may continue what is there
    NoRoom,       ///< the disk had too little room; the file is removed
    Wrong,        ///< this is not the file that the server has announced; it is removed
};

bool isFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\\0", 3)) == std::string::npos;
}

/// Returns the request for what is missing of a file that has this size.
engine::HttpRequest requestForRest(const std::string& url, uint64_t size) {
    engine::HttpRequest request;
    request.url = url;
    request.headers = {"Accept-Encoding: identity"};
    // Some servers have only compressed files, whatever they are asked for.
    request.decompress = true;
    // Files have a limit of their own, so this one is only for error pages.
    request.largestContent = 2 * engine::Downloader::maxFileSize;
    if (size > 0)
        request.headers.push_back(fmt::format("Range: bytes={}-", size));
    return request;
}

/// Returns whether a file of this size may grow by as much as is still to come.
Failure findObstacle(const std::string& path, uint64_t size, uint64_t rest) {
    if (size + rest > engine::Downloader::maxFileSize)
        return Failure::Wrong;
    return rest > engine::getSpareSpace(std::string(engine::directoryOf(path))) ? Failure::NoRoom
                                                                                : Failure::None;
}

/// Appends what the server has behind the content that the file already has. The file may not exist yet.
Failure downloadFileUsingHttpLib(const std::string& url, const std::string& path) {
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const auto size = static_cast<uint64_t>(std::max<int64_t>(files->getFileSize(path), 0));
    std::ofstream file(path, std::ios::binary | std::ios::app);
    if (!file) {
        torvex::sdkLog().error("Failed to open the file: {}", path);
        return Failure::Interrupted;
    }
    uint64_t received = 0;
    // Nothing is asked for if there is no room for a single byte.
    Failure failure = findObstacle(path, size, 1);
    const auto keep = [&](std::string_view part, uint64_t expected, int status) {
        if (status != wholeFile && status != partOfFile)
            return true;
        const uint64_t rest = std::max(expected, received + part.size()) - received;
        failure = findObstacle(path, size + received, rest);
        if (failure == Failure::None && !file.write(part.data(), static_cast<std::streamsize>(part.size())))
            failure = Failure::NoRoom;
        received += part.size();
        return failure == Failure::None;
    };
    const engine::HttpTransfer::Result result =
        failure == Failure::None ? engine::HttpTransfer().run(requestForRest(url, size), keep)
                                 : engine::HttpTransfer::Result();
    file.close();
    if (failure == Failure::None && !file)
        failure = Failure::NoRoom;
    if (failure != Failure::None) {
        const char* const reason = failure == Failure::Wrong ? "is too large" : "does not fit on the disk";
        torvex::sdkLog().error("{} {}.", withoutQuery(url), reason);
        files->removeFile(path);
        return failure;
    }
    if (result.status == wholeFile || result.status == partOfFile || result.status == noFurtherPart)
        return Failure::None;
    const std::string reason =
        result.status < 0 ? result.error : fmt::format("HTTP status {}", result.status);
    torvex::sdkLog().error("{} cannot be downloaded: {}", withoutQuery(url), reason);
    if (!result.canContinue)
        files->removeFile(path);
    return Failure::Interrupted;
}

bool hasChecksum(const std::string& path, const std::string& md5) {
    return !md5.empty() && engine::md5OfFile(path) == md5;
}

/// Downloads what is missing of the file, and compares its checksum.
Failure fetch(const AssetDownloadState& entry, const std::string& path) {
    if (hasChecksum(path, entry.md5()))
        return Failure::None;
    const Failure failure = downloadFileUsingHttpLib(entry.downloadurl(), path);
    if (failure != Failure::None || hasChecksum(path, entry.md5()))
        return failure;
    torvex::sdkLog().error("The checksum of {} is wrong.", withoutQuery(entry.downloadurl()));
    engine::FileUtils::getInstance()->removeFile(path);
    return Failure::Wrong;
}

/// Returns what would change if the server corrected the file.
std::string nameOf(const AssetDownloadState& entry) {
    return withoutQuery(entry.downloadurl()) + " " + entry.md5();
}

std::string nameOf(const PatchUpdateInfo& patch) {
    std::string names = "patch";
    for (const AssetDownloadState& entry : patch.assetdownloadstates())
        names += " " + nameOf(entry);
    return names;
}

bool isWaiting(const std::string& download) {
    return RefusedDownloads::getInstance()->contains(download, RefusedDownloads::uploadPause);
}

void refuse(const std::string& download) {
    // A server may list the same file twice.
    if (!isWaiting(download))
        RefusedDownloads::getInstance()->add(download);
}

}  // namespace

bool downloadFile(AssetDownloadState* entry, const std::string& folder) {
    entry->set_stage(ASSET_DOWNLOADING);
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::string path = folder + "/" + entry->fileid();
    Failure failure = Failure::Interrupted;
    if (!isFileName(entry->fileid())) {
        torvex::logErrorOnce("{} is not used, because \"{}\" is no name for a file.",
                             withoutQuery(entry->downloadurl()), entry->fileid());
    } else {
        // The address need not be protected: the checksum has come with the list, from a server that is.
        const bool isContinued = files->isFileExist(path);
        failure = fetch(*entry, path);
        // What the earlier attempt had left was damaged, and is gone now.
        if (isContinued && failure != Failure::None && failure != Failure::NoRoom &&
            !files->isFileExist(path))
            failure = fetch(*entry, path);
    }
    if (failure == Failure::Wrong)
        refuseDownload(*entry);
    entry->set_stage(failure == Failure::None ? ASSET_DOWNLOADED : ASSET_DOWNLOAD_ERROR);
    if (failure == Failure::None)
        entry->set_downloadedsize(files->getFileSize(path));
    return failure == Failure::None;
}

void refuseDownload(const AssetDownloadState& entry) {
    refuse(nameOf(entry));
}

void refuseDownloads(const PatchUpdateInfo& patch) {
    refuse(nameOf(patch));
}

bool isRefused(const AssetDownloadState& entry) {
    return isWaiting(nameOf(entry));
}

bool areRefused(const PatchUpdateInfo& patch) {
    return isWaiting(nameOf(patch));
}

}  // namespace TXHotUpdate
