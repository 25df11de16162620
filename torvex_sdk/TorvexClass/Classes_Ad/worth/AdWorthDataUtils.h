#pragma once

namespace ad {

/// Adds up what the ads that the player saw were worth. It is not implemented yet.
class AdWorthDataUtils {
public:
    static AdWorthDataUtils* getInstance() {
        static auto* const instance = new AdWorthDataUtils();
        return instance;
    }

private:
    AdWorthDataUtils() = default;
};

}  // namespace ad
