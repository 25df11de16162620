#pragma once

#include <memory>
#include <string>

using EVP_PKEY = struct evp_pkey_st;

/// The key that the token service shares with the app, which decrypts the service's replies with it.
class TokenKey {
public:
    /// Draws a new key.
    TokenKey();

    /// Returns the private key in the form that "app.txt" has it in.
    std::string pem() const;
    /// Encrypts a reply: in blocks that fit the key, and then as Base64.
    std::string encrypt(const std::string& reply) const;

private:
    const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key_;
};
