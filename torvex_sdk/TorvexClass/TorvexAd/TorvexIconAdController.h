#pragma once

#include <string>

/// Shows house ads as icons on the map. It is not implemented yet, so each call only logs a message.
class TorvexIconAdController {
public:
    static TorvexIconAdController* getInstance();

    void init(const std::string& placementId);

private:
    TorvexIconAdController() = default;
};
