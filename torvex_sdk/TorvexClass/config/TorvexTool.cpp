/*
 * Bundles helpers that the rest of the SDK calls through one shared instance: text scrambling and
 * hashing, unpacking of archives, random numbers, stored test groups, intervals of time and the
 * splitting of paths. Random numbers come from std::rand, which is shared with the whole process,
 * or from private generators. The test group methods store what they draw under the caller's key
 * and return it in later calls, with 0 standing for no group. The stopwatch methods share one map
 * of start times, where 0 means stopped.
 */
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <mutex>
#include <numeric>
#include <random>
#include <string_view>

#include "engine/app/Application.h"
#include "engine/app/Director.h"
#include "engine/base/Md5.h"
#include "engine/base/Strings.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Unzip.h"
#include "engine/scene/Node.h"
#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

using engine::FileUtils;

namespace {

// The callers go on after the assertion, so each also has a result for a bad range.
constexpr const char* badRange = "----------ERROR:随机值范围不对";

constexpr int secondsPerMinute = 60;
constexpr int minutesPerDay = 24 * 60;

// Atomic, so that one thread can switch logging while others read the switch.
std::atomic<bool> isLogging = false;

/// The tool's own generator, which any thread may use.
class Generator {
public:
    /// Returns a number from 1 to 2147483646.
    uint64_t next() {
        // Each draw changes the generator's state, so two threads must not draw at the same time.
        const std::lock_guard lock(mutex_);
        return generator_();
    }

private:
    /// Mixes what differs from run to run: where things are in memory, and the time.
    static uint32_t makeSeed() {
        // Allocated only for its address; the value in it is never used.
        const auto block = std::make_unique<int>();
        const auto addressOf = [](const void* object) { return reinterpret_cast<intptr_t>(object); };
        return static_cast<uint32_t>(
            std::abs(addressOf(block.get()) - addressOf(engine::Director::getInstance()) -
                     addressOf(FileUtils::getInstance()) - addressOf(engine::SettingsStore::getInstance()) -
                     engine::wallMilliseconds()));
    }

    std::mutex mutex_;
    std::minstd_rand generator_{makeSeed()};
};

Generator& generator() {
    // Never deleted, so it can still be used while the program's static objects are being
    // destroyed.
    static auto* const instance = new Generator();
    return *instance;
}

// Restarts std::rand for the whole process, and so the sequence behind randomInt() and
// randomFloat().
void seedRand() {
    std::srand(static_cast<unsigned>(engine::wallTime()));
}

/// Returns a new generator that no other one repeats.
std::mt19937 makeFreshGenerator() {
    // The time remains if the device cannot be read.
    auto seed = static_cast<uint32_t>(engine::wallMilliseconds());
    std::ifstream("/dev/urandom", std::ios::binary).read(reinterpret_cast<char*>(&seed), sizeof seed);
    return std::mt19937(seed);
}

/// Returns one element of a set that must not be empty.
int drawFrom(const std::set<int>& values) {
    std::mt19937 random = makeFreshGenerator();
    // An empty set would make size() - 1 wrap around to a huge index, so the callers return 0
    // before they get here.
    std::uniform_int_distribution<size_t> indexes(0, values.size() - 1);
    return *std::next(values.begin(), static_cast<std::ptrdiff_t>(indexes(random)));
}

/// Returns what `draw` draws in the app's first run, and stores it for all later ones.
template <typename Draw>
int firstLaunchValue(const std::string& key, const Draw& draw) {
    const int stored = TorvexPlatform::getIntForKey(key, 0);
    // A player who is past the first run and has nothing stored gets 0, and so stays out of a test
    // that was added later. A drawn 0 looks like nothing stored and is drawn again during the
    // first run, so useful values differ from 0.
    if (stored != 0 || !TorvexFile::getInstance()->isFirstLaunchGame())
        return stored;
    const int value = draw();
    TorvexPlatform::setIntForKey(key, value);
    return value;
}

// Both the start and the end of a millisecond stopwatch are read here, so that their difference
// comes from one clock.
int processorMilliseconds() {
    return static_cast<int>(engine::processorMicroseconds() / 1000);
}

}  // namespace

TorvexTool* TorvexTool::getInstance() {
    static auto* const instance = new TorvexTool();
    return instance;
}

// randomInt() needs an instance, so std::rand has been seeded by the time it first draws.
TorvexTool::TorvexTool() {
    seedRand();
}

