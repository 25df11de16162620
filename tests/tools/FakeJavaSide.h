#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>

#include "tests/tools/RecordingBridge.h"

/// The Java side that the SDK talks to: its key-value store, in memory and empty at first, and the facts
/// about a phone. answer() changes a fact, and callsOf() tells what the SDK has asked for. Any thread may
/// call it.
class FakeJavaSide : public RecordingBridge {
public:
    FakeJavaSide() {
        for (const char* setter : {"setIntForKey", "setStringForKey", "setBoolForKey", "setLongForKey"})
            answerBy(setter, [this](const Arguments& arguments) { return store(arguments); });
        for (const char* getter : {"getIntForKey", "getStringForKey", "getBoolForKey"})
            answerBy(getter, [this](const Arguments& arguments) { return stored(arguments); });
        answerBy("getLongForKey", [this](const Arguments& arguments) {
            const Value value = stored(arguments);
            const auto* const number = std::get_if<int32_t>(&value);
            // Without a fallback, the caller wants the number in 64 bits.
            return number && arguments.size() == 1 ? Value(int64_t{*number}) : value;
        });

        answer("getAndroidAPIVersion", 33);
        answer("getAndroidVersion", std::string("13"));
        answer("getDeviceResolution", std::string("1080x2400"));
        answer("getDeviceName", std::string("Test Phone"));
        answer("getPackageName", std::string("com.brisvale.test"));
        answer("getAppVersion", 12);
        answer("getCountryCode", std::string("DE"));
        answer("getDeviceCountryCode", std::string("DE"));
        answer("isNetworkAvailable", true);
        answer("isInstalledApp", false);
        answer("getScreenOrientation", std::string("portrait"));
        answer("getTotalMemory", 4096);
        answer("getAvailableMemory", 2048);
        answer("getLocalTimeZoneHour", 1);
        answer("getInstallTime", 1.7e9);
        answer("is3rdAppMusicPlaying", false);
    }

private:
    Value store(const Arguments& arguments) {
        const std::lock_guard lock(storeMutex_);
        stored_[std::get<std::string>(arguments[0])] = arguments[1];
        return {};
    }

    /// `arguments` are the key and, for some types, the fallback. Without either, the bridge's caller gets
    /// its own default.
    Value stored(const Arguments& arguments) {
        const std::lock_guard lock(storeMutex_);
        const auto found = stored_.find(std::get<std::string>(arguments[0]));
        if (found != stored_.end())
            return found->second;
        return arguments.size() > 1 ? arguments[1] : Value();
    }

    std::mutex storeMutex_;
    std::map<std::string, Value> stored_;
};
