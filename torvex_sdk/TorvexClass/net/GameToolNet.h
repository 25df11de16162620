#pragma once

#include <string>

/// The client of the statistics server. Requests are not implemented yet; so far it only prepares their
/// payloads.
class GameToolNet {
public:
    static GameToolNet* getInstance();

    /// Returns the text, up to its first NUL, in the scrambled form that the server expects: compressed,
    /// encoded for a URL and mixed with random characters. There is no key, so it keeps nothing secret.
    /// Returns an empty string if compression fails.
    std::string encrypt(const std::string& text) const;

private:
    GameToolNet() = default;
};
