/*
 * Keeps one merge area's stored state in step with its source files, page files and the loaded
 * sprite frames. Construction reads the state and falls back to NotMerged if sources, fonts or
 * pages do not hold up. A merge works with the version and flags that setRequest() stored, so that
 * call has to come first. The merge ends in dealTextureSaved() or dealNotMerged(), which both save
 * before they tell the delegate.
 */
#include "engine_ext/texmerge/ModArea.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/events/EventDispatcher.h"
#include "engine/files/FileUtils.h"
#include "engine/label/BitmapFont.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/schedule/Scheduler.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "engine_ext/texmerge/MergeFolder.h"
#include "engine_ext/texmerge/MergeUtils.h"

namespace mtp {

namespace {

const std::string keyPrefix = "mergetexture_";

engine::SpriteFrameCache& frames() {
    return *engine::SpriteFrameCache::getInstance();
}

/// Returns the start of the names of the area's pages, which no other area has. The pages must lie directly
/// in the merge folder, where they are found by name, and a dash separates their numbers.
std::string pageNameOf(const std::string& areaId, float scale) {
    std::string name = keyPrefix;
    // The id "shop/main-1" becomes "mergetexture_shop%2Fmain%2D1", and a scale of 0.5 appends
    // "%x0.5". Escaping '%' as well keeps the ids "a/b" and "a%2Fb" apart, and no escaped
    // character can look like the scale's "%x".
    for (const char c : areaId) {
        if (c == '/' || c == '-' || c == '%')
            name += engine::format("%%%02X", unsigned(c));
        else
            name += c;
    }
    // Scaled pages that earlier builds stored under the plain name have pictures of wrong sizes.
    if (scale != 1)
        name += engine::format("%%x%g", double(scale));
    return name;
}

/// Returns true if pages with that name have such a sprite sheet.
bool isSheetOf(const std::string& pageName, std::string_view sheet) {
    // "mergetexture_a-2.plist" is cut to "mergetexture_a-2" and then, at the first dash, to
    // "mergetexture_a". This relies on pageNameOf() escaping the dashes of the id.
    const std::string_view stem = sheet.substr(0, sheet.rfind('.'));
    return stem.substr(0, stem.find('-')) == pageName;
}

bool isFontStored(const std::string& name) {
    const std::string path = getMergeFolder() + name;
    return engine::FileUtils::getInstance()->isRegularFile(getPictureOfReducedFont(path)) &&
           engine::BitmapFont::create(path);
}

}  // namespace

ModArea::ModArea(const std::string& areaId, ModAreaDelegate* delegate)
    : DataDefault(Storage::Setting), areaId_(areaId), delegate_(delegate) {
    // The key has to be set before readData() looks up the state under it. It holds the plain id,
    // unlike the page names, which hold the escaped one.
    setMainDataKey(keyPrefix + areaId);
    setBackEvent("appEnterBackground");
    readData();
}

void ModArea::readData() {
    dat_.initWithJson(getJsonForKey("dat"));
    // In earlier builds several areas could share a name, and store their pages over each other.
    const std::string pageName = pageNameOf(areaId_, dat_.scale);
    // If this leaves no sheet, loadPages() fails and a merged area counts as not merged.
    std::erase_if(dat_.plist, [&pageName](const std::string& sheet) { return !isSheetOf(pageName, sheet); });
    // A merge that was under way has ended with the process.
    if (dat_.status == AreaStatus::Merging)
        dat_.status = AreaStatus::NotMerged;
    // An interrupted merge has to be reset before this, because checkSources() does nothing while
    // the status is Merging. Pages made from replaced files are not loaded below, since the status
    // is NotMerged by then.
    checkSources();
    // Called outside the condition below, so that the marks of damaged fonts are also cleared in
    // an area that is not merged.
    const bool hasFonts = checkFonts();
    if (dat_.status == AreaStatus::Merged && !(hasFonts && loadPages())) {
        engine::log("Texture merging: the saved pages or fonts of area %s are missing or damaged",
                    areaId_.c_str());
        dat_.status = AreaStatus::NotMerged;
    }
}

bool ModArea::hasMerged(const std::string& name, const std::string& sheet) const {
    // A sheet recorded without frame names counts as merged whole. One that is not recorded counts
    // only if its name is that of a page of this area.
    const auto merged = dat_.rawPlistInfo.find(sheet);
    return merged == dat_.rawPlistInfo.end() ? isSheetOf(pageNameOf(areaId_, dat_.scale), sheet)
                                             : merged->second.empty() || merged->second.contains(name);
}

bool ModArea::hasMergedFile(const std::string& path) const {
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    return std::any_of(dat_.sigleFrameNames.begin(), dat_.sigleFrameNames.end(),
                       [&](const std::string& name) { return files.fullPathForFilename(name) == path; });
}

void ModArea::checkSources() {
    // Leaving before the number is updated is what puts the check off: the first call after the
    // merge still sees a difference. The number is unset at first, so the first check after
    // loading compares the files.
    if (dat_.status == AreaStatus::Merging || checkedReplacements_ == countReplacements())
        return;
    checkedReplacements_ = countReplacements();
    bool isCurrent = areUnchanged(dat_.sources);
    if (dat_.sources.empty()) {
        // The build that stored this missed hot updates. The package's own files had a version.
        dat_.sources = findSourceFiles(dat_);
        isCurrent = arePackaged(dat_.sources);
    }
    if (isCurrent)
        return;
    dat_.status = AreaStatus::NotMerged;
    // With the mark cleared, PickNewFontTaskManager makes these fonts again from the new files.
    for (auto& [name, font] : dat_.newFntInfo)
        font.isMerged = false;
    engine::TextureCache* const textures = engine::Director::getInstance()->getTextureCache();
    for (const std::string& sheet : dat_.plist) {
        if (!frames().isSpriteFramesWithFileLoaded(sheet))
            continue;
        // Both the frames and the texture have to go, or the outdated page could still be found in
        // one of the caches. The sheet's name stays in the state.
        frames().removeSpriteFramesFromFile(sheet, true);
        textures->removeTextureForKey(getExistTextureFullPathOfPlistName(sheet));
    }
}

bool ModArea::checkFonts() {
    bool hasAll = true;
    for (auto& [name, font] : dat_.newFntInfo) {
        // Fonts that are not made, or have no characters, are passed over and do not make the
        // result false.
        if (font.canBeUsed() && !isFontStored(name))
            font.isMerged = hasAll = false;
    }
    return hasAll;
}

bool ModArea::loadPages() const {
    // all_of() is true for an empty set, hence the separate test. It stops at the first sheet that
    // fails, and the sheets before that one stay loaded.
    return !dat_.plist.empty() &&
           std::all_of(dat_.plist.begin(), dat_.plist.end(), [](const std::string& sheet) {
               if (getExistTextureFullPathOfPlistName(sheet).empty())
                   return false;
               frames().addSpriteFramesWithFile(sheet);
               return frames().isSpriteFramesWithFileLoaded(sheet);
           });
}

void ModArea::setRequest(const RequestMergeImage& request) {
    requestVersion_ = request.version;
    removeLastMergeFrames_ = request.removeLastMergeFrames;
    removeRawFrames_ = request.removeRawFrames;
}

void ModArea::saveData(float delay) {
    static constexpr char timer[] = "TexBatchService_ModAreaData_savedata";
    engine::Scheduler& scheduler = engine::mainScheduler();
    const engine::TimerTarget target(static_cast<engine::Trackable*>(this));
    // The timer writes the state as it is when it fires, so a save that is due also covers later
    // changes: saveData(5) and, two seconds later, another saveData(5) cause one write, five
    // seconds after the first call. An immediate save leaves a waiting timer in place.
    if (delay <= 0)
        saveDataNoDelay();
    else if (!scheduler.isScheduled(timer, target))
        scheduler.schedule([this](float) { saveDataNoDelay(); }, target, 0, 0, delay, false, timer);
}

void ModArea::saveDataNoDelay() {
    setJsonForKey("dat", dat_.dump2Obj());
    flush();
}

std::string ModArea::getSaveFileNamePrefix() const {
    return mergeFolderName + pageNameOf(areaId_, dat_.scale);
}

void ModArea::removePreloadSpriteFrame() {
    // Has to run before finishLoadMergePlist(), which replaces the list of the previous sheets
    // that is read here.
    if (removeLastMergeFrames_) {
        for (const std::string& sheet : dat_.plist)
            frames().removeSpriteFramesFromFile(sheet, true);
    }
    if (removeRawFrames_) {
        for (const auto& [sheet, names] : dat_.rawPlistInfo)
            frames().removeSpriteFramesFromFile(sheet, true);
        for (const std::string& name : dat_.sigleFrameNames)
            frames().removeSpriteFrameByName(name);
    }
}

void ModArea::finishLoadMergePlist(const std::set<std::string>& pageSheets) {
    dat_.plist = pageSheets;
    for (auto& [name, font] : dat_.newFntInfo) {
        // The search is limited to the new sheets, and the frame found there is then registered
        // under the bare name. A font without a frame loses its mark, so canBeUsed() turns false
        // and startFont() may make it again.
        const std::string picture = getPictureOfReducedFont(name);
        // Fonts look their picture up by its name alone, and a previous page may still be loaded.
        if (engine::SpriteFrame* const frame = frames().getSpriteFrameByName(picture, pageSheets))
            frames().addSpriteFrame(frame, picture);
        else  // The picture was damaged, or too large for a page.
            font.isMerged = false;
    }
    // Fonts may have their letters on the previous pages.
    engine::FontAtlasCache::getInstance()->removeFontsIn(getMergeFolder());
}

void ModArea::notifyLumoraRefreshSprite() {
    // Set before the event, so that listeners who ask the area already find it merged. The change
    // is not saved here; dealTextureSaved() does that.
    dat_.status = AreaStatus::Merged;
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(mergeFinishEvent, &areaId_);
}

void ModArea::removeAppointedTextures(const std::set<std::string>& keys) {
    if (keys.empty())
        return;
    engine::TextureCache* const textures = engine::Director::getInstance()->getTextureCache();
    // The keys are copied because the caller's set may be gone when the timer fires. The area
    // itself is not captured, so it may be destroyed earlier.
    schedule_once(0.1f, [textures, unused = std::vector(keys.begin(), keys.end())] {
        textures->checkAndRemoveWithKeys(unused);
    });
    if (!removeRawFrames_)
        return;
    for (const auto& [sheet, names] : dat_.rawPlistInfo)
        textures->removeTextureForKey(getExistTextureFullPathOfPlistName(sheet));
}

void ModArea::dealTextureSaved() {
    // Only a merge that was saved changes the version; dealNotMerged() leaves the previous one.
    dat_.version = requestVersion_;
    saveDataNoDelay();
    delegate_->areaMergeEnded(areaId_);
}

void ModArea::dealNotMerged() {
    dat_.status = AreaStatus::NotMerged;
    saveDataNoDelay();
    delegate_->areaMergeEnded(areaId_);
}

}  // namespace mtp