std::string TorvexTool::decrypt(const std::string& text) const {
    return unscramblePayload(text);
}

std::string TorvexTool::encrypt(const std::string& text) const {
    // Each call of the function yields one new character from the private generator. The string
    // has length 1, so front() is valid.
    return scramblePayload(text, [] { return getInstance()->randomString(1).front(); });
}

std::string TorvexTool::decompress(const std::string& text) const {
    return decompressPayload(text);
}

std::string TorvexTool::compress(const std::string& text) const {
    return compressPayload(text);
}

std::string TorvexTool::getMD5(const std::string& text) const {
    // An empty text gives "" and not the digest of zero bytes.
    return text.empty() ? std::string() : engine::md5(text.data(), text.size());
}

bool TorvexTool::unCompress(const char* zipPath, const std::string& password) const {
    if (!zipPath)
        return false;
    const std::string path = FileUtils::getInstance()->fullPathForFilename(zipPath);
    // The archive is unpacked into its own folder and deleted only if that worked. The result is
    // true only if both steps succeed, and after a failed unpacking the archive stays where it
    // was.
    return engine::unzipFile(path, std::string(engine::directoryOf(path)), password) &&
           FileUtils::getInstance()->removeFile(path);
}

bool TorvexTool::loadZIP(const std::string& localPath, const std::string& assetName,
                         const std::string& password) const {
    const FileUtils* const files = FileUtils::getInstance();
    // A copy that is already there is used as it is. As unCompress() deletes the archive after
    // success, the next call copies and unpacks the asset again.
    if (!files->isFileExist(localPath)) {
        std::vector<uint8_t> archive;
        // The asset is read completely before anything is written, so a missing asset leaves no
        // file behind.
        if (files->getContents(assetName, &archive) != FileUtils::Status::OK ||
            !files->writeDataToFile(archive, localPath))
            return false;
    }
    return unCompress(localPath.c_str(), password);
}

bool TorvexTool::loadZIP(const std::string& assetName, const std::string& password) const {
    return loadZIP(FileUtils::getInstance()->getWritablePath() + assetName, assetName, password);
}

int TorvexTool::randomInt(int min, int max) const {
    TXASSERT(max >= min, badRange);
    // Both ends can come up: for 1 to 6 the count is 6, and a raw value of 20 leaves 2, which
    // gives 3. The 64 bits keep the count from overflowing when the range spans nearly all of int.
    // A reversed range gives min.
    return max < min ? min : static_cast<int>(min + std::rand() % (int64_t(max) - min + 1));
}

// Has the same range rules as randomInt(), but draws from the private generator, so reseeding
// std::rand does not affect it and any thread may draw.
int TorvexTool::randomIntEx(int min, int max) const {
    TXASSERT(max >= min, badRange);
    if (max < min)
        return min;
    const auto count = static_cast<uint64_t>(int64_t(max) - min + 1);
    return static_cast<int>(min + static_cast<int64_t>(generator().next() % count));
}

float TorvexTool::randomFloat(float min, float max) const {
    // The raw value 0 gives min and RAND_MAX gives max. With double, the width of the range cannot
    // overflow and less precision is lost before the final rounding.
    return static_cast<float>(min + (double(max) - min) * std::rand() / RAND_MAX);
}

std::string TorvexTool::randomString(int length) const {
    constexpr std::string_view characters = "abcdefghijklmnopqrstuvwxyz0123456789";
    std::string text;
    // A length of 0 or less gives an empty text.
    for (int i = 0; i < length; i++)
        text += characters[generator().next() % characters.size()];
    return text;
}

std::vector<int> TorvexTool::randomIntVector(int min, int max, int count) const {
    TXASSERT(max >= min, badRange);
    TXASSERT(int64_t(max) - min + 1 >= count, badRange);
    std::vector<int> numbers(static_cast<size_t>(std::max<int64_t>(int64_t(max) - min + 1, 0)));
    // Lists the whole range, shuffles it and keeps the front, so no number comes twice. For 1 to 5
    // and a count of 3, the order 4 1 5 2 3 gives 4 1 5. Time and memory grow with the range and
    // not with the count, so a huge range is costly even for a few numbers.
    std::iota(numbers.begin(), numbers.end(), min);
    seedRand();
    std::shuffle(numbers.begin(), numbers.end(), makeFreshGenerator());
    numbers.resize(static_cast<size_t>(std::max(count, 0)));
    return numbers;
}

