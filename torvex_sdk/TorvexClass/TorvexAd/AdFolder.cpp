#include "torvex_sdk/TorvexClass/TorvexAd/AdFolder.h"

#include <algorithm>
#include <filesystem>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"

namespace {

constexpr const char* sceneName = "OrvInterstitialAd.ccbi";
constexpr const char* iconSuffix = "_adIcon";
/// Pictures with this in their name are used by nobody who asks for the ad's files.
constexpr const char* unlistedPicture = "orvAdPng";
constexpr const char* archiveFolder = "houseAdArchives/";

const engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

const TorvexTool& tool() {
    return *TorvexTool::getInstance();
}

bool contains(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

}  // namespace

AdFolder::AdFolder(const std::string& resource)
    : name_(tool().isPath(resource) ? tool().getFileNameNoSuffix(tool().getFileNameForPath(resource))
                                    : resource),
      path_(files().getInsyncPath() + name_) {}

std::string AdFolder::makeArchivePath(const std::string& url) {
    const std::string folder = files().getInsyncPath() + archiveFolder;
    files().createDirectory(folder);
    return folder + tool().getMD5(url) + ".zip";
}

bool AdFolder::isValid() const {
    return !name_.empty() && name_ != "." && name_ != ".." && !contains(name_, std::string_view("\0", 1));
}

bool AdFolder::exists() const {
    return isValid() && files().isDirectoryExist(path_);
}

bool AdFolder::unpack(const std::string& archivePath) const {
    if (!isValid())
        return false;
    // The archive may hold anything, so it is unpacked in a folder of its own and only the expected part is
    // taken from there.
    const std::string workFolder = archivePath + ".unpacked/";
    const std::string archive = workFolder + std::string(engine::lastPathComponent(archivePath));
    files().removeDirectory(workFolder);
    files().createDirectory(workFolder);
    const std::string unpacked = workFolder + name_;
    if (files().renameFile(archivePath, archive) && tool().unCompress(archive.c_str(), "") &&
        isOfHouseAd(unpacked))
        files().renameFile(unpacked, path_);
    files().removeDirectory(workFolder);
    return exists();
}

bool AdFolder::hasScene() const {
    return isValid() && files().isRegularFile(path_ + "/" + sceneName);
}

std::optional<AdResData> AdFolder::findFiles() const {
    if (!hasScene())
        return std::nullopt;
    AdResData result;
    result.folder = path_;
    for (const std::string& file : tool().getFilePathVector(path_)) {
        if (contains(file, iconSuffix))
            continue;
        const std::string suffix = tool().getSuffix(file);
        if (suffix == "jpg")
            result.jpgs.push_back(file);
        else if (suffix == "mp3")
            result.mp3s.push_back(file);
        else if (suffix == "plist")
            result.plists.push_back(file);
        else if (suffix == "png" && !contains(file, unlistedPicture))
            result.pngs.push_back(file);
    }
    return result;
}

IconCcbiPathData AdFolder::findIcon(int index) const {
    const std::string icon = path_ + "/" + name_ + iconSuffix;
    IconCcbiPathData result{icon + ".plist", icon + ".ccbi", index};
    const bool isComplete =
        hasScene() && files().isFileExist(result.plistPath) && files().isFileExist(result.ccbiPath);
    return isComplete ? result : IconCcbiPathData();
}

void AdFolder::remove() const {
    if (!exists())
        return;
    if (isOfHouseAd(path_))
        files().removeDirectory(path_);
    else
        engine::log("house ads: the folder %s belongs to something else", name_.c_str());
}

bool AdFolder::isOfHouseAd(const std::string& folder) const {
    std::error_code error;
    if (std::filesystem::is_empty(folder, error))
        return true;
    const std::vector<std::string> names = tool().getFilePathVector(folder);
    return std::any_of(names.begin(), names.end(), [this](const std::string& file) {
        return file == sceneName || file.starts_with(name_ + iconSuffix);
    });
}
