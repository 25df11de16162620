#pragma once

#include <optional>
#include <string>
#include <vector>

/// What the house-ad server answers to a request for ads.
struct HouseAdReply {
    /// An app to promote.
    struct App {
        std::string package;
        std::string adsId;
        std::string archiveUrl;
    };

    /// Reads any text. Apps that lack a package or an archive are left out, and so are those beyond the first
    /// hundred.
    explicit HouseAdReply(const std::string& text);

    /// False if the server sends no new list, so that the old one stays valid.
    bool isAccepted = false;
    /// The new list, or nullopt if it cannot be read.
    std::optional<std::vector<App>> apps;
};
