#include "torvex_sdk/TorvexClass/TorvexAd/AdFolder.h"

#include <fmt/format.h>
#include <strings.h>

#include <algorithm>
#include <filesystem>
#include <string_view>

#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/files/PropertyList.h"
#include "engine/texture/Image.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/net/ArrivedFiles.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* sceneName = "OrvInterstitialAd.ccbi";
/// The pictures of the sheets have this in their names.
constexpr const char* sheetPicture = "orvAdPng";
constexpr const char* archiveFolder = "houseAdArchives/";

/// All kinds of files that an ad is made of: scenes, sheets, pictures, sounds and fonts.
constexpr const char* adSuffixes[] = {"ccbi", "plist", "png", "jpg", "jpeg", "webp",
                                      "mp3",  "ogg",   "wav", "fnt", "ttf",  "otf"};

// What one ad may hold, because all of it is loaded when the ad opens. Two pictures of 2048 x 2048 fit beside
// one that fills the screen of a tablet.
constexpr int mostFiles = 500;
constexpr int64_t mostBytes = 16 << 20;
constexpr int64_t mostPixels = 16 << 20;
/// The sheets of the whole game take a tenth of this. Each megabyte takes a phone half a second to read.
constexpr size_t mostSheetBytes = 1 << 20;
/// The icon is loaded without the ad, with up to thirty others. None is shown as large as this, and its sheet
/// has a frame or two.
constexpr int64_t mostIconSheetBytes = 64 << 10;
constexpr int64_t mostIconPixels = 1 << 20;
/// What all ads together may take on the device.
constexpr int64_t mostBytesOfAllAds = 300 << 20;

const engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

const TorvexTool& tool() {
    return *TorvexTool::getInstance();
}

bool contains(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

bool isAdFile(const std::string& path) {
    const std::string suffix = tool().getSuffix(tool().getFileNameForPath(path));
    return std::any_of(std::begin(adSuffixes), std::end(adSuffixes),
                       [&suffix](const char* known) { return strcasecmp(suffix.c_str(), known) == 0; });
}

/// Returns the names of the ads whose folders lie in this one.
std::vector<std::string> listAds(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    fs::directory_iterator entry(folder, error);
    for (; !error && entry != fs::directory_iterator(); entry.increment(error))
        if (files().isRegularFile(entry->path() / sceneName))
            names.push_back(entry->path().filename());
    return names;
}

/// Returns the folder that holds the folders of all ads, and the marks of those that were removed.
std::string homeFolder() {
    return files().getInsyncPath() + "houseAds/";
}

/// Removes all files that no ad is made of. While an ad is open its folder leads the search path, so they
/// would replace the game's own files of the same names. Returns why the rest cannot be used for an ad whose
/// icon has so many pixels, or "".
std::string keepAdFiles(const std::string& folder, int64_t iconPixels) {
    int fileCount = 0;
    int64_t byteCount = 0;
    ArrivedFiles arrived({.pixels = mostPixels + iconPixels, .sheetBytes = mostSheetBytes});
    for (const std::string& path : ArrivedFiles::listFiles(folder)) {
        if (!isAdFile(path)) {
            files().removeFile(path);
            continue;
        }
        fileCount += 1;
        byteCount += files().getFileSize(path);
        if (fileCount > mostFiles || byteCount > mostBytes)
            return "its files are too large or too many";
        if (std::string fault = arrived.findFault(path); !fault.empty())
            return fault;
    }
    return {};
}

/// Returns how many pixels the picture of an icon has. `icon` is the path of its files without ".plist".
int64_t countIconPixels(const std::string& icon) {
    const std::string sheet = icon + ".plist";
    const engine::ValueMap content = files().getValueMapFromFile(sheet);
    const std::string named =
        engine::entryOf(engine::entryOf(content, "metadata").asValueMap(), "textureFileName").asString();
    const std::string picture =
        named.empty() ? icon + ".png" : files().fullPathFromRelativeFile(named, sheet);
    const std::vector<uint8_t> bytes = files().getDataFromFile(picture);
    const engine::Size size = engine::Image::readSize(bytes.data(), bytes.size());
    return static_cast<int64_t>(size.width * size.height);
}

/// Returns why this unpacked folder is no house ad, or "". Removes the files that no ad needs, and an icon
/// that is too large.
std::string findFault(const std::string& folder, const std::string& name) {
    if (!files().isRegularFile(folder + "/" + sceneName))
        return fmt::format("it has no file \"{}/{}\"", name, sceneName);
    const std::string icon = folder + "/" + name + AdFolder::iconMark;
    int64_t iconPixels = countIconPixels(icon);
    if (iconPixels > mostIconPixels || files().getFileSize(icon + ".plist") > mostIconSheetBytes) {
        torvex::sdkLog().error("The house ad {} has no icon, because that is too large", name);
        for (const std::string& path : ArrivedFiles::listFiles(folder))
            if (contains(tool().getFileNameForPath(path), AdFolder::iconMark))
                files().removeFile(path);
        iconPixels = 0;
    }
    return keepAdFiles(folder, iconPixels);
}

/// Returns the file that is there once an ad was removed for lack of room.
std::string markOfRemoval(const std::string& name) {
    return homeFolder() + "removed/" + name;
}

/// While an ad is open, its folder is on the search path.
bool isOpen(const std::string& name) {
    const std::vector<std::string> paths = files().getSearchPaths();
    return std::find(paths.begin(), paths.end(), homeFolder() + name + "/") != paths.end();
}

/// Removes the ads that have not been offered for the longest time if all together take too much room.
/// Nothing else removes ads that are no longer offered.
void makeRoom() {
    std::vector<std::pair<fs::file_time_type, std::string>> ads;
    for (const std::string& name : listAds(homeFolder())) {
        std::error_code unreadable;
        const fs::file_time_type time = fs::last_write_time(homeFolder() + name, unreadable);
        // If the clock was set back, the ad has not been offered since.
        const bool isFuture = time > fs::file_time_type::clock::now();
        ads.emplace_back(isFuture ? fs::file_time_type::min() : time, name);
    }
    std::sort(ads.rbegin(), ads.rend());
    int64_t bytes = 0;
    for (const auto& [time, name] : ads) {
        for (const std::string& path : ArrivedFiles::listFiles(homeFolder() + name))
            bytes += files().getFileSize(path);
        if (bytes <= mostBytesOfAllAds || isOpen(name))
            continue;
        files().createDirectory(markOfRemoval(""));
        files().writeStringToFile("", markOfRemoval(name));
        AdFolder(name).remove();
    }
}

}  // namespace

