#pragma once

#include <cstddef>
#include <string>

namespace engine {

/// The digest as 32 lower-case hexadecimal digits.
std::string md5(const void* bytes, size_t length);

/// The digest of the file at that disk path; "" when it cannot be read.
std::string md5OfFile(const std::string& path);

}  // namespace engine
