#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace engine {
class Downloader;
}

namespace ad {

/// What the algorithms of the Dynamic load strategy read from files: the price levels of each ad pool, their
/// parameters and their models. The files are in the folder "dynamic_ad", and a downloaded archive can
/// replace them. It also counts the sessions of play. Main thread only, except where noted.
class StrategyConfigUtils {
public:
    static StrategyConfigUtils* getInstance();

    // ---- Parameters

    /// Reads the files that the chosen algorithm needs.
    void initConfigFile();
    /// Drops the parameters once all algorithms have been made. The price levels stay.
    void dropConfigCache();

    /// Returns the prices of a pool's levels in ascending order, or those of the pool "admob" if it has none.
    /// Any thread may call this after initConfigFile().
    const std::vector<float>& getPriceVector(const std::string& poolName) const;
    /// Returns the parameters of AlgoDataCollection, or null. They live until dropConfigCache().
    const nlohmann::json& getAlgoDCParas(const std::string& poolName, AdShowType showType) const;

    struct AlgoRCParas {
        float lowestPrice = 0;
        float averageEcpm = 1526.0057f;
    };
    AlgoRCParas getAlgoRCParas(const std::string& poolName, AdShowType showType) const;

    // ---- Files

    /// Returns the full path of a file in the folder, or "" if it does not exist. Any thread may call this.
    std::string getConfigPath(const std::string& name) const;
    /// Returns the full paths of all files with this name: the downloaded one, and then the one that the app
    /// brings, which counts if the first is damaged. Any thread may call this.
    std::vector<std::string> getConfigPaths(const std::string& name) const;
    /// Reads the first of them that can be used, as readFirstSettingsFile() does.
    bool readConfigFile(const std::string& name, nlohmann::json* content) const;
    /// Returns whether the model and its parameters are there.
    bool isAlgoRCAvailable() const;
    /// Returns whether the archive with this MD5 digest was downloaded before. If so, unpacks it again. Any
    /// thread may call this.
    static bool isDownLoadConfigExisting(const std::string& md5);
    /// Downloads the archive with this MD5 digest, unless it is there already, and unpacks it into the
    /// folder. `callback` is told whether that worked. A new download cancels one that is still running. An
    /// archive that was too large or another one waits for an hour and then for days, or until its address or
    /// digest changes.
    void startDownloadRCConfigFile(const std::string& url, const std::string& md5,
                                   const std::function<void(bool)>& callback);

    // ---- The version of the model: the one that is installed, and the one that this run uses

    int getModelConfigVersion() const;
    void setModelConfigVersion(int version);
    int getModelCurVersion() const { return modelVersion_; }
    void updateModelCurVersion() { modelVersion_ = getModelConfigVersion(); }

    // ---- The highest price level that was tried for a show type, over all runs

    void updateMaxFloor(AdShowType showType, int level);
    int getMaxFloor(AdShowType showType) const;

    // ---- Sessions

    /// Must be called when the player leaves the game and returns. A new session begins after half an hour.
    static void onPause();
    static void onResume();

    /// The number of this session, counted over all runs. Any thread may read it.
    static inline std::atomic<int> _sessionNum = 0;
    /// Whether a return to the game has begun a new session in this run.
    static inline bool _isNewSession = false;

    // ---- Any thread may call these after initConfigFile().

    /// Returns the price of a pool's level, or 0 if there is no such pool or level.
    float getPrice(const std::string& poolName, int level) const;
    /// Returns whether the player allows tracking. Android does not ask that.
    static bool isUserAllowATT();

private:
    StrategyConfigUtils();
    ~StrategyConfigUtils();

    void download(const std::string& url, const std::string& md5, const std::function<void(bool)>& callback);

    std::map<std::string, std::vector<float>> prices_;
    const std::unique_ptr<nlohmann::json> dcParameters_;
    const std::unique_ptr<nlohmann::json> rcParameters_;
    int modelVersion_ = 0;
    std::unique_ptr<engine::Downloader> downloader_;
};

}  // namespace ad
