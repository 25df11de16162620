#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/net/Downloader.h"
#include "torvex_sdk/TorvexClass/net/EndpointClient.h"

/// Sends most of the requests to the maker's servers, and downloads files.
class TorvexNet : public EndpointClient {
public:
    /// Receives downloadProgress followed by the percentage with two decimals, any number of times, and then
    /// once downloadSuccess or downloadFail.
    using DownloadCallback = std::function<void(const std::string&)>;

    /// Only house ads are downloaded here. Their files may take 16 MB, and an archive may have more of them
    /// than are used.
    static constexpr uint64_t largestDownload = 20 << 20;

    static constexpr const char* downloadProgress = "DOWNLOAD_PROGRESS";
    static constexpr const char* downloadSuccess = "DOWNLOAD_SCUESS";
    static constexpr const char* downloadFail = "DOWNLOAD_FAIL";

    /// Returns the instance, which is created on first use and never destroyed.
    static TorvexNet* getInstance();

    /// Sends a POST to the action's URL with `data`, up to its first NUL, as the body. The rest is as for
    /// sendHttp().
    void post(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
              int delaySeconds) const;

    /// Downloads `url` to the file `storagePath`, which is replaced only when the download is complete.
    /// An address that is not protected (see ProtectedServer.h) counts as a failed download, and so does a
    /// file that is too large, whose address without the query is also added to the RefusedDownloads. Returns
    /// false, and does not use the callback, while the same URL, or another one to the same file, is already
    /// being downloaded.
    bool downloadFile(const std::string& url, const std::string& storagePath,
                      const DownloadCallback& callback);

    /// Does the same as post(), but sends the first request only after `delaySeconds`.
    void postDelayTime(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                       int delaySeconds) const;

private:
    TorvexNet();

    struct Download {
        std::string storagePath;
        DownloadCallback callback;
    };

    void endDownload(const std::string& url, const char* status);

    std::map<std::string, Download> downloads_;  ///< those in progress, by URL
    engine::Downloader downloader_;
};
