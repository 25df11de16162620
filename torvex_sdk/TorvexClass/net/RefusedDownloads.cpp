#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"

#include "engine/base/Md5.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace {

bool isWaiting(const Json& time) {
    return secondsSince(jsonInt64(time)) < secondsPerDay;
}

std::string keyOf(const std::string& download) {
    return engine::md5(download.data(), download.size());
}

}  // namespace

RefusedDownloads* RefusedDownloads::getInstance() {
    static auto* const instance = new RefusedDownloads();
    return instance;
}

void RefusedDownloads::add(const std::string& download) {
    // Servers offer a handful of downloads. With more mistakes than this in a day, some are made again.
    constexpr size_t mostDownloads = 100;
    const std::lock_guard lock(mutex_);
    Json stored;
    parseJsonText(list_.get(), &stored);
    Json waiting = Json::object();
    for (const auto& [key, time] : jsonObject(stored)) {
        if (isWaiting(time) && waiting.size() + 1 < mostDownloads)
            waiting[key] = time;
    }
    waiting[keyOf(download)] = engine::wallTime();
    list_.set(compactJsonText(waiting));
}

bool RefusedDownloads::contains(const std::string& download) const {
    const std::lock_guard lock(mutex_);
    Json stored;
    return parseJsonText(list_.get(), &stored) && stored.contains(keyOf(download)) &&
           isWaiting(stored[keyOf(download)]);
}
