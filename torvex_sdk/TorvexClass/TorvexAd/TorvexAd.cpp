#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/base/WeakPtr.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/TaskPool.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/RefusedDownloads.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

using orvAnalytics::OrvGoogleAnalytics;

namespace {

/// Devices with less memory, in the unit of TorvexPlatform::getTotalMemory(), request no ads.
constexpr int leastTotalMemory = 2701;
constexpr int listRetries = 1;
constexpr int reportRetries = 3;
constexpr int retryDelaySeconds = 5;
constexpr int protocolVersion = 2;
/// Each app stands in the list this many times, one after the other.
constexpr int copiesPerApp = 2;
/// How many icons are shown side by side. All of them are loaded at once.
constexpr size_t mostIcons = 30;

const TorvexTool& tool() {
    return *TorvexTool::getInstance();
}

/// Returns what the server is told with every request.
Json describePlayer(const std::string& placementId, const std::string& deviceId) {
    return {{"placementId", placementId},
            {"country", TorvexPlatform::getCountryCode()},
            {"lan", tool().getCurrentLanguageCode()},
            {"DeviceID", deviceId},
            {"launchDay", tool().getIntervalDayForFirstLaunch()},
            {"maxLevel", TorvexFile::getInstance()->getMaxLevel()}};
}

std::string scrambledReport(const char* command, const std::string& placementId, const std::string& deviceId,
                            const std::string& adsId) {
    Json report = describePlayer(placementId, deviceId);
    report["cmd"] = command;
    report["adsId"] = adsId;
    return tool().encrypt(compactJsonText(report));
}

void sendReport(NET_ACT act, const std::string& data) {
    TorvexNet::getInstance()->sendHttp(act, data, nullptr, reportRetries, retryDelaySeconds);
}

}  // namespace

TorvexAd::Entry::Entry(const std::string& package, const std::string& id, const std::string& path)
    : App{package, id}, resource(path), folder(path) {}

bool TorvexAd::Entry::isPacked() const {
    return folder.isValid() && tool().isPath(resource);
}

TorvexAd::TorvexAd(const std::string& placementId) : placementId_(placementId) {
    AdFolder::moveOldAds();
    Json stored;
    parseJsonText(TorvexFile::getInstance()->getAdDataArrayString(placementId), &stored);
    for (const Json& entry : jsonArray(stored))
        adDataArray_.emplace_back(jsonString(entry, 0), jsonString(entry, 1), jsonString(entry, 2));
}

// ---- The list

void TorvexAd::requestAdArray(const std::string& deviceId) {
    deviceId_ = deviceId;
    if (TorvexPlatform::getTotalMemory() < leastTotalMemory)
        return;
    const std::string data = getRequestAdUrl(placementId_, TorvexPlatform::getScreenOrientation(), deviceId);
    const auto onReply = [ad = engine::WeakPtr<TorvexAd>(this)](const std::string& reply) {
        if (ad)
            ad->onListReply(reply);
    };
    TorvexNet::getInstance()->sendHttp(NET_ACT_HOUSE_AD_LIST, data, onReply, listRetries, retryDelaySeconds);
}

void TorvexAd::onListReply(const std::string& text) {
    const HouseAdReply reply(text);
    if (reply.isAccepted && reply.apps)
        takeList(*reply.apps);
    else if (reply.isAccepted)
        replaceList({});
    store();
    startDownloadTask();
}

void TorvexAd::takeList(const std::vector<HouseAdReply::App>& apps) {
    std::vector<Entry> entries;
    std::vector<std::string> packages;
    std::string ids;
    for (const HouseAdReply::App& app : apps) {
        packages.push_back(app.package);
        if (TorvexPlatform::isInstalledApp(app.package))
            continue;
        Entry entry(app.package, app.adsId, app.archiveUrl);
        if (!entry.folder.isValid())
            continue;
        if (entry.folder.hasScene())
            entry.resource = entry.folder.getName();
        ids += "," + entry.adsId;
        entries.insert(entries.end(), copiesPerApp, entry);
    }
    noteOffers(entries);
    TorvexFile::getInstance()->addAdPackages(packages);
    replaceList(std::move(entries));
    OrvGoogleAnalytics::getInstance()->onGetInternalAdConfig(placementId_, ids);
}

