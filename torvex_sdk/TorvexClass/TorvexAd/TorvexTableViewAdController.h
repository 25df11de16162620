#pragma once

#include <string>

/// House ads as a list on the screen after a level. Not there yet: each call only says so in the log.
class TorvexTableViewAdController {
public:
    static TorvexTableViewAdController* getInstance();

    void init(const std::string& placementId);

private:
    TorvexTableViewAdController() = default;
};
