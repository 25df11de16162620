#pragma once

#include <cstdint>
#include <string_view>

/// Encrypts or decrypts `data` in place; the same operation does both. Does nothing if the key is empty.
void applyResourceCipher(std::string_view key, uint8_t* data, size_t length);
