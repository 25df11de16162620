#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// The parts of an http or https address.
struct Url {
    bool secure = false;
    std::string host;  ///< in small letters
    int port = 0;
    std::string target;  ///< the path with the query, byte for byte; never empty

    /// Returns nullopt if `text` is no such address, or has control characters, which no request may contain.
    static std::optional<Url> parse(std::string_view text);

    /// Returns the address that a link on this page leads to. It may be absolute or relative. Returns nullopt
    /// if it leads from a secure page to a plain one.
    std::optional<Url> follow(std::string_view link) const;

    /// Returns whether nobody can read or change what is exchanged with this server on its way: it speaks
    /// HTTPS, or is a program on this device.
    bool isProtected() const;

    /// Returns whether both addresses belong to the same server.
    bool hasOriginOf(const Url& other) const {
        return secure == other.secure && host == other.host && port == other.port;
    }
};

}  // namespace engine
