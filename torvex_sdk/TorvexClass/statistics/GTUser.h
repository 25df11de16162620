#pragma once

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

private:
    GTUser() = default;
};

}  // namespace gtuser2
