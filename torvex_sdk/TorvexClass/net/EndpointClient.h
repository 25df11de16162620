#pragma once

#include <cstddef>
#include <functional>
#include <span>
#include <string>

#include "torvex_sdk/TorvexClass/net/NetAct.h"
#include "torvex_sdk/TorvexClass/net/RepeatedRequest.h"

/// Where one of the maker's servers takes an action, and what it answers.
struct Endpoint {
    NET_ACT act;
    const char* server;  ///< the name under which "app.txt" has the server's address
    /// What follows the address. A GET continues it with its data.
    const char* path;
    /// Whether the reply says if the server has accepted the request.
    bool hasStatus = false;
    /// Whether the reply is compressed. One that is not then reads as "".
    bool isCompressed = false;
};

/// The most data that a GET should have. Common servers refuse a request whose first line exceeds 8 KB, and
/// the address and the protocol's own words need some of that.
constexpr size_t longestUrlData = 7800;

/// Sends the actions of a table to the maker's servers. "app.txt" names the servers; a request to one that it
/// does not name, and one for an action that the table does not have, fail without leaving the device. Main
/// thread only. Every callback runs in a later frame.
class EndpointClient {
public:
    /// Receives the reply, decompressed, or networkFail after the last attempt has failed.
    using ReplyCallback = std::function<void(std::string)>;

    static constexpr const char* networkFail = RepeatedRequest::networkFail;

    /// Sends a GET of the action's URL followed by `data`, which the caller has encoded. A failed request is
    /// repeated up to `retries` times, each time `delaySeconds` after the failure. `callback` may be empty;
    /// otherwise it is called once.
    void sendHttp(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                  int delaySeconds) const;

    /// Returns whether the server has accepted the request. Only the replies to some actions tell that; the
    /// reply to any other one always passes.
    bool checkResponeDataStatus(NET_ACT act, const std::string& reply) const;

    /// Does the same as sendHttp(), but sends the first request only after `delaySeconds`.
    void sendHttpDyTime(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                        int delaySeconds) const;
    /// Returns the URL of an action, or "" if there is none.
    std::string getUrl(NET_ACT act) const;

protected:
    /// The table must outlive the client, and the client its requests.
    explicit EndpointClient(std::span<const Endpoint> endpoints) : endpoints_(endpoints) {}
    ~EndpointClient() = default;

    /// `data` continues the URL of a GET. Up to its first NUL, it is the body of a POST.
    RepeatedRequest makeRequest(engine::HttpRequest::Method method, NET_ACT act, const std::string& data,
                                const ReplyCallback& callback, int retries, int delaySeconds) const;

private:
    const Endpoint* findEndpoint(NET_ACT act) const;

    std::span<const Endpoint> endpoints_;
};
