#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"

#include "engine/base/Md5.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

/// How often a download was refused, and when that was the last time.
struct Refusals {
    int count = 0;
    int64_t lastTime = 0;
};

Refusals readRefusals(const Json& stored) {
    // Earlier builds have stored only the time.
    if (stored.is_number())
        return {.count = 1, .lastTime = jsonInt64(stored)};
    return {.count = jsonInt(stored, "count"), .lastTime = jsonInt64(stored, "time")};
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
    // Servers offer a handful of downloads. With more mistakes than this in a month, some are made again.
    constexpr size_t mostDownloads = 100;
    constexpr int64_t memory = 30 * secondsPerDay;
    const std::lock_guard lock(mutex_);
    Json stored;
    parseJsonText(list_.get(), &stored);
    const std::string added = keyOf(download);
    const int count = readRefusals(jsonAt(stored, added)).count + 1;
    Json kept = Json::object();
    for (const auto& [key, refusals] : jsonObject(stored)) {
        if (secondsSince(readRefusals(refusals).lastTime) < memory && kept.size() + 1 < mostDownloads)
            kept[key] = refusals;
    }
    kept[added] = {{"count", count}, {"time", engine::wallTime()}};
    list_.set(compactJsonText(kept));
}

bool RefusedDownloads::contains(const std::string& download, int64_t firstPause) const {
    const std::lock_guard lock(mutex_);
    Json stored;
    parseJsonText(list_.get(), &stored);
    const Refusals refusals = readRefusals(jsonAt(stored, keyOf(download)));
    return refusals.count > 0 &&
           secondsSince(refusals.lastTime) < (refusals.count > 1 ? secondsPerDay : firstPause);
}