int TorvexTool::getABTestRandomValue(const std::string& key, const std::set<int>& values) const {
    TXASSERT(!values.contains(0), "集合中不可以包含0!");
    if (values.empty())
        return 0;
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    const int stored = settings->getIntegerForKey(key.c_str());
    // A stored value counts only while the set still has it. If {1, 2, 3} becomes {1, 2}, players
    // with 3 are drawn again and the others keep their group. The set must not contain 0, which is
    // also the answer for an empty set.
    if (values.contains(stored))
        return stored;
    const int drawn = drawFrom(values);
    settings->setIntegerForKey(key.c_str(), drawn);
    return drawn;
}

int TorvexTool::getABTestRandomInt(const std::string& key, int start, int end) const {
    // The range must lie on one side of 0, because a key with nothing stored reads as 0 and must
    // fall outside it to cause a draw. For 1 to 2, a stored 2 is returned, while 0 or 3 leads to a
    // new draw.
    TXASSERT(start <= end && (start > 0 || end < 0), "集合中不可以包含0且start必须小于等于end");
    const int stored = TorvexPlatform::getIntForKey(key, 0);
    if (start <= stored && stored <= end)
        return stored;
    const int drawn = randomInt(start, end);
    TorvexPlatform::setIntForKey(key, drawn);
    return drawn;
}

int TorvexTool::getABTestForFirstLaunchRandom(const std::string& key, int min, int max) const {
    return firstLaunchValue(key, [&] { return randomInt(min, max); });
}

int TorvexTool::getABTestForFirstLaunchRandom(const std::string& key, const std::set<int>& values) const {
    return values.empty() ? 0 : firstLaunchValue(key, [&] { return drawFrom(values); });
}

int TorvexTool::getABCTestForFirstLaunchRandom(const std::string& key, const int* values, int count) const {
    // The array must have at least `count` elements, as the index runs from 0 to count - 1. It is
    // read only during this call.
    return count <= 0 ? 0 : firstLaunchValue(key, [&] { return values[randomInt(0, count - 1)]; });
}

int64_t TorvexTool::getCurTimeSec() const {
    // This is the device's clock as it stands, so it jumps when the player changes it;
    // getCalibrateTimestamp() gives the corrected time.
    return TorvexTime::getClientTimestamp();
}

int64_t TorvexTool::getCalibrateTimestamp() const {
    return TorvexTime::getInstance()->getTimeInfo().timestamp;
}

int TorvexTool::getIntervalSecForFirstLaunch() const {
    return getTime() - TorvexFile::getInstance()->getFirstLaunchSec();
}

int TorvexTool::getIntervalMinForFirstLaunch() const {
    // The current time is cut to whole minutes before the subtraction, so this can differ from the
    // interval in seconds divided by 60.
    return getTime() / secondsPerMinute - TorvexFile::getInstance()->getFirstLaunchMin();
}

int TorvexTool::getIntervalDayForFirstLaunch() const {
    // Counts periods of 24 hours, starting at 1: minutes 0 to 1439 are day 1, and minute 1440
    // begins day 2.
    return getIntervalMinForFirstLaunch() / minutesPerDay + 1;
}

int TorvexTool::getIntervalDayForFirstLaunchUTC() const {
    return getIntervalDayForFirstLaunchUTC(getTime());
}

int TorvexTool::getIntervalDayForFirstLaunchUTC(int64_t time) const {
    // Counts changes of the UTC date, starting at 0. A first launch at 23:59 and a time of 00:01
    // are one day apart here, but both lie in day 1 of getIntervalDayForFirstLaunch().
    return utcDay(time) - utcDay(TorvexFile::getInstance()->getFirstLaunchSec());
}

int TorvexTool::getIntervalDayForInstall() const {
    return utcDay() - utcDay(TorvexFile::getInstance()->getFirstInstallTime());
}

void TorvexTool::setStartTime(const std::string& name) {
    // The millisecond stopwatches use the same map, so a name that was started here must be read
    // with getIntervalTimeForStart(). The other getter would subtract seconds from milliseconds.
    startTimes_[name] = steadySeconds();
}

void TorvexTool::resetStartTime(const std::string& name) {
    // Stops the stopwatch and does not restart it: intervals read as 0 until a start is set again.
    startTimes_[name] = 0;
}

