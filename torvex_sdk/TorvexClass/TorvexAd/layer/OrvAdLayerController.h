#pragma once

#include <optional>
#include <string>

#include "engine/base/Trackable.h"
#include "engine/base/WeakPtr.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"

/// Opens house ads full-screen, loads their files before and unloads them after, and tells the ad unit that
/// asked for the ad, or else the game, that it was shown, clicked and closed. Main thread only.
class OrvAdLayerController : public engine::Trackable {
public:
    static OrvAdLayerController* getInstance();

    // ---- Opening. The ad appears a moment later, in place of one that is open. Nothing happens if its files
    // are not there.

    /// Opens an ad of a placement. `adapter` is the ad unit that is notified; it may be null. Neither is
    /// retained.
    void openInterstitialAdLayer(TorvexAd* ad, int index, ad::AdAdapter* adapter);
    /// Opens the ad whose icon is shown on the map.
    void openIconAdLayer();
    /// Opens an ad of the placement whose icons are listed after a level.
    void openTableViewAdLayer(int index);
    /// Opens the next ad of a position of TorvexAdController.
    void openCallbackAdLayer(const std::string& position);
    /// Opens another ad of the current placement.
    void changeInterstitialAdIndexLayer(int index);

    // ---- Called by the ad's layer

    void showInterstitial();
    void clickInterstitial();
    void closeInterstitial();

    /// Returns the placement of the ad that was opened last, or null before the first one.
    TorvexAd* getTorvexAd() const { return curAd_.get(); }
    /// Returns the index of that ad, or -1 if a new list no longer has it.
    int getCurAdIndex() const { return curAd_ ? curAd_->findAd(curApp_.adsId, curAdIndex_) : -1; }

private:
    OrvAdLayerController() = default;

    void open();
    void cacheAdRes();
    void removeAdRes();

    /// The files that are loaded, or will be when the ad opens.
    std::optional<AdResData> curResData_;
    engine::WeakPtr<TorvexAd> curAd_;
    /// The ad unit that waits for the end of an ad, if any.
    engine::WeakPtr<ad::AdAdapter> curAdapter_;
    int curAdIndex_ = 0;
    TorvexAd::App curApp_;
};
