#pragma once

#include <cstddef>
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

/// The actions that one of our clients sends.
using Endpoints = std::span<const Endpoint>;

/// Returns whether the server has accepted the request. A reply that does not tell always passes.
bool isReplyAccepted(Endpoints endpoints, NET_ACT act, const std::string& reply);

/// Returns the request for an action, without a callback and retries. `data` continues the URL of a GET. Up
/// to its first NUL, it is the body of a POST. If the table does not have the action, or "app.txt" does not
/// name its server, the request fails without leaving the device.
RepeatedRequest makeEndpointRequest(Endpoints endpoints, engine::HttpRequest::Method method, NET_ACT act,
                                    const std::string& data);
