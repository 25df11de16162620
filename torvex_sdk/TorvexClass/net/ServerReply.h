#pragma once

#include <string>

/// Returns whether one of the maker's servers says in its reply that it has accepted the request. Any text
/// may be passed.
bool isRequestAccepted(const std::string& reply);

/// Returns the content as it was before the server may have compressed it. One that inflateText() refuses
/// stays as it is.
std::string decompressed(const std::string& content);
