#pragma once

#include <memory>
#include <optional>
#include <string>

#include "torvex_sdk/TorvexClass/TorvexAd/AdResData.h"
#include "torvex_sdk/TorvexClass/TorvexAd/IconCcbiPathData.h"

class TorvexAd;

/// Owns the placement of the house-ad icons on the level map, and shows its ads in turn. Main thread only.
class TorvexIconAdController {
public:
    static TorvexIconAdController* getInstance();

    /// Creates the placement, and requests its ads if the device id is known. Nothing works before this.
    void init(const std::string& placementId);
    /// Stores the device id, which the Java side has found, and requests the ads. Does nothing if the id is
    /// empty.
    void firstRequestAd(const std::string& deviceId);

    /// Moves on to the next ad that has an icon, and returns the icon. Returns a record without an index
    /// if there is none.
    IconCcbiPathData getNextIconPath();
    /// Returns the files of the ad whose icon is shown, or nullopt if they are not there.
    std::optional<AdResData> getAdResData();
    /// Returns the placement, which lives until the process ends, or null before init().
    TorvexAd* getTorvexAd() const { return torvexAd_.get(); }
    /// Returns the index of the ad whose icon is shown. Returns -1 before the first one, and if a new list no
    /// longer has it.
    int getCurShowAdIndex() const;

    /// These pass on what happened to the ad whose icon is shown.
    void showAd();
    void clickAd();

private:
    TorvexIconAdController();
    ~TorvexIconAdController();

    // The ad whose icon is shown.
    int adIndex_ = IconCcbiPathData::noIndex;  ///< in the list from which it was chosen
    std::string adsId_;                        ///< what the server calls it

    std::unique_ptr<TorvexAd> torvexAd_;
};
