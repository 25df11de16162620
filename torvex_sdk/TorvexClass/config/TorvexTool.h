#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/config/TorvexTime.h"

namespace engine {
class Node;
}

/// The SDK's utilities. Main thread only, except where noted.
class TorvexTool {
public:
    /// Returns the utilities, which are created on first use and never destroyed. The first use seeds the
    /// random generators, C's rand() among them.
    static TorvexTool* getInstance();
    virtual ~TorvexTool() = default;

    // ---- Payloads. Any thread may call these.

    /// Reverses encrypt(). Returns "" if the text is not in that form.
    virtual std::string decrypt(const std::string& text) const;
    /// Returns the text, up to its first NUL, in the scrambled form in which the servers expect it and lists
    /// are stored. There is no key, so it keeps nothing secret.
    virtual std::string encrypt(const std::string& text) const;
    /// Reverses compress(). Returns "" if the text is not in that form.
    virtual std::string decompress(const std::string& text) const;
    /// Returns the text compressed and encoded for a URL.
    virtual std::string compress(const std::string& text) const;
    /// Returns the MD5 digest as 32 lower-case hexadecimal digits, or "" for an empty text.
    std::string getMD5(const std::string& text) const;

    // ---- Archives. Any thread may call these.

    /// Unpacks a zip archive into the folder that it is in, replacing existing files, and deletes it. Returns
    /// false if any part of that fails; files that were unpacked before then stay. The password is used only
    /// if it is not empty.
    bool unCompress(const char* zipPath, const std::string& password) const;
    /// Copies the asset `assetName` to `localPath` unless there is a file already, and unpacks it there with
    /// unCompress(). Without `localPath` the archive goes to the writable folder under its own name.
    bool loadZIP(const std::string& localPath, const std::string& assetName,
                 const std::string& password) const;
    bool loadZIP(const std::string& assetName, const std::string& password) const;

    // ---- Random values

    /// Return a random number from `min` to `max`, or `min` if `max` is lower. randomInt() and randomFloat()
    /// take it from C's rand(), randomIntEx() from the tool's own generator.
    int randomInt(int min, int max) const;
    int randomIntEx(int min, int max) const;
    float randomFloat(float min, float max) const;
    /// Returns `length` random lower-case letters and digits. Any thread may call this.
    std::string randomString(int length) const;
    /// Returns `count` different numbers from `min` to `max` in random order. If there are not as many, zeros
    /// follow.
    std::vector<int> randomIntVector(int min, int max, int count) const;

    // ---- Values of A/B tests. Each is drawn once, and then kept under `key` for as long as the app is
    //      installed.

    /// Returns the stored value. If that is not in `values`, draws one of them. Returns 0 if there are none.
    int getABTestRandomValue(const std::string& key, const std::set<int>& values) const;
    /// Returns the stored value. If that is not from `start` to `end`, draws one that is. The range must not
    /// include 0.
    int getABTestRandomInt(const std::string& key, int start, int end) const;
    /// Return the stored value, or 0 if there is none. They draw only while the app runs for the first time.
    int getABTestForFirstLaunchRandom(const std::string& key, int min, int max) const;
    int getABTestForFirstLaunchRandom(const std::string& key, const std::set<int>& values) const;
    int getABCTestForFirstLaunchRandom(const std::string& key, const int* values, int count) const;

    // ---- Time. The device's clock tells it, except where noted.

    /// Returns the seconds since 1970. Any thread may call this.
    int64_t getCurTimeSec() const;
    /// Returns the same as TorvexTime tells it, which does not follow changes of the device's clock. Any
    /// thread may call this.
    int64_t getCalibrateTimestamp() const;

    /// Return the whole seconds or minutes since the game was first launched.
    int getIntervalSecForFirstLaunch() const;
    int getIntervalMinForFirstLaunch() const;
    /// Returns 1 in the first 24 hours after the first launch, 2 in the next, and so on.
    int getIntervalDayForFirstLaunch() const;
    /// Return how many UTC midnights lie between the first launch and now, or `time` in seconds since 1970.
    int getIntervalDayForFirstLaunchUTC() const;
    int getIntervalDayForFirstLaunchUTC(int64_t time) const;
    /// Returns how many UTC midnights have passed since the app was installed.
    int getIntervalDayForInstall() const;

    /// Start, stop and read a named stopwatch, which reads 0 unless it is running. Those with "Msec" count
    /// the milliseconds of processor time that the game has used, the others seconds, also those in which the
    /// phone sleeps. Setting the device's clock changes neither. A name must be used for only one of the two.
    void setStartTime(const std::string& name);
    void resetStartTime(const std::string& name);
    int getIntervalTimeForStart(const std::string& name) const;
    void setStartTimeMsec(const std::string& name);
    int getIntervalTimeMsecForStart(const std::string& name) const;

    // ---- File names

    /// Returns whether the text contains a slash or backslash.
    bool isPath(const std::string& text) const;
    /// Returns what follows the last slash or backslash, or the whole path if it has none.
    std::string getFileNameForPath(const std::string& path) const;
    /// Return what precedes or follows the last dot, or the whole name if it has none.
    std::string getFileNameNoSuffix(const std::string& name) const;
    std::string getSuffix(const std::string& name) const;
    /// Returns the names of the files directly in `folder`, without its subfolders. Any thread may call this.
    std::vector<std::string> getFilePathVector(const std::string& folder) const;

    // ---- Device

    /// Returns the code of the device's language, such as "zh".
    std::string getCurrentLanguageCode() const;
    /// Returns false if the device reports so little free memory that showing an ad could end the game.
    bool isMemorySafe() const;
    /// Opens the maker's web page in the browser. Does nothing if "app.txt" names none.
    void openTorvexCpiUrl() const;

    /// Switches the SDK's diagnostic log, which is off at first. Any thread may call these.
    static void SetLogMode(bool on);
    static bool IsLogMode();

    // ---- Nodes

    /// Keeps touches from reaching what is below `node`, for as long as the node exists.
    void swallowTouches(engine::Node* node) const;
    /// Makes `node` smaller on a view that is lower than the design's.
    void smartScaleHeightNoContentSize(engine::Node* node) const;

private:
    TorvexTool();
    int timeSinceStart(const std::string& name, int now) const;

    /// The start of each stopwatch, or 0 if it is not running.
    std::map<std::string, int> startTimes_;
};
