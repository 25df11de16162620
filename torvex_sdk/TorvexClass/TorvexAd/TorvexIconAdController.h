#pragma once

#include <string>

/// House ads as icons on the map. Not there yet: each call only says so in the log.
class TorvexIconAdController {
public:
    static TorvexIconAdController* getInstance();

    void init(const std::string& placementId);

private:
    TorvexIconAdController() = default;
};
