#pragma once

namespace ad {

/// Counts the time that the player spends in the game. It is not implemented yet.
class AdTimeCountUtils {
public:
    static AdTimeCountUtils* getInstance() {
        static auto* const instance = new AdTimeCountUtils();
        return instance;
    }

    void onAppPause() {}
    void onAppResume() {}

private:
    AdTimeCountUtils() = default;
};

}  // namespace ad
