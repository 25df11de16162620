#pragma once

#include <string>

/// Returns whether one of the maker's servers says in its reply that it has accepted the request. Any text
/// may be passed.
bool isRequestAccepted(const std::string& reply);

/// Returns the content as it was before the server may have compressed it. One that would exceed 64 MB stays
/// compressed.
std::string decompressed(std::string content);