AdFolder::AdFolder(const std::string& resource)
    : name_(tool().isPath(resource)
                ? tool().getFileNameNoSuffix(tool().getFileNameForPath(withoutQuery(resource)))
                : resource),
      path_(homeFolder() + name_) {}

void AdFolder::moveOldAds() {
    const std::string oldHome = files().getInsyncPath();
    for (const std::string& name : listAds(oldHome)) {
        files().createDirectory(homeFolder());
        if (AdFolder(name).hasScene())
            files().removeDirectory(oldHome + name);
        else
            files().renameFile(oldHome + name, homeFolder() + name);
    }
}

std::string AdFolder::makeArchivePath(const std::string& url) {
    const std::string folder = files().getInsyncPath() + archiveFolder;
    // An earlier run was killed before it could use or remove what is there.
    [[maybe_unused]] static const bool isEmptied = files().removeDirectory(folder);
    files().createDirectory(folder);
    return folder + tool().getMD5(withoutQuery(url)) + ".zip";
}

bool AdFolder::isValid() const {
    return !name_.empty() && name_ != "." && name_ != ".." && !contains(name_, std::string_view("\0", 1));
}

bool AdFolder::exists() const {
    return isValid() && files().isDirectoryExist(path_);
}

std::string AdFolder::unpack(const std::string& archivePath) const {
    if (!isValid())
        return "its name is none for a folder";
    // The archive may hold anything, so it is unpacked in a folder of its own and only the expected part is
    // taken from there.
    const std::string workFolder = archivePath + ".unpacked/";
    const std::string archive = workFolder + std::string(engine::lastPathComponent(archivePath));
    files().removeDirectory(workFolder);
    files().createDirectory(workFolder);
    const std::string unpacked = workFolder + name_;
    const bool isUnpacked =
        files().renameFile(archivePath, archive) && tool().unCompress(archive.c_str(), "");
    std::string fault = isUnpacked ? findFault(unpacked, name_) : "the archive cannot be unpacked";
    // Another download may have brought the ad meanwhile.
    if (fault.empty() && !hasScene()) {
        remove();
        files().createDirectory(homeFolder());
        if (!files().renameFile(unpacked, path_))
            fault = "it cannot be stored";
        letReturn();
        makeRoom();
    }
    files().removeDirectory(workFolder);
    return hasScene() ? std::string() : fault;
}

void AdFolder::noteOffer() const {
    std::error_code missing;
    if (exists())
        fs::last_write_time(path_, fs::file_time_type::clock::now(), missing);
}

bool AdFolder::hadNoRoom() const {
    return isValid() && files().isRegularFile(markOfRemoval(name_));
}

void AdFolder::letReturn() const {
    if (isValid())
        files().removeFile(markOfRemoval(name_));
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
        if (contains(file, iconMark))
            continue;
        const std::string suffix = tool().getSuffix(file);
        if (suffix == "jpg")
            result.jpgs.push_back(file);
        else if (suffix == "mp3")
            result.mp3s.push_back(file);
        else if (suffix == "plist")
            result.plists.push_back(file);
        else if (suffix == "png")
            (contains(file, sheetPicture) ? result.sheetPngs : result.pngs).push_back(file);
    }
    return result;
}

IconCcbiPathData AdFolder::findIcon(int index) const {
    const std::string icon = path_ + "/" + name_ + iconMark;
    IconCcbiPathData result{icon + ".plist", icon + ".ccbi", index};
    const bool isComplete =
        hasScene() && files().isFileExist(result.plistPath) && files().isFileExist(result.ccbiPath);
    return isComplete ? result : IconCcbiPathData();
}

void AdFolder::remove() const {
    if (!exists())
        return;
    // If the app is killed meanwhile, no half ad stays in place.
    const std::string removed = files().getInsyncPath() + archiveFolder + name_ + ".removed";
    files().createDirectory(files().getInsyncPath() + archiveFolder);
    files().renameFile(path_, removed);
    files().removeDirectory(removed);
}
