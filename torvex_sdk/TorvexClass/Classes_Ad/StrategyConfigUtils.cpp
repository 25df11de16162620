/*
 * Supplies the price lists and pricing parameters of the ad pools, fetches newer files for them,
 * and counts sessions. A download lands under a temporary name, must match its MD5, then becomes
 * the current archive and is unpacked beside it, all on the disk queue. Lookups put that folder
 * ahead of the package. initConfigFile() must run before the getters for prices and parameters
 * have anything to return. The session number rises at construction and after a long pause.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"

#include <algorithm>
#include <cerrno>
#include <iterator>
#include <utility>

#include "engine/base/Md5.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Unzip.h"
#include "engine/net/Downloader.h"
#include "engine/schedule/TaskPool.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

namespace ad {
namespace {

// Used below both the writable path and the package. File names are appended directly, so the
// slash at the end is needed.
constexpr const char* folderName = "dynamic_ad/";
constexpr const char* archiveName = "rc_config.zip";
// Must not be a prefix of `archiveName`, or removeUnfinishedDownloads() would delete the current
// archive as well. The underscore sees to that.
constexpr const char* downloadPrefix = "rc_config_";
constexpr const char* sessionKey = "ad_strategy_v5_session_num";
constexpr const char* modelVersionKey = "torvex_model_version";
/// A pool has an ad unit for each price, and networks allow some dozens of them. Each load run asks the model
/// about every price.
constexpr size_t mostPrices = 200;
/// Stands for pools that have no settings of their own.
constexpr const char* fallbackPool = "admob";

/// When the player left the game, in seconds since 1970, or 0 while the game is in the foreground.
int64_t lastPause = 0;

std::string writableFolder() {
    return engine::FileUtils::getInstance()->getWritablePath() + folderName;
}

// A pool without settings gets those of the fallback pool for the same show type. The result
// refers into `parameters`, so it must not be kept across dropConfigCache() or another
// initConfigFile().
const Json& poolOf(const Json& parameters, const std::string& poolName, AdShowType showType) {
    const Json& pools = jsonAt(parameters, getAdshowTypeString(showType));
    return jsonAt(pools, pools.contains(poolName) ? poolName : fallbackPool);
}

void storeSession() {
    engine::SettingsStore::getInstance()->setIntegerForKey(sessionKey, StrategyConfigUtils::_sessionNum);
}

std::string maxFloorKey(AdShowType showType) {
    return getAdshowTypeString(showType) + "MaxOutputFloor";
}

/// If the app ends during a download, what it has received stays in the folder.
void removeUnfinishedDownloads() {
    const std::string folder = writableFolder();
    for (const std::string& name : TorvexTool::getInstance()->getFilePathVector(folder))
        if (name.starts_with(downloadPrefix))
            engine::FileUtils::getInstance()->removeFile(folder + name);
}

/// All players get the same address, so its query changes only if the maker has changed it.
std::string nameOf(const std::string& url, const std::string& md5) {
    // With the checksum in the name, a corrected archive at the same address counts as a new one
    // and is not held back by an earlier refusal.
    return url + " " + md5;
}

bool isRefused(const std::string& url, const std::string& md5) {
    return RefusedDownloads::getInstance()->contains(nameOf(url, md5), RefusedDownloads::uploadPause);
}

void refuse(const engine::DownloadTask& download) {
    RefusedDownloads::getInstance()->add(nameOf(download.url, download.identifier));
}

/// Checks a download, and makes it the current archive. Removes it if that fails.
bool install(const engine::DownloadTask& download) {
    // Blocks while it hashes and unpacks, so it belongs on the disk queue.
    const std::string archive = writableFolder() + archiveName;
    const auto* const files = engine::FileUtils::getInstance();
    const bool isRight = engine::md5OfFile(download.targetPath) == download.identifier;
    if (!isRight) {
        torvex::logErrorOnce("The checksum of {} is wrong.", withoutQuery(download.url));
        // Only a wrong checksum is remembered as refused. After a failed rename the same archive
        // may be fetched again.
        refuse(download);
    }
    if (isRight && files->renameFile(download.targetPath, archive))
        return engine::unzipFile(archive, writableFolder());
    files->removeFile(download.targetPath);
    return false;
}

/// Runs `task` where a large archive doesn't hold up the game, and then tells `callback` what it returned.
void runOnDiskThread(const std::function<bool()>& task, const std::function<void(bool)>& callback) {
    // Both lambdas run after this function has returned, so the result lives on the heap and each
    // of them holds a share of it.
    const auto result = std::make_shared<bool>(false);
    engine::TaskPool::getInstance()->enqueue(
        engine::TaskPool::Queue::Disk, [task, result] { *result = task(); },
        [callback, result] { callback(*result); });
}

}  // namespace

StrategyConfigUtils* StrategyConfigUtils::getInstance() {
    static auto* const instance = new StrategyConfigUtils();
    return instance;
}

StrategyConfigUtils::StrategyConfigUtils()
    : dcParameters_(std::make_unique<Json>()), rcParameters_(std::make_unique<Json>()) {
    // A stored 4 makes this session number 5. Nothing is written yet; onPause() does that.
    _sessionNum = engine::SettingsStore::getInstance()->getIntegerForKey(sessionKey) + 1;
    updateModelCurVersion();
}

StrategyConfigUtils::~StrategyConfigUtils() = default;

void StrategyConfigUtils::initConfigFile() {
    Json pools;
    readConfigFile("config_channel_idx.json", &pools);
    for (const auto& [pool, levels] : jsonObject(pools)) {
        std::vector<float> prices;
        for (const auto& [name, price] : jsonObject(levels))
            if (price.is_number())
                prices.push_back(static_cast<float>(jsonDouble(price)));
        // The position in the sorted list becomes the level that getPrice() takes, and the names
        // in the file are dropped. The prices 3, 1.5 and 2 become 1.5, 2, 3, so level 0 is the
        // cheapest and level 1 costs 2.
        std::sort(prices.begin(), prices.end());
        // Exactly 200 prices are still accepted. A pool with more gets no entry, so
        // getPriceVector() falls back for it and getPrice() returns 0. try_emplace() keeps an
        // existing list, so a further call does not replace prices that were read before.
        if (prices.size() <= mostPrices)
            prices_.try_emplace(pool, std::move(prices));
        else
            torvex::logErrorOnce("The ad pool \"{}\" has {} prices, which are more than {}.", pool,
                                 prices.size(), mostPrices);
    }
    // With any other algorithm the model's parameters are not read, and getAlgoRCParas() has
    // nothing from this file to draw on.
    if (AdConfig::_dyPricingAlgorithm == AdConfig::modelPricing)
        readConfigFile("config_rc.json", rcParameters_.get());
    // Rewarded videos never use the model.
    readConfigFile("config_dc.json", dcParameters_.get());
}

// Sets the contents to null but keeps the objects, so the getters can still dereference them.
// References that getAlgoDCParas() returned earlier become invalid. The prices stay.
void StrategyConfigUtils::dropConfigCache() {
    *dcParameters_ = nullptr;
    *rcParameters_ = nullptr;
}

const std::vector<float>& StrategyConfigUtils::getPriceVector(const std::string& poolName) const {
    // Static, because the caller gets a reference that must outlive this call.
    static const std::vector<float> none;
    for (const std::string& name : {poolName, std::string(fallbackPool)})
        if (const auto found = prices_.find(name); found != prices_.end())
            return found->second;
    return none;
}

float StrategyConfigUtils::getPrice(const std::string& poolName, int level) const {
    const auto pool = prices_.find(poolName);
    // Unlike getPriceVector(), this does not turn to the fallback pool. With three prices the
    // levels 0 to 2 are valid, while -1 and 3 give 0. std::ssize() is signed, which keeps the
    // comparison with an int free of conversions to unsigned.
    return pool != prices_.end() && level >= 0 && level < std::ssize(pool->second) ? pool->second[level] : 0;
}

const Json& StrategyConfigUtils::getAlgoDCParas(const std::string& poolName, AdShowType showType) const {
    return poolOf(*dcParameters_, poolName, showType);
}

StrategyConfigUtils::AlgoRCParas StrategyConfigUtils::getAlgoRCParas(const std::string& poolName,
                                                                     AdShowType showType) const {
    const std::string& name = AdWorthUtils::getInstance()->findCountry();
    const Json& countries = poolOf(*rcParameters_, poolName, showType);
    // A country without an entry of its own takes the one named "All".
    const Json& country = jsonAt(countries, countries.contains(name) ? name : "All");
    AlgoRCParas parameters;
    parameters.lowestPrice = static_cast<float>(jsonDouble(country, "ecpm_unset"));
    // Without a number the field keeps the default of AlgoRCParas, whereas the lowest price is
    // assigned in any case.
    if (jsonAt(country, "ecpm_avg").is_number())
        parameters.averageEcpm = static_cast<float>(jsonDouble(country, "ecpm_avg"));
    return parameters;
}

std::string StrategyConfigUtils::getConfigPath(const std::string& name) const {
    const std::vector<std::string> paths = getConfigPaths(name);
    return paths.empty() ? "" : paths.front();
}

std::vector<std::string> StrategyConfigUtils::getConfigPaths(const std::string& name) const {
    const auto* const files = engine::FileUtils::getInstance();
    const std::string packaged = folderName + name;
    std::vector<std::string> paths;
    // A hot update can replace the packaged file, too.
    for (const std::string& path :
         {writableFolder() + name, packaged, std::string(engine::FileUtils::packagePrefix) + packaged})
        if (files->isFileExist(path))
            paths.push_back(files->fullPathForFilename(path));
    return paths;
}

bool StrategyConfigUtils::readConfigFile(const std::string& name, Json* content) const {
    std::vector<std::string> paths = getConfigPaths(name);
    // Even if no copy exists, the reader gets the packaged path, so a missing file is handled
    // there like one that cannot be read.
    if (paths.empty())
        paths.push_back(folderName + name);
    return readFirstSettingsFile(paths, content);
}

bool StrategyConfigUtils::isAlgoRCAvailable() const {
    constexpr const char* modelFiles[] = {"config_rc.json", "xgb_banner_admob.txt", "xgb_inter_admob.txt",
                                          "xgb_inter_unity.txt", "xgb_inter_ironsource.txt"};
    // One missing file is enough for false, as the model needs its parameters and all its trees.
    // Only existence is checked, and each file may come from a different place.
    return std::all_of(std::begin(modelFiles), std::end(modelFiles),
                       [this](const char* name) { return !getConfigPath(name).empty(); });
}

bool StrategyConfigUtils::isDownLoadConfigExisting(const std::string& md5) {
    const std::string archive = writableFolder() + archiveName;
    // Does more than ask: if the checksum matches, it unpacks the archive again, which also
    // restores files that were lost. Both parts block.
    return engine::md5OfFile(archive) == md5 && engine::unzipFile(archive, writableFolder());
}

void StrategyConfigUtils::startDownloadRCConfigFile(const std::string& url, const std::string& md5,
                                                    const std::function<void(bool)>& callback) {
    // In this case the callback runs before the function returns, otherwise only after work on the
    // disk queue. Callers must cope with both.
    if (url.empty() || md5.empty() || isRefused(url, md5)) {
        callback(false);
        return;
    }
    runOnDiskThread([md5] { return engine::md5OfFile(writableFolder() + archiveName) == md5; },
                    [this, url, md5, callback](bool isThere) {
                        // If it cannot be unpacked, the same archive would not help.
                        if (isThere)
                            runOnDiskThread([md5] { return isDownLoadConfigExisting(md5); }, callback);
                        else
                            download(url, md5, callback);
                    });
}

void StrategyConfigUtils::download(const std::string& url, const std::string& md5,
                                   const std::function<void(bool)>& callback) {
    const std::string folder = writableFolder();
    engine::FileUtils::getInstance()->createDirectory(folder);

    // Replaces the downloader of an earlier call before the leftovers are removed, so that it does
    // not outlive its target file.
    downloader_ = std::make_unique<engine::Downloader>();
    removeUnfinishedDownloads();
    downloader_->onSuccess = [callback](const engine::DownloadTask& task) {
        // Captures the task by value, because the reference ends with this handler while install()
        // runs later.
        runOnDiskThread([task] { return install(task); }, callback);
    };
    downloader_->onError = [callback](const engine::DownloadTask& task, int, int reason,
                                      const std::string& text) {
        torvex::logErrorOnce("{} cannot be downloaded: {}", withoutQuery(task.url), text);
        // A file that is too large will be so next time, too, so it is refused. Other errors, such
        // as a lost connection, may pass and leave the way open for another try.
        if (reason == EFBIG)
            refuse(task);
        callback(false);
    };
    const std::string seconds = std::to_string(TorvexTool::getInstance()->getCurTimeSec());
    const std::string target = folder + downloadPrefix + seconds + ".zip";
    // The identifier carries the expected checksum to install() and refuse(), which have only the
    // task to go by.
    downloader_->add({.url = url, .targetPath = target, .identifier = md5});
}

int StrategyConfigUtils::getModelConfigVersion() const {
    // The Java side keeps the number, also when the files are gone.
    const bool isDownloaded = engine::FileUtils::getInstance()->isFileExist(writableFolder() + archiveName);
    // The stored number counts only while the archive is there. A stored 7 gives 7 with the
    // archive, but without it, or with a stored 0, the version from the app's configuration
    // applies.
    const int stored = isDownloaded ? TorvexPlatform::getIntForKey(modelVersionKey, 0) : 0;
    return stored != 0 ? stored
                       : static_cast<int>(
                             TorvexAppConfig::getInstance()->getConfigLongValue("DyPricing", "model_ver"));
}

void StrategyConfigUtils::setModelConfigVersion(int version) {
    TorvexPlatform::setIntForKey(modelVersionKey, version);
}

void StrategyConfigUtils::updateMaxFloor(AdShowType showType, int level) {
    // The stored level only rises: after 3, a 5 is stored and a 4 is ignored. Without a stored
    // value the maximum is 0.
    if (level > getMaxFloor(showType))
        TorvexPlatform::setIntForKey(maxFloorKey(showType), level);
}

int StrategyConfigUtils::getMaxFloor(AdShowType showType) const {
    return TorvexPlatform::getIntForKey(maxFloorKey(showType), 0);
}

bool StrategyConfigUtils::isUserAllowATT() {
    return TorvexPlatform::isIOSUserAllowATT();
}

void StrategyConfigUtils::onPause() {
    // The number must have been read before it is stored.
    getInstance();
    lastPause = TorvexTool::getInstance()->getCurTimeSec();
    storeSession();
}

void StrategyConfigUtils::onResume() {
    constexpr int64_t sessionGap = 1800;
    // Resetting the time makes a second resume without a pause in between return early, so one
    // absence cannot count twice.
    const int64_t pause = std::exchange(lastPause, 0);
    // A player who left at second 1000 is in the same session at 2799 and in a new one from 2800
    // on. If the clock was set back, the difference is negative and the session goes on.
    if (pause == 0 || TorvexTool::getInstance()->getCurTimeSec() - pause < sessionGap)
        return;
    _isNewSession = true;
    _sessionNum++;
    // Stored at once, so the new number is kept even if the app ends without another pause.
    storeSession();
}

}  // namespace ad
