#include "torvex_sdk/TorvexClass/net/TorvexNet.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"
#include "torvex_sdk/TorvexClass/tools/ProtectedServer.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

using engine::HttpRequest;

namespace {

// The keys under which "app.txt" has the servers' addresses.
constexpr const char* houseAd = "house_ad";
constexpr const char* tracking = "tracking";
constexpr const char* statistics = "statistics";
constexpr const char* sdkConfig = "sdk_config";
constexpr const char* levelStatistics = "level_statistics";
constexpr const char* retention = "retention";

constexpr Endpoint endpoints[] = {
    {NET_ACT_HOUSE_AD_LIST, houseAd, "/newPush/www/wwwroot/gateway.php?act=106&data=", true},
    {NET_ACT_HOUSE_AD_SHOW, houseAd, "/newPush/www/wwwroot/gateway.php?act=105&data=", true},
    {NET_ACT_HOUSE_AD_CLICK, houseAd, "/newPush/www/wwwroot/gateway.php?act=105&data=", true},
    {NET_ACT_HOUSE_AD_TRACKING, tracking, "/adtrack/www/wwwroot/push/tracking.php?", true},
    {NET_ACT_USER_INFO, statistics, "/other/www/wwwroot/gateway.php?act=501&data="},
    {NET_ACT_GAME_OUT_INFO, statistics, "/other/www/wwwroot/gateway.php?act=502&data="},
    {NET_ACT_PLAY_LEVEL_INFO, statistics, "/other/www/wwwroot/gateway.php?act=503&data="},
    {NET_ACT_SDK_CONFIG, sdkConfig, "/adsaccount/www/gateway.php?act=105&data="},
    {NET_ACT_AD_POSITION, statistics, "/other/www/wwwroot/testAdPos.php?"},
    {NET_ACT_AD_POSITION_DAY, statistics, "/other/www/wwwroot/testAdPosDay.php?"},
    {NET_ACT_LEVEL_RESULT_GET, levelStatistics,
     "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php?act=203&data=["},
    {NET_ACT_LEVEL_RESULT, levelStatistics, "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php"},
    {NET_ACT_LEVEL_REPLAY, levelStatistics, "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php"},
    {NET_ACT_AD_CLICKER, statistics, "/other/www/wwwroot/gateway.php?act=301&data="},
    {NET_ACT_RETAINED_TIME, retention, "/remain/www/wwwroot/gateway.php?act=303&data=1&test=1"},
    {NET_ACT_RETAINED_DAY, retention, "/remain/www/wwwroot/gateway.php?act=305&data=["},
    {NET_ACT_RETAINED_GET, retention, "/remain/www/wwwroot/gateway.php?act=304&data=", true},
    {NET_ACT_RETAINED, retention, "/remain/www/wwwroot/gateway.php"},
};

}  // namespace

TorvexNet* TorvexNet::getInstance() {
    static auto* const instance = new TorvexNet();
    return instance;
}

TorvexNet::TorvexNet() : EndpointClient(endpoints), downloader_({.largestFile = largestDownload}) {
    std::srand(static_cast<unsigned>(engine::wallTime()));
    downloader_.onProgress = [this](const engine::DownloadTask& task, int64_t received, int64_t expected) {
        const float percentage =
            expected > 0 ? static_cast<float>(received * 100) / static_cast<float>(expected) : 0;
        if (const DownloadCallback& callback = downloads_[task.url].callback)
            callback(fmt::format("{}{:.2f}", downloadProgress, percentage));
    };
    downloader_.onSuccess = [this](const engine::DownloadTask& task) {
        endDownload(task.url, downloadSuccess);
    };
    downloader_.onError = [this](const engine::DownloadTask& task, int, int reason, const std::string& text) {
        torvex::logErrorOnce("{} cannot be downloaded: {}", withoutQuery(task.url), text);
        if (reason == EFBIG)
            RefusedDownloads::getInstance()->add(withoutQuery(task.url));
        endDownload(task.url, downloadFail);
    };
}

void TorvexNet::post(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                     int delaySeconds) const {
    sendRepeatedly(makeRequest(HttpRequest::Method::Post, act, data, callback, retries, delaySeconds));
}

void TorvexNet::postDelayTime(NET_ACT act, const std::string& data, const ReplyCallback& callback,
                              int retries, int delaySeconds) const {
    sendRepeatedlyLater(makeRequest(HttpRequest::Method::Post, act, data, callback, retries, delaySeconds));
}

bool TorvexNet::downloadFile(const std::string& url, const std::string& storagePath,
                             const DownloadCallback& callback) {
    const bool isBusy = std::any_of(downloads_.begin(), downloads_.end(), [&](const auto& download) {
        return download.first == url || download.second.storagePath == storagePath;
    });
    if (isBusy)
        return false;
    downloads_[url] = {storagePath, callback};
    // Ads bring scenes and scripts, which nobody but the maker may write.
    if (isProtectedServer(url))
        downloader_.add({.url = url, .targetPath = storagePath, .identifier = {}});
    else
        engine::performOnMainThread([this, url] { endDownload(url, downloadFail); });
    return true;
}

void TorvexNet::endDownload(const std::string& url, const char* status) {
    if (const DownloadCallback& callback = downloads_[url].callback)
        callback(status);
    downloads_.erase(url);
}
