#pragma once

#include <string>

namespace gtuser2 {

/// The record of what the player does, day by day. It is not implemented yet.
class GTUser {
public:
    static GTUser* getInstance() {
        static auto* const instance = new GTUser();
        return instance;
    }

    void setup(int /*userGroup*/) {}
    int getUserGroup() const { return 0; }
    void onPause() {}
    void onResume() {}

    /// These count an ad that a placement was to show, has shown, or that was clicked there.
    void shouldDisplayPlacement(const std::string& /*page*/) {}
    void hasDisplayPlacement(const std::string& /*page*/, bool /*houseAd*/, const std::string& /*adKey*/) {}
    void clickPlacement(const std::string& /*page*/) {}

private:
    GTUser() = default;
};

}  // namespace gtuser2
