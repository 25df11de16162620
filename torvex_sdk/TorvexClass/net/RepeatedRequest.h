#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/net/HttpClient.h"

/// A request that is sent again and again until the server has accepted it or no attempts are left.
struct RepeatedRequest {
    static constexpr const char* networkFail = "NETWORK_FAIL";

    engine::HttpRequest::Method method = engine::HttpRequest::Method::Get;
    std::string url;
    std::string body;
    /// Makes the reply from the content of an answer. Returns nullopt if the server has not accepted the
    /// request, which counts as a failure.
    std::function<std::optional<std::string>(const std::string& content)> readReply;
    /// Is called once, with the reply, or with networkFail after the last attempt has failed. May be empty.
    std::function<void(std::string)> callback;
    /// How many attempts may follow the first one, and how long after a failure.
    int retries = 0;
    int delaySeconds = 0;
};

/// Send the request, at once or for the first time after `delaySeconds`. Main thread only. The callback runs
/// in a later frame.
void sendRepeatedly(const RepeatedRequest& request);
void sendRepeatedlyLater(const RepeatedRequest& request);
