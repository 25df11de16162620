#pragma once

#include <functional>
#include <memory>
#include <string>

#include "torvex_sdk/TorvexClass/net/NetAct.h"

/// Sends requests to the maker's servers and downloads files. Their addresses are settings; an action whose
/// server has none fails without a request. Main thread only. Every callback runs on the main thread in a
/// later frame.
class TorvexNet {
public:
    /// Receives the body of the reply, or networkFail after the last attempt has failed.
    using ReplyCallback = std::function<void(std::string)>;
    /// Receives downloadProgress followed by the percentage with two decimals, any number of times, and then
    /// once downloadSuccess or downloadFail.
    using DownloadCallback = std::function<void(const std::string&)>;

    static constexpr const char* networkFail = "NETWORK_FAIL";
    static constexpr const char* downloadProgress = "DOWNLOAD_PROGRESS";
    static constexpr const char* downloadSuccess = "DOWNLOAD_SCUESS";
    static constexpr const char* downloadFail = "DOWNLOAD_FAIL";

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

    /// These call sendHttp() and post() after `delaySeconds`.
    void sendHttpDyTime(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                        int delaySeconds);
    void postDelayTime(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                       int delaySeconds);

    /// Returns the URL of an action, or an empty string if this class does not send it or no address is set.
    std::string getUrl(NET_ACT act) const;
    /// Returns whether the server has accepted the request. Only some actions have a status in their reply;
    /// the reply to any other one always passes.
    static bool checkResponeDataStatus(NET_ACT act, const std::string& body);

    /// Downloads `url` to the file `storagePath`, which is replaced only when the download is complete.
    /// Returns false, and does not use the callback, while the same URL is already being downloaded.
    bool downloadFile(const std::string& url, const std::string& storagePath,
                      const DownloadCallback& callback, const std::string& unused = {});

private:
    TorvexNet();
    ~TorvexNet();

    struct State;
    std::unique_ptr<State> state_;
};
