#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <string_view>

struct evp_cipher_ctx_st;

namespace kv {

/// Encrypts and authenticates record bodies with a key derived for one store. Not thread-safe.
class Cipher {
public:
    /// Bytes that an encrypted body is longer than its text.
    static constexpr size_t overhead = 12 + 16;

    /// `key` is any secret, but not empty; stores with other names get other cipher keys from it. Null when
    /// the crypto library fails.
    static std::unique_ptr<Cipher> create(std::string_view key, std::string_view storeName);
    ~Cipher();
    Cipher(const Cipher&) = delete;
    Cipher& operator=(const Cipher&) = delete;

    /// Writes the encrypted `first` and `second`, one text, to `out`, overhead bytes longer than both.
    /// `bound` stays readable, but the body can only be decrypted with the same `bound`.
    bool encrypt(std::span<const std::byte> bound, std::string_view first, std::string_view second,
                 std::byte* out);

    /// False when `body` was written with another key or another `bound`, or was changed since.
    bool decrypt(std::span<const std::byte> bound, std::span<const std::byte> body, std::string& text);

private:
    Cipher();

    evp_cipher_ctx_st* encryption_;
    evp_cipher_ctx_st* decryption_;
};

}  // namespace kv
