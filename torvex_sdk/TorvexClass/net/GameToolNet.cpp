#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

#include <cstdlib>
#include <iterator>
#include <string_view>

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"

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

GameToolNet::GameToolNet() : EndpointClient(endpoints) {
    std::srand(static_cast<unsigned>(engine::wallTime()));
}

std::string GameToolNet::encrypt(const std::string& text) const {
    return scramblePayload(text, [] { return getInstance()->randomString(1).front(); });
}

std::string GameToolNet::randomString(int length) const {
    constexpr std::string_view characters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string text;
    for (int i = 0; i < length; i++) {
        // Don't use rand(): the length of a payload depends on the clock, and a seeded game must be
        // repeatable.
        text += characters[TorvexTool::getInstance()->randomIntEx(0, std::ssize(characters) - 1)];
    }
    return text;
}

std::string GameToolNet::decrypt(const std::string& text) const {
    return unscramblePayload(text);
}

std::string GameToolNet::gzip(const std::string& text) const {
    const std::vector<uint8_t> bytes = zip(text);
    return {bytes.begin(), bytes.end()};
}

std::vector<uint8_t> GameToolNet::zip(const std::string& text) const {
    return gzipText(text.c_str());
}

std::string GameToolNet::UnGzip(const std::vector<uint8_t>& bytes) const {
    return inflateText({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void GameToolNet::downloadFile(const std::string& url, const std::string& path,
                               const std::function<void(const std::string&)>& callback) const {
    TorvexNet::getInstance()->downloadFile(url, path, [callback](const std::string& status) {
        if (callback && !status.starts_with(TorvexNet::downloadProgress))
            callback(status);
    });
}
