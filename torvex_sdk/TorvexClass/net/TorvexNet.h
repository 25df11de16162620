#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/net/Downloader.h"
#include "torvex_sdk/TorvexClass/net/NetAct.h"
#include "torvex_sdk/TorvexClass/net/RepeatedRequest.h"

/// Sends requests to the maker's servers and downloads files. "app.txt" names the servers; a request to one
/// that it does not name fails without leaving the device. Main thread only. Every callback runs in a later
/// frame.
class TorvexNet {
public:
    /// Receives the body of the reply, or networkFail after the last attempt has failed.
    using ReplyCallback = std::function<void(std::string)>;
    /// Receives downloadProgress followed by the percentage with two decimals, any number of times, and then
    /// once downloadSuccess or downloadFail.
    using DownloadCallback = std::function<void(const std::string&)>;

    static constexpr const char* networkFail = RepeatedRequest::networkFail;
    static constexpr const char* downloadProgress = "DOWNLOAD_PROGRESS";
    static constexpr const char* downloadSuccess = "DOWNLOAD_SCUESS";
    static constexpr const char* downloadFail = "DOWNLOAD_FAIL";

    /// Returns the instance, which is created on first use and never destroyed.
    static TorvexNet* getInstance();

    /// Sends a GET of the action's URL followed by `data`. A failed request is repeated up to `retries`
    /// times, each time `delaySeconds` after the failure. `callback` may be empty; otherwise it is called
    /// once.
    void sendHttp(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                  int delaySeconds);
    /// Sends a POST to the action's URL with `data`, up to its first NUL, as the body. The rest is as for
    /// sendHttp().
    void post(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
              int delaySeconds);

    /// Downloads `url` to the file `storagePath`, which is replaced only when the download is complete.
    /// Returns false, and does not use the callback, while the same URL is already being downloaded.
    bool downloadFile(const std::string& url, const std::string& storagePath,
                      const DownloadCallback& callback);

private:
    TorvexNet();

    void endDownload(const std::string& url, const char* status);

    std::map<std::string, DownloadCallback> downloads_;  ///< those in progress, by URL
    engine::Downloader downloader_;
};
