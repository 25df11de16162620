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
    /// The number of bytes that encryption adds to the plaintext: a nonce and an authentication tag.
    static constexpr size_t overhead = 12 + 16;

    /// Creates a cipher from `key`, which may be any non-empty secret. Stores with different names derive
    /// different cipher keys from the same secret. Returns null if the crypto library fails.
    static std::unique_ptr<Cipher> create(std::string_view key, std::string_view storeName);
    ~Cipher();
    Cipher(const Cipher&) = delete;
    Cipher& operator=(const Cipher&) = delete;

    /// Encrypts the concatenation of `first` and `second` into `out`, which needs room for both plus
    /// `overhead` bytes. `bound` is associated data: it is not encrypted, but decryption requires the same
    /// bytes. Returns false if the crypto library fails.
    bool encrypt(std::span<const std::byte> bound, std::string_view first, std::string_view second,
                 std::byte* out);

    /// Decrypts `body` into `text`. Returns false if `body` was encrypted with another key or another
    /// `bound`, or has been modified.
    bool decrypt(std::span<const std::byte> bound, std::span<const std::byte> body, std::string& text);

private:
    Cipher();

    evp_cipher_ctx_st* encryption_;
    evp_cipher_ctx_st* decryption_;
};

}  // namespace kv
