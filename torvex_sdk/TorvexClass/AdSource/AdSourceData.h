#pragma once

#include <memory>

namespace adsource {

/// Which ad brought the player, as one source tells it.
class AdSource {
public:
    /// Returns the number of the network, of which 12 stands for an unknown one and 13 for none.
    int getChannelPlatform() const { return 13; }
};

/// Keeps what the sources have told. It is not implemented yet: no source has told anything.
class AdSourceData {
public:
    static AdSourceData* getInstance() {
        static auto* const instance = new AdSourceData();
        return instance;
    }

    /// Returns what the most reliable source has told, or null if nothing is known.
    std::unique_ptr<AdSource> getMaxPrioritySource() const { return nullptr; }

private:
    AdSourceData() = default;
};

}  // namespace adsource
