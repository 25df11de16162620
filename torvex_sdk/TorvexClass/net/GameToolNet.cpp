#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

#include <cstdlib>
#include <string_view>

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"

namespace {

// The keys under which "app.txt" has the servers' addresses.
constexpr const char* userStatistics = "user_statistics";
constexpr const char* tracking = "tracking";
constexpr const char* retention = "retention";

constexpr Endpoint endpoints[] = {
    {NET_ACT_STATISTICS_109, userStatistics, "/statistics/www/wwwroot/gateway.php?act=109&data=", true, true},
    {NET_ACT_SOURCE_S2S, tracking, "/adtrack/www/wwwroot/gateway.php?act=114"},
    {NET_ACT_SOURCE_IGNORE_USER, tracking, "/adtrack/www/wwwroot/gateway.php?act=112"},
    {NET_ACT_SOURCE_LOG, retention, "/remain/www/wwwroot/gateway.php?act=307"},
    {NET_ACT_USER_RECORD, userStatistics, "/statistics/www/wwwroot/gateway.php?act=113&data=", true, true},
    {NET_ACT_PROP_RECORD, userStatistics, "/statistics/www/wwwroot/gateway.php?act=111&data=", false, true},
    {NET_ACT_PURCHASE_RECORD, userStatistics, "/statistics/www/wwwroot/gateway.php?act=114&data=", false,
     true},
    {NET_ACT_NETWORK_CHECK, userStatistics, "/statistics/www/wwwroot/gateway.php?act=115&data=", false, true},
};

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
    RepeatedRequest request = makeEndpointRequest(endpoints, engine::HttpRequest::Method::Get, act, data);
    request.callback = callback;
    request.retries = retries;
    request.delaySeconds = delaySeconds;
    sendRepeatedly(request);
}

bool GameToolNet::checkResponeDataStatus(NET_ACT act, const std::string& reply) {
    return isReplyAccepted(endpoints, act, reply);
}

std::string GameToolNet::encrypt(const std::string& text) const {
    return scramblePayload(text, [] {
        constexpr std::string_view characters =
            "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
        // Don't use rand(): the length of a payload depends on the clock, and a seeded game must be
        // repeatable.
        return characters[TorvexTool::getInstance()->randomIntEx(0, std::ssize(characters) - 1)];
    });
}
