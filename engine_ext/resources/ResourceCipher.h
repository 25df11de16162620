#pragma once

#include <cstdint>
#include <string_view>

/// Enciphers plain bytes in place and deciphers enciphered ones: the same operation does both. An empty key
/// leaves them as they are.
void applyResourceCipher(std::string_view key, uint8_t* data, size_t length);
