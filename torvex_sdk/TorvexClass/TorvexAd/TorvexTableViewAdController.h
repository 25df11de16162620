#pragma once

#include <string>

/// Shows a list of house ads on the screen that follows a level. It is not implemented yet, so each call only
/// logs a message.
class TorvexTableViewAdController {
public:
    static TorvexTableViewAdController* getInstance();

    void init(const std::string& placementId);

private:
    TorvexTableViewAdController() = default;
};