void TorvexAd::noteOffers(const std::vector<Entry>& entries) const {
    const auto namesOf = [](const std::vector<Entry>& list) {
        std::set<std::string> names;
        for (const Entry& entry : list)
            names.insert(entry.folder.getName());
        return names;
    };
    if (namesOf(entries) != namesOf(adDataArray_))
        for (const Entry& entry : entries)
            entry.folder.letReturn();
    // If there is too little room again, the last ads of the list go first.
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry)
        entry->folder.noteOffer();
}

void TorvexAd::replaceList(std::vector<Entry> entries) {
    const std::lock_guard lock(mutex_);
    adDataArray_ = std::move(entries);
}

void TorvexAd::store() const {
    Json list = Json::array();
    for (const Entry& entry : adDataArray_)
        list.push_back({entry.packageName, entry.adsId, entry.resource});
    TorvexFile::getInstance()->setAdDataArrayString(placementId_, compactJsonText(list));
}

int TorvexAd::getAdMaxNum() const {
    return static_cast<int>(adDataArray_.size());
}

const TorvexAd::Entry* TorvexAd::findEntry(int index) const {
    return index >= 0 && index < getAdMaxNum() ? &adDataArray_[static_cast<size_t>(index)] : nullptr;
}

const TorvexAd::Entry* TorvexAd::findEntry(const std::string& url) const {
    // The signature in an address is another one in each list.
    const auto found = std::find_if(adDataArray_.begin(), adDataArray_.end(), [&url](const Entry& entry) {
        return withoutQuery(entry.resource) == withoutQuery(url);
    });
    return found == adDataArray_.end() ? nullptr : &*found;
}

std::string TorvexAd::getAdPlacementIdByMapIndex(int index) const {
    const Entry* const entry = findEntry(index);
    return entry ? entry->adsId : "0";
}

int TorvexAd::findAd(const std::string& adsId, int index) const {
    if (const Entry* const entry = findEntry(index); entry && entry->adsId == adsId)
        return index;
    const auto found = std::find_if(adDataArray_.begin(), adDataArray_.end(),
                                    [&adsId](const Entry& entry) { return entry.adsId == adsId; });
    return found == adDataArray_.end() ? -1 : static_cast<int>(found - adDataArray_.begin());
}

std::string TorvexAd::getAdPlacementIdSavedAll() const {
    std::string ids;
    for (const Entry& entry : adDataArray_)
        ids += "," + entry.adsId;
    return ids.empty() ? "0" : ids;
}

// ---- Downloads

void TorvexAd::startDownloadTask() {
    for (const Entry& entry : adDataArray_) {
        if (!entry.isPacked())
            continue;
        if (entry.folder.hasScene())
            setUnpacked(entry.folder);
        else if (entry.folder.hadNoRoom())
            torvex::logErrorOnce("All house ads together are too large. Some wait until the list changes.");
        else if (!RefusedDownloads::getInstance()->contains(withoutQuery(entry.resource)))
            download(entry.resource);
    }
}

void TorvexAd::download(const std::string& url) {
    const std::string archive = AdFolder::makeArchivePath(url);
    const auto onStatus = [ad = engine::WeakPtr<TorvexAd>(this), url, archive](const std::string& status) {
        if (ad && status == TorvexNet::downloadSuccess)
            ad->onDownloaded(url, archive);
    };
    TorvexNet::getInstance()->downloadFile(url, archive, onStatus);
}

void TorvexAd::onDownloaded(const std::string& url, const std::string& archive) {
    // The list may have changed since the download began, and another ad may have brought the same folder.
    const Entry* const entry = findEntry(url);
    if (!entry || entry->folder.hasScene()) {
        engine::FileUtils::getInstance()->removeFile(archive);
        if (entry)
            setUnpacked(entry->folder);
        return;
    }
    engine::TaskPool::getInstance()->enqueue(
        engine::TaskPool::Queue::Disk,
        [folder = entry->folder, archive, url] {
            const std::string fault = folder.unpack(archive);
            if (fault.empty())
                return;
            torvex::logErrorOnce("The house ad {} cannot be used: {}", withoutQuery(url), fault);
            RefusedDownloads::getInstance()->add(withoutQuery(url));
        },
        [ad = engine::WeakPtr<TorvexAd>(this), url] {
            if (ad)
                ad->onUnpacked(url);
        });
}

void TorvexAd::onUnpacked(const std::string& url) {
    if (const Entry* const entry = findEntry(url); entry && entry->folder.hasScene()) {
        setUnpacked(entry->folder);
        OrvGoogleAnalytics::getInstance()->onDownloadInternalAd(placementId_, entry->adsId);
    }
}

