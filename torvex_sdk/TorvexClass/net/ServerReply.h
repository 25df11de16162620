#pragma once

#include <string>

/// Returns whether one of the maker's servers says in its reply that it has accepted the request. Any text
/// may be passed.
bool isRequestAccepted(const std::string& reply);
