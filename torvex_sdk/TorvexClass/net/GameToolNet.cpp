#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <iterator>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/Inflate.h"
#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/net/RepeatedRequest.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"

namespace {

// The keys under which "app.txt" has the servers' addresses.
constexpr const char* userStatistics = "user_statistics";
constexpr const char* tracking = "tracking";
constexpr const char* retention = "retention";

/// The longest reply that is decompressed. Real ones are far shorter.
constexpr size_t longestReply = 16 << 20;

struct Endpoint {
    NET_ACT act;
    const char* server;
    /// What follows the server's address. The caller's data continues it.
    const char* path;
    bool isCompressed = false;  ///< whether the reply is
    /// Whether the reply says if the server has accepted the request.
    bool hasStatus = false;
};

constexpr Endpoint endpoints[] = {
    {NET_ACT_STATISTICS_109, userStatistics, "/statistics/www/wwwroot/gateway.php?act=109&data=", true, true},
    {NET_ACT_SOURCE_S2S, tracking, "/adtrack/www/wwwroot/gateway.php?act=114"},
    {NET_ACT_SOURCE_IGNORE_USER, tracking, "/adtrack/www/wwwroot/gateway.php?act=112"},
    {NET_ACT_SOURCE_LOG, retention, "/remain/www/wwwroot/gateway.php?act=307"},
    {NET_ACT_USER_RECORD, userStatistics, "/statistics/www/wwwroot/gateway.php?act=113&data=", true, true},
    {NET_ACT_PROP_RECORD, userStatistics, "/statistics/www/wwwroot/gateway.php?act=111&data=", true},
    {NET_ACT_PURCHASE_RECORD, userStatistics, "/statistics/www/wwwroot/gateway.php?act=114&data=", true},
    {NET_ACT_NETWORK_CHECK, userStatistics, "/statistics/www/wwwroot/gateway.php?act=115&data=", true},
};

/// Returns null if GameToolNet does not send the action.
const Endpoint* findEndpoint(NET_ACT act) {
    const auto* const found = std::find_if(std::begin(endpoints), std::end(endpoints),
                                           [&](const Endpoint& endpoint) { return endpoint.act == act; });
    return found == std::end(endpoints) ? nullptr : found;
}

/// Returns the text up to its first NUL, or "" if the content is not compressed.
std::string decompressReply(const std::string& content) {
    const std::optional<std::vector<uint8_t>> bytes =
        engine::inflateBytes(reinterpret_cast<const uint8_t*>(content.data()), content.size(), longestReply);
    return bytes ? std::string(bytes->begin(), std::find(bytes->begin(), bytes->end(), 0)) : std::string();
}

}  // namespace

GameToolNet* GameToolNet::getInstance() {
    static auto* const instance = new GameToolNet();
    return instance;
}

GameToolNet::GameToolNet() {
    std::srand(static_cast<unsigned>(engine::wallTime()));
}

void GameToolNet::sendHttp(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                           int delaySeconds) {
    RepeatedRequest request;
    // Without an address the client reports a failure. The data alone must not be taken for one.
    request.url = getUrl(act);
    if (!request.url.empty())
        request.url += data;
    request.readReply = [act](const std::string& content) {
        const Endpoint* const endpoint = findEndpoint(act);
        const std::string reply = endpoint && endpoint->isCompressed ? decompressReply(content) : content;
        return checkResponeDataStatus(act, reply) ? std::optional(reply) : std::nullopt;
    };
    request.callback = callback;
    request.retries = retries;
    request.delaySeconds = delaySeconds;
    sendRepeatedly(request);
}

std::string GameToolNet::getUrl(NET_ACT act) {
    const Endpoint* const endpoint = findEndpoint(act);
    return endpoint ? TorvexAppConfig::getInstance()->getServerUrl(endpoint->server, endpoint->path) : "";
}

bool GameToolNet::checkResponeDataStatus(NET_ACT act, const std::string& reply) {
    const Endpoint* const endpoint = findEndpoint(act);
    return !endpoint || !endpoint->hasStatus || isRequestAccepted(reply);
}

void GameToolNet::downloadFile(const std::string& url, const std::string& path,
                               const DownloadCallback& callback) {
    TorvexNet::getInstance()->downloadFile(url, path, [callback](const std::string& state) {
        if (callback && !state.starts_with(TorvexNet::downloadProgress))
            callback(state);
    });
}

std::string GameToolNet::encrypt(const std::string& text) const {
    return scramblePayload(text, [] {
        constexpr std::string_view characters =
            "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
        return characters[std::rand() % characters.size()];
    });
}

std::string GameToolNet::decrypt(const std::string& text) const {
    return unscramblePayload(text);
}