void TorvexAd::setUnpacked(const AdFolder& folder) {
    for (Entry& entry : adDataArray_)
        if (entry.folder.getName() == folder.getName())
            entry.resource = folder.getName();
    store();
}

// ---- The files of an ad

const AdFolder* TorvexAd::findFolder(int index) {
    const Entry* const entry = findEntry(index);
    if (!entry || !entry->folder.exists())
        return nullptr;
    if (entry->isPacked() && entry->folder.hasScene())
        setUnpacked(entry->folder);
    return &entry->folder;
}

std::optional<AdResData> TorvexAd::getAdResData(int index) {
    const AdFolder* const folder = findFolder(index);
    if (!folder)
        return std::nullopt;
    std::optional<AdResData> files = folder->findFiles();
    if (!files)
        folder->remove();
    return files;
}

bool TorvexAd::hasAdResData() const {
    const std::lock_guard lock(mutex_);
    return std::any_of(adDataArray_.begin(), adDataArray_.end(),
                       [](const Entry& entry) { return entry.folder.hasScene(); });
}

IconCcbiPathData TorvexAd::getIconCcbiPath(int index) {
    const AdFolder* const folder = findFolder(index);
    if (!folder)
        return {};
    if (!folder->hasScene())
        folder->remove();
    return folder->findIcon(index);
}

void TorvexAd::updateIconCcbiPathArray() {
    iconCcbiPathArray_.clear();
    for (int index = 0; index < getAdMaxNum() && iconCcbiPathArray_.size() < mostIcons; ++index) {
        const IconCcbiPathData icon = getIconCcbiPath(index);
        const bool isListed =
            std::any_of(iconCcbiPathArray_.begin(), iconCcbiPathArray_.end(),
                        [&icon](const IconCcbiPathData& other) { return other.ccbiPath == icon.ccbiPath; });
        if (icon.index != IconCcbiPathData::noIndex && !isListed)
            iconCcbiPathArray_.push_back(icon);
    }
}

// ---- Reports

TorvexAd::App TorvexAd::getApp(int index) const {
    const Entry* const entry = findEntry(index);
    return entry ? App{entry->packageName, entry->adsId} : App();
}

void TorvexAd::showAd(int index) {
    if (const Entry* const entry = findEntry(index))
        showAd(*entry);
}

void TorvexAd::showAd(const App& app) {
    sendReport(NET_ACT_HOUSE_AD_SHOW, getShowAdUrl(placementId_, deviceId_, app.adsId));
}

void TorvexAd::clickAd(int index) {
    if (const Entry* const entry = findEntry(index))
        clickAd(*entry);
}

void TorvexAd::clickAd(const App& app) {
    sendReport(NET_ACT_HOUSE_AD_CLICK, getClickAdUrl(placementId_, deviceId_, app.adsId));
    sendReport(NET_ACT_HOUSE_AD_TRACKING,
               getClickAdUrl_s2s(app.packageName, placementId_, deviceId_, app.adsId));
    TorvexPlatform::showMarketForTorvex(app.packageName);
}

std::string TorvexAd::getRequestAdUrl(const std::string& placementId, const std::string& screen,
                                      const std::string& deviceId) {
    Json request = describePlayer(placementId, deviceId);
    request["screen"] = screen;
    request["adPList"] = TorvexAdController::getInstalledAdArray();
    request["sdkVersion"] = protocolVersion;
    return tool().encrypt(compactJsonText(request));
}

std::string TorvexAd::getShowAdUrl(const std::string& placementId, const std::string& deviceId,
                                   const std::string& adsId) {
    return scrambledReport("Impressions", placementId, deviceId, adsId);
}

std::string TorvexAd::getClickAdUrl(const std::string& placementId, const std::string& deviceId,
                                    const std::string& adsId) {
    return scrambledReport("Click", placementId, deviceId, adsId);
}

std::string TorvexAd::getClickAdUrl_s2s(const std::string& packageName, const std::string& placementId,
                                        const std::string& deviceId, const std::string& adsId) {
    return "dd=" + tool().encrypt(deviceId) + "&placementId=" + placementId + "&adsId=" + adsId +
           "&pn=" + packageName + "&lan=" + tool().getCurrentLanguageCode() +
           "&country=" + TorvexPlatform::getCountryCode() +
           "&launchDay=" + std::to_string(tool().getIntervalDayForFirstLaunch()) +
           "&maxLevel=" + std::to_string(TorvexFile::getInstance()->getMaxLevel());
}
