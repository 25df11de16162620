#pragma once

#include <string>

/// Returns whether the answer to this address can be trusted, because nobody on the way could have changed
/// it; see engine::Url::isProtected(). If not, one line in the log tells that the address is not used. Any
/// thread may ask.
bool isProtectedServer(const std::string& url);
