#pragma once

#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/TorvexAd/AdFolder.h"
#include "torvex_sdk/TorvexClass/TorvexAd/AdResData.h"
#include "torvex_sdk/TorvexClass/TorvexAd/HouseAdReply.h"
#include "torvex_sdk/TorvexClass/TorvexAd/IconCcbiPathData.h"

/// One placement of house ads: a list of the maker's other apps, which the house-ad server provides, with the
/// files that show them. The list and the files are kept from launch to launch. An index is a position in
/// that list; operations that take one do nothing, or return an empty result, if it is out of range.
///
/// Main thread only, except for hasAdResData().
class TorvexAd : public engine::Trackable {
public:
    /// Loads the list that was stored for the placement.
    explicit TorvexAd(const std::string& placementId);

    // ---- The list and its files

    /// Asks the server for a new list, unless the device has little memory. When the reply or a failure
    /// arrives, missing files are downloaded.
    void requestAdArray(const std::string& deviceId);
    /// Downloads the files of every ad that has none yet. An archive that was of no use waits for a day, or
    /// until the server names another one. An ad that was removed for lack of room waits until the list
    /// changes.
    void startDownloadTask();

    /// Returns the number of ads in the list. Each app is listed twice in a row.
    int getAdMaxNum() const;
    /// Returns the files of an ad, or nullopt if they are not there. Removes them if the ad's scene
    /// is missing.
    std::optional<AdResData> getAdResData(int index);
    /// Returns whether getAdResData() has a result for any ad. Any thread may call it; nothing is changed.
    bool hasAdResData() const;

    /// Returns the icon of an ad, or a record without an index if there is none. Removes the ad's files if
    /// its scene is missing.
    IconCcbiPathData getIconCcbiPath(int index);
    /// Collects the icons of the first thirty apps that have one, for getIconCcbiPathArray().
    void updateIconCcbiPathArray();
    const std::vector<IconCcbiPathData>& getIconCcbiPathArray() const { return iconCcbiPathArray_; }

    // ---- What the player does

    /// What the reports name. An ad that is open keeps it when a new list moves or drops the ad.
    struct App {
        std::string packageName;
        std::string adsId;
    };
    /// Returns the app of an ad, or one without a name if the index is out of range.
    App getApp(int index) const;

    /// Report to the server that the ad was shown.
    void showAd(int index);
    void showAd(const App& app);
    /// Report that the ad was clicked, and open the app's store page.
    void clickAd(int index);
    void clickAd(const App& app);
    /// Is called when the ad was closed.
    virtual void closeAd() {}

    // ---- Identification

    const std::string& getAdPlacementId() const { return placementId_; }
    /// Returns the id that the server gave the ad, or "0" if the index is out of range.
    std::string getAdPlacementIdByMapIndex(int index) const;
    /// Returns the index of the ad that has this id and was at `index`, from where a new list may have moved
    /// it. Returns -1 if it is no longer there.
    int findAd(const std::string& adsId, int index) const;
    /// Returns the ids of all ads, each after a comma, or "0" if there are none.
    std::string getAdPlacementIdSavedAll() const;

    // ---- What is sent to the servers. The first three return scrambled JSON, the last one a query.

    static std::string getRequestAdUrl(const std::string& placementId, const std::string& screen,
                                       const std::string& deviceId);
    static std::string getShowAdUrl(const std::string& placementId, const std::string& deviceId,
                                    const std::string& adsId);
    static std::string getClickAdUrl(const std::string& placementId, const std::string& deviceId,
                                     const std::string& adsId);
    static std::string getClickAdUrl_s2s(const std::string& packageName, const std::string& placementId,
                                         const std::string& deviceId, const std::string& adsId);

private:
    struct Entry : App {
        Entry(const std::string& package, const std::string& id, const std::string& path);
        /// Returns whether the files still have to be downloaded, as far as the list knows.
        bool isPacked() const;

        /// The URL of the archive with the ad's files, or the name of their folder once they are unpacked.
        std::string resource;
        AdFolder folder;
    };

    void onListReply(const std::string& text);
    void takeList(const std::vector<HouseAdReply::App>& apps);
    /// Makes other ads give way to those of a new list. If it differs from the last one, lets those return
    /// that were removed for lack of room.
    void noteOffers(const std::vector<Entry>& entries) const;
    void replaceList(std::vector<Entry> entries);
    void store() const;

    void download(const std::string& url);
    void onDownloaded(const std::string& url, const std::string& archive);
    void onUnpacked(const std::string& url);
    void setUnpacked(const AdFolder& folder);

    /// These return null if there is no such ad.
    const Entry* findEntry(int index) const;
    const Entry* findEntry(const std::string& url) const;
    /// Returns the folder of an ad, or null if its files are not there.
    const AdFolder* findFolder(int index);

    const std::string placementId_;
    std::string deviceId_;
    std::vector<Entry> adDataArray_;
    /// Other threads lock this to read the folders of the list. Only the main thread changes the list, so it
    /// locks this only to replace it.
    mutable std::mutex mutex_;
    std::vector<IconCcbiPathData> iconCcbiPathArray_;
};
