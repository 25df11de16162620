/*
 * Computes MD5 digests with OpenSSL, for bytes in memory or for a file that is read in pieces, so
 * that its size does not matter for memory use.
 */
#include "engine/base/Md5.h"

#include <openssl/evp.h>

#include <cstdio>
#include <memory>

namespace engine {
namespace {

// One running digest. Add the bytes in order, in pieces of whatever size, then call finish() once,
// as it finalises the context.
class Digest {
public:
    Digest() { EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr); }

    void add(const void* bytes, size_t length) { EVP_DigestUpdate(context_.get(), bytes, length); }

    std::string finish() {
        unsigned char digest[EVP_MAX_MD_SIZE];
        unsigned int length = 0;
        EVP_DigestFinal_ex(context_.get(), digest, &length);
        std::string text;
        for (unsigned int i = 0; i < length; ++i) {
            // The high half comes first: 0xAF becomes "a", then "f".
            text += "0123456789abcdef"[digest[i] >> 4];
            text += "0123456789abcdef"[digest[i] & 15];
        }
        return text;
    }

private:
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

}  // namespace

std::string md5(const void* bytes, size_t length) {
    Digest digest;
    digest.add(bytes, length);
    return digest.finish();
}

std::string md5OfFile(const std::string& path) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
    if (!file)
        return {};
    Digest digest;
    char piece[1 << 16];
    while (const size_t length = std::fread(piece, 1, sizeof piece, file.get()))
        digest.add(piece, length);
    // fread() returns 0 both at the end and on an error. Without this check, a partly read file
    // would get a digest.
    return std::ferror(file.get()) ? std::string() : digest.finish();
}

}  // namespace engine
