/*
 * Encrypts and authenticates data with AES-256-GCM. create() derives a key from the caller's key
 * and the store name and loads it into two OpenSSL contexts, so that later calls set only a nonce.
 * An encrypted body is the nonce, the text and the tag, in that order. Each call changes a
 * context, so two threads must not encrypt, or decrypt, with the same object at once.
 */
#include "kvstore/Cipher.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/kdf.h>
#include <openssl/rand.h>

#include <algorithm>
#include <array>
#include <memory>

namespace kv {
namespace {

constexpr int nonceSize = 12;
constexpr int tagSize = 16;
// Callers size their buffers by Cipher::overhead, so it has to match the layout here.
static_assert(nonceSize + tagSize == Cipher::overhead);

using CipherKey = std::array<unsigned char, 32>;

unsigned char* bytes(std::byte* data) {
    return reinterpret_cast<unsigned char*>(data);
}

const unsigned char* bytes(const void* data) {
    return static_cast<const unsigned char*>(data);
}

// The store name is HKDF's info input, so the same key gives unrelated derived keys for different
// stores.
bool deriveKey(std::string_view key, std::string_view info, CipherKey& derived) {
    const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(
        EVP_PKEY_CTX_new_id(EVP_PKEY_HKDF, nullptr), EVP_PKEY_CTX_free);
    size_t size = derived.size();
    return context && EVP_PKEY_derive_init(context.get()) > 0 &&
           EVP_PKEY_CTX_set_hkdf_md(context.get(), EVP_sha256()) > 0 &&
           EVP_PKEY_CTX_set1_hkdf_key(context.get(), bytes(key.data()), static_cast<int>(key.size())) > 0 &&
           EVP_PKEY_CTX_add1_hkdf_info(context.get(), bytes(info.data()), static_cast<int>(info.size())) >
               0 &&
           EVP_PKEY_derive(context.get(), derived.data(), &size) > 0;
}

// Empty input is not passed to the library, which might treat it as the end of the message.
bool encryptPart(EVP_CIPHER_CTX* context, unsigned char* out, std::string_view text) {
    // The size is ignored because GCM writes exactly as many bytes as it reads.
    int size = 0;
    return text.empty() ||
           EVP_EncryptUpdate(context, out, &size, bytes(text.data()), static_cast<int>(text.size()));
}

}  // namespace

std::unique_ptr<Cipher> Cipher::create(std::string_view key, std::string_view storeName) {
    std::unique_ptr<Cipher> cipher(new Cipher);
    CipherKey derived;
    const bool ready =
        cipher->encryption_ && cipher->decryption_ && deriveKey(key, storeName, derived) &&
        EVP_EncryptInit_ex(cipher->encryption_, EVP_aes_256_gcm(), nullptr, derived.data(), nullptr) &&
        EVP_DecryptInit_ex(cipher->decryption_, EVP_aes_256_gcm(), nullptr, derived.data(), nullptr);
    // The contexts hold their own key material by now. This also runs after a failure, so the
    // derived key never stays on the stack.
    OPENSSL_cleanse(derived.data(), derived.size());
    return ready ? std::move(cipher) : nullptr;
}

// Either allocation may fail, which create() checks before it uses them.
Cipher::Cipher() : encryption_(EVP_CIPHER_CTX_new()), decryption_(EVP_CIPHER_CTX_new()) {}

Cipher::~Cipher() {
    EVP_CIPHER_CTX_free(encryption_);
    EVP_CIPHER_CTX_free(decryption_);
}

// The caller provides room for both parts plus the overhead. Parts of 5 and 10 bytes take 43: the
// nonce at 0, the text at 12 and the tag at 27.
bool Cipher::encrypt(std::span<const std::byte> bound, std::string_view first, std::string_view second,
                     std::byte* out) {
    unsigned char* nonce = bytes(out);
    unsigned char* text = nonce + nonceSize;
    unsigned char* tag = text + first.size() + second.size();
    int size = 0;
    // GCM must not repeat a nonce under one key, so each call draws a new one. The null cipher and
    // key keep those from create(). The update without an output buffer authenticates the bound
    // bytes without storing them, so decrypt() needs the same bytes.
    return RAND_bytes(nonce, nonceSize) == 1 &&
           EVP_EncryptInit_ex(encryption_, nullptr, nullptr, nullptr, nonce) &&
           EVP_EncryptUpdate(encryption_, nullptr, &size, bytes(bound.data()),
                             static_cast<int>(bound.size())) &&
           encryptPart(encryption_, text, first) && encryptPart(encryption_, text + first.size(), second) &&
           EVP_EncryptFinal_ex(encryption_, tag, &size) &&
           EVP_CIPHER_CTX_ctrl(encryption_, EVP_CTRL_GCM_GET_TAG, tagSize, tag);
}

// The text is written before the tag is checked, so callers may use it only if this returns true.
// Changed bound bytes, nonce, text or tag make the final step fail.
bool Cipher::decrypt(std::span<const std::byte> bound, std::span<const std::byte> body, std::string& text) {
    // A body of exactly the overhead is valid and holds an empty text. Without this check, the
    // subtraction below would wrap around for shorter ones.
    if (body.size() < overhead)
        return false;
    text.resize(body.size() - overhead);
    const unsigned char* nonce = bytes(body.data());
    std::array<unsigned char, tagSize> tag;
    // The tag follows the text: in a body of 43 bytes, the text has 15 and the tag starts at 27.
    // It is copied because the control call takes a pointer to non-const data.
    std::copy_n(nonce + nonceSize + text.size(), tagSize, tag.data());
    auto* out = reinterpret_cast<unsigned char*>(text.data());
    int size = 0;
    return EVP_DecryptInit_ex(decryption_, nullptr, nullptr, nullptr, nonce) &&
           EVP_DecryptUpdate(decryption_, nullptr, &size, bytes(bound.data()),
                             static_cast<int>(bound.size())) &&
           (text.empty() ||
            EVP_DecryptUpdate(decryption_, out, &size, nonce + nonceSize, static_cast<int>(text.size()))) &&
           EVP_CIPHER_CTX_ctrl(decryption_, EVP_CTRL_GCM_SET_TAG, tagSize, tag.data()) &&
           EVP_DecryptFinal_ex(decryption_, out + text.size(), &size) > 0;
}

}  // namespace kv
