#pragma once

#include <optional>
#include <string>

#include "torvex_sdk/TorvexClass/TorvexAd/AdResData.h"
#include "torvex_sdk/TorvexClass/TorvexAd/IconCcbiPathData.h"

/// The folder with the unpacked files of one house ad. Its name comes from the server, so it lies in a folder
/// that holds nothing but ads. Any thread may use it.
class AdFolder {
public:
    /// The files of an ad's icon have this in their names.
    static constexpr const char* iconMark = "_adIcon";

    AdFolder() = default;
    /// `resource` is either the URL of the ad's archive, whose query does not count, or the name of the
    /// folder.
    explicit AdFolder(const std::string& resource);

    /// Moves the ads that an earlier version of the app has left among the game's files to the folder for
    /// ads. Whatever is left when this is cut short moves at the next call.
    static void moveOldAds();

    /// Returns the file to download the archive of an ad to. Its folder is created.
    static std::string makeArchivePath(const std::string& url);

    const std::string& getName() const { return name_; }
    /// Returns false if the name cannot be used for a folder. All other operations then find nothing.
    bool isValid() const;
    bool exists() const;

    /// Unpacks a downloaded archive, which must hold a folder of this name with a house ad, and deletes it.
    /// An ad that is too large to be shown is refused, and files that no ad needs are left out, as is an icon
    /// that is too large. The folder appears at once with all its files, or, after a failure, not at all.
    /// Returns "" if the ad is there, and otherwise the reason.
    std::string unpack(const std::string& archivePath) const;

    /// Notes that the server offers the ad. If all ads together take more than 300 MB, those go first that
    /// were neither offered nor unpacked for the longest time.
    void noteOffer() const;
    /// Returns whether the ad has gone for that reason.
    bool hadNoRoom() const;
    /// Forgets that.
    void letReturn() const;

    /// Returns whether the ad can be shown full-screen. Without this its files are not there yet.
    bool hasScene() const;
    /// Returns the files of the ad except for those of its icon, or nullopt if it has no scene.
    std::optional<AdResData> findFiles() const;
    /// Returns the ad's icon, with `index` in the record, or a record without an index if the icon or the
    /// ad's scene is missing.
    IconCcbiPathData findIcon(int index) const;

    /// Removes the folder with all that it holds.
    void remove() const;

private:
    std::string name_;
    std::string path_;
};
