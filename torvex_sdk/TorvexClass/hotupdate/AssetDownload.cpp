#include "torvex_sdk/TorvexClass/hotupdate/AssetDownload.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <fstream>
#include <optional>
#include <string_view>

#include "engine/base/Md5.h"
#include "engine/files/FileUtils.h"
#include "engine/net/Downloader.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpTransfer.h"
#include "engine/net/Url.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateState.pb.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace TXHotUpdate {
namespace {

constexpr int wholeFile = 200;
constexpr int partOfFile = 206;
/// There is nothing behind the point from which the rest was requested.
constexpr int noFurtherPart = 416;

bool isFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\\0", 3)) == std::string::npos;
}

bool isFromProtectedServer(const std::string& url) {
    const std::optional<engine::Url> address = engine::Url::parse(url);
    if (address && address->isProtected())
        return true;
    torvex::sdkLog().error("Refused a download that is not from an HTTPS server: {}", url);
    return false;
}

/// Returns the request for what is missing of a file, which may not exist yet.
engine::HttpRequest requestForRest(const std::string& url, const std::string& path) {
    engine::HttpRequest request;
    request.url = url;
    request.headers = {"Accept-Encoding: identity"};
    // Some servers have only compressed files, whatever they are asked for.
    request.decompress = true;
    request.largestContent = engine::Downloader::maxFileSize;
    if (const int64_t size = engine::FileUtils::getInstance()->getFileSize(path); size >= 0) {
        request.headers.push_back(fmt::format("Range: bytes={}-", size));
        request.largestContent -= std::min(request.largestContent, static_cast<uint64_t>(size));
    }
    return request;
}

/// Appends what the server has behind the content that the file already has. Returns whether that was all. A
/// file that cannot be continued is removed.
bool downloadFileUsingHttpLib(const std::string& url, const std::string& path) {
    const engine::HttpRequest request = requestForRest(url, path);
    std::ofstream file(path, std::ios::binary | std::ios::app);
    if (!file) {
        torvex::sdkLog().error("Failed to open the file: {}", path);
        return false;
    }
    const engine::HttpTransfer::Result result =
        engine::HttpTransfer().run(request, [&](std::string_view part, uint64_t /*size*/, int status) {
            if (status == wholeFile || status == partOfFile)
                file.write(part.data(), static_cast<std::streamsize>(part.size()));
            return file.good();
        });
    file.close();
    if (result.status == wholeFile || result.status == partOfFile || result.status == noFurtherPart)
        return file.good();
    const std::string reason = result.status < 0 ? "unknown, " + result.error : std::to_string(result.status);
    torvex::sdkLog().error("HTTP error: {} ({})", reason, path);
    if (!result.canContinue)
        engine::FileUtils::getInstance()->removeFile(path);
    return false;
}

/// Returns whether the complete file is there. A damaged one is removed.
bool fetch(const AssetDownloadState& entry, const std::string& path) {
    if (!downloadFileUsingHttpLib(entry.downloadurl(), path))
        return false;
    if (!entry.md5().empty() && engine::md5OfFile(path) == entry.md5())
        return true;
    torvex::sdkLog().error("The checksum of {} is wrong.", path);
    engine::FileUtils::getInstance()->removeFile(path);
    return false;
}

}  // namespace

bool downloadFile(AssetDownloadState* entry, const std::string& folder) {
    entry->set_stage(ASSET_DOWNLOADING);
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::string path = folder + "/" + entry->fileid();
    bool isComplete = false;
    if (isFileName(entry->fileid()) && isFromProtectedServer(entry->downloadurl())) {
        const bool isContinued = files->isFileExist(path);
        isComplete = fetch(*entry, path);
        // What the earlier attempt had left was damaged, and is gone now.
        if (!isComplete && isContinued && !files->isFileExist(path))
            isComplete = fetch(*entry, path);
    }
    entry->set_stage(isComplete ? ASSET_DOWNLOADED : ASSET_DOWNLOAD_ERROR);
    if (isComplete)
        entry->set_downloadedsize(files->getFileSize(path));
    return isComplete;
}

}  // namespace TXHotUpdate
