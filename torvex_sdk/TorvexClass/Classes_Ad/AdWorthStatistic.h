#pragma once

#include <string>

namespace ad {

/// The record of each ad unit's value. There are no records yet.
class AdWorthStatistic {
public:
    static AdWorthStatistic* getInstance() {
        static auto* const instance = new AdWorthStatistic();
        return instance;
    }

    /// Returns the place of the unit in its pool, or -1 if the key is unknown.
    int getPriority(const std::string& /*adKey*/) const { return -1; }

private:
    AdWorthStatistic() = default;
};

}  // namespace ad
