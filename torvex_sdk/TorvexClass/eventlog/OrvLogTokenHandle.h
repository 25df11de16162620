#pragma once

#include <cstdint>
#include <string>

#include "torvex_sdk/TorvexClass/eventlog/LogServicePause.h"

namespace engine {
struct HttpResponse;
}

namespace orvlog {

/// Gets the access token for the cloud logging service from the maker's token service, and renews it when it
/// is due. Main thread only.
class OrvLogTokenHandle {
public:
    /// Must be called once, before the other functions. Requests the first token.
    static void initInSingleThread();

    /// Requests a token if there is none or if it is due for renewal, unless a request is under way or the
    /// service is left alone because it has failed.
    static void updateToken();
    /// Does the same, and returns the current token or "" if there is none.
    static std::string getToken();
    /// Requests a new token because the service has refused the current one, which stays until then.
    static void replaceToken();

    /// Takes a new token from the decrypted reply of the token service. Returns false, and keeps the current
    /// one, if the reply is incomplete.
    static bool readReply(const std::string& reply);

private:
    static void _sendRequest();
    static std::string _makePostData();
    static std::string _decryptData(const std::string& text);
    static void _onRequestComleted(const engine::HttpResponse* response);

    static std::string _url;
    static std::string _userId;
    static std::string _token;  ///< empty if there is none
    /// Seconds since 1970 by the device's clock: when to ask for a new token, and when to drop this one.
    static int64_t _prepareTime;
    static int64_t _expiration;
    static bool _isRequesting;
    static LogServicePause _pause;
};

}  // namespace orvlog
