#pragma once

#include <string>

/// Returns the address without its query, which may tell secrets, and is often a signature that changes with
/// each answer of the server.
inline std::string withoutQuery(const std::string& url) {
    return url.substr(0, url.find('?'));
}
