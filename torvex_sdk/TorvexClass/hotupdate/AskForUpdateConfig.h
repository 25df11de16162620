#pragma once

#include <string>

namespace TXHotUpdate {

/// The server's demand that the player installs a new version of the app.
struct AskForUpdateConfig {
    int isForce = 0;
    std::string url;
    std::string title;
    std::string msg;
};

}  // namespace TXHotUpdate
