#pragma once

#include <cstddef>
#include <string>

namespace engine {

/// Returns the MD5 digest as 32 lower-case hexadecimal digits.
std::string md5(const void* bytes, size_t length);

/// Returns the MD5 digest of a file on disk, or "" if the file cannot be read.
std::string md5OfFile(const std::string& path);

}  // namespace engine
