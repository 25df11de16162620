#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/TorvexAd/AdResData.h"

class TorvexInterstitialAd;

/// Owns the placements of full-screen house ads, by the position in the game where each may appear. Positions
/// are only ever added. A position that was not set up stands for the position "0".
///
/// Main thread only, except for isHasAd(). The Java side's device id therefore has to be passed on with
/// Scheduler::performOnMainThread().
class TorvexAdController {
public:
    static TorvexAdController* getInstance();

    /// Sets up several positions. Each key is a position, which must include "0"; each value is the id of
    /// its placement.
    void init(const std::map<std::string, std::string>& positions);
    /// Sets up one position and requests its ads if the device id is known. Does nothing if the position is
    /// already there.
    void addAdInit(const std::string& position, const std::string& placementId);

    /// Stores the device id, which the Java side has found, and requests the ads of all positions. Does
    /// nothing if the id is empty.
    void firstRequestAdMap(const std::string& deviceId);
    /// Requests the ads of all positions, unless no device id is stored.
    void requestAdMap();

    /// Returns the position's placement, which lives until the process ends, or null if neither the position
    /// nor "0" was set up.
    TorvexInterstitialAd* getTorvexInterstitialAd(const std::string& position) const;
    /// Returns the files of the ad that the position shows next, or nullopt if it has none to show.
    std::optional<AdResData> getValidAdResData(const std::string& position);
    /// Returns whether the position has an ad to show. Any thread may call it; it never waits for another
    /// one.
    bool isHasAd(const std::string& position) const;

    /// These pass on what happened to the ad that the position shows.
    void showAdForPosition(const std::string& position);
    void clickAdForPosition(const std::string& position);
    void closeAdForPosition(const std::string& position);

    /// Returns the packages of all apps ever offered in a house ad that are installed on the device.
    static std::vector<std::string> getInstalledAdArray();

private:
    TorvexAdController();
    ~TorvexAdController();

    std::map<std::string, std::unique_ptr<TorvexInterstitialAd>> ads_;
    /// Guards the map itself. Its placements have their own lock.
    mutable std::mutex mutex_;
};
