#include "services/TokenKey.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>

#include <cstdint>
#include <vector>

#include "engine/base/Base64.h"

namespace {

/// Short, as nothing depends on its secrecy.
constexpr unsigned keyBits = 1024;

}  // namespace

TokenKey::TokenKey() : key_(EVP_RSA_gen(keyBits), EVP_PKEY_free) {}

std::string TokenKey::pem() const {
    const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
    PEM_write_bio_PrivateKey_traditional(memory.get(), key_.get(), nullptr, nullptr, 0, nullptr, nullptr);
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    return {text, static_cast<size_t>(size)};
}

std::string TokenKey::encrypt(const std::string& reply) const {
    constexpr size_t padding = 11;
    const size_t blockSize = static_cast<size_t>(EVP_PKEY_get_size(key_.get()));
    const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(
        EVP_PKEY_CTX_new(key_.get(), nullptr), EVP_PKEY_CTX_free);
    EVP_PKEY_encrypt_init(context.get());
    std::vector<uint8_t> cipher;
    for (size_t start = 0; start < reply.size(); start += blockSize - padding) {
        const std::string part = reply.substr(start, blockSize - padding);
        std::vector<uint8_t> block(blockSize);
        size_t size = block.size();
        EVP_PKEY_encrypt(context.get(), block.data(), &size, reinterpret_cast<const uint8_t*>(part.data()),
                         part.size());
        cipher.insert(cipher.end(), block.begin(), block.end());
    }
    return engine::encodeBase64(cipher.data(), cipher.size());
}