int TorvexTool::getIntervalTimeForStart(const std::string& name) const {
    return timeSinceStart(name, steadySeconds());
}

void TorvexTool::setStartTimeMsec(const std::string& name) {
    startTimes_[name] = processorMilliseconds();
}

int TorvexTool::getIntervalTimeMsecForStart(const std::string& name) const {
    return timeSinceStart(name, processorMilliseconds());
}

int TorvexTool::timeSinceStart(const std::string& name, int now) const {
    const auto start = startTimes_.find(name);
    // A name that was never started and one that was reset both give 0. A start of 40 and a
    // reading of 55 give 15.
    const bool isRunning = start != startTimes_.end() && start->second != 0;
    return isRunning ? now - start->second : 0;
}

bool TorvexTool::isPath(const std::string& text) const {
    return text.find_first_of("/\\") != std::string::npos;
}

std::string TorvexTool::getFileNameForPath(const std::string& path) const {
    // Without a separator, npos + 1 is 0 and the whole text is returned. "a/b.png" gives "b.png",
    // and a path that ends in a separator gives "".
    return path.substr(path.find_last_of("/\\") + 1);
}

std::string TorvexTool::getFileNameNoSuffix(const std::string& name) const {
    // Cuts at the last dot, so "a.tar.gz" gives "a.tar", and a name without a dot stays whole. A
    // dot in a folder's name would count too, so pass a bare file name.
    return name.substr(0, name.rfind('.'));
}

std::string TorvexTool::getSuffix(const std::string& name) const {
    // "b.png" gives "png". A name without a dot comes back whole and not as "".
    return name.substr(name.rfind('.') + 1);
}

std::vector<std::string> TorvexTool::getFilePathVector(const std::string& folder) const {
    namespace fs = std::filesystem;
    std::vector<std::string> names;
    std::error_code error;
    // With an error code the iterator does not throw if the folder cannot be opened; the result is
    // then an empty list.
    fs::directory_iterator entry(folder, error);
    if (error)
        torvex::sdkLog().error("cannot open {}", folder);
    // A failure while stepping ends the loop, and the names found so far are returned. Subfolders
    // are not entered, and the order of the names is unspecified.
    for (; !error && entry != fs::directory_iterator(); entry.increment(error)) {
        // A separate error code, so that one entry whose type cannot be read is skipped without
        // ending the loop.
        std::error_code unreadable;
        if (entry->is_regular_file(unreadable))
            names.push_back(entry->path().filename());
    }
    return names;
}

std::string TorvexTool::getCurrentLanguageCode() const {
    return engine::Application::getCurrentLanguageCode();
}

bool TorvexTool::isMemorySafe() const {
    constexpr int neededMegabytes = 300;
    // Exactly 300 is not enough, while 301 is.
    const int available = TorvexPlatform::getAvailableMemory();
    // The Java side answers 0 if it does not know.
    return available <= 0 || available > neededMegabytes;
}

void TorvexTool::openTorvexCpiUrl() const {
    const std::string url = TorvexAppConfig::getInstance()->getTorvexCpiUrl();
    engine::Application* const application = engine::Application::getInstance();
    if (application && !url.empty())
        application->openURL(url);
}

void TorvexTool::SetLogMode(bool on) {
    isLogging = on;
}

bool TorvexTool::IsLogMode() {
    return isLogging;
}

void TorvexTool::swallowTouches(engine::Node* node) const {
    auto* const listener = engine::EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    // Returning true claims the touch, which together with swallowing keeps it from the listeners
    // behind. The position is not looked at, so touches outside the node's area are caught as
    // well.
    listener->onTouchBegan = [](engine::Touch*, engine::Event*) { return true; };
    engine::Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener,
                                                                                                  node);
}

void TorvexTool::smartScaleHeightNoContentSize(engine::Node* node) const {
    constexpr float designHeight = 1136;
    const float part = engine::Director::getInstance()->getVisibleSize().height / designHeight;
    // The missing part is subtracted from the scale, not multiplied: at a height of 852 the part
    // is 0.75, so a scale of 1 becomes 0.75 and a scale of 2 becomes 1.75. Each further call
    // shrinks the node again, so call it once per node. Screens of 1136 or more change nothing.
    if (part < 1)
        node->setScale(node->getScale() - (1 - part));
}
