#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

namespace orvgoogle {

/// The values that the app's maker can change at any time. The Java side fetches and keeps them. Used on the
/// main thread.
class OrvGoogleRemoteConfig {
public:
    using FetchCallback = std::function<void()>;

    /// Returns the only instance. The first call starts a fetch.
    static OrvGoogleRemoteConfig* getInstance();

    /// Starts another fetch.
    void _init();
    /// Runs the callback once, when the next fetch has finished. Does not start one.
    void registeFetchCallBack(FetchCallback callback);
    /// Runs the callback once, when the next fetch has finished, and starts another fetch.
    void forchFetchAndActive(FetchCallback callback);

    // These return "", false or 0 for a key without a value.
    std::string getString(const std::string& key) const;
    bool getBool(const std::string& key) const;
    int64_t getLong(const std::string& key) const;
    double getDouble(const std::string& key) const;
    /// Parses the key's text into `*value`. Returns "" on success. Otherwise returns what is wrong, and
    /// `*value` is null.
    std::string getJson(const std::string& key, nlohmann::json* value) const;

    /// Runs the callbacks that wait for a fetch, in the order of their registration. Those that they register
    /// wait for the next one.
    void callbackWithFetchActiveFinished();

private:
    OrvGoogleRemoteConfig();

    std::vector<FetchCallback> _fetchCallbacks;
};

}  // namespace orvgoogle
