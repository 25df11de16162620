/*
 * Works through an area's fonts with a queue. checkFntTask() takes fonts from it until startFont()
 * has started one that needs waiting, and endFntTask() resumes the loop when that one has ended.
 */
#include "engine_ext/texmerge/PickNewFontTaskManager.h"

#include <utility>

#include "engine_ext/texmerge/OrvFontTool.h"

namespace mtp {

void PickNewFontTaskManager::checkArea(ModArea* area, std::function<void()> done) {
    area_ = area;
    done_ = std::move(done);
    for (const auto& [fntFile, font] : area->getData().oldFntInfo)
        tasks_.push_back(fntFile);
    checkFntTask();
}

void PickNewFontTaskManager::checkFntTask() {
    while (!tasks_.empty()) {
        const std::string fntFile = std::move(tasks_.front());
        tasks_.pop_front();
        if (startFont(fntFile))
            return;
    }
    // The member is emptied before the call, so that the callback may itself start the next
    // checkArea().
    std::exchange(done_, nullptr)();
}

bool PickNewFontTaskManager::startFont(const std::string& fntFile) {
    ModAreaDat& dat = area_->getData();
    const OldFNTData& font = dat.oldFntInfo[fntFile];
    // If there is no entry for the reduced font yet, this adds one with no characters, which the
    // test below then skips.
    const NewFNTData& reduced = dat.newFntInfo[font.newFntName];
    if (!font.needPickFnt || reduced.isMerged || reduced.charSet.empty())
        return false;
    // If the font cannot be made, this calls back at once and returns false.
    const auto end = [manager = engine::WeakPtr(this), name = font.newFntName](bool isMade) {
        // During a call back at once, isWaiting_ is still false, so the result is ignored and the
        // loop in checkFntTask() moves on by itself.
        if (manager && manager->isWaiting_)
            manager->endFntTask(name, isMade);
    };
    isWaiting_ = OrvFontTool::getInstance()->createUserLetterWithNewAtlasName(
        fntFile, font.newFntName, codePointSetToUtf8String(reduced.charSet), end);
    return isWaiting_;
}

void PickNewFontTaskManager::endFntTask(const std::string& newFntName, bool isMade) {
    isWaiting_ = false;
    if (area_ && isMade) {
        ModAreaDat& dat = area_->getData();
        dat.newFntInfo[newFntName].isMerged = true;
        // The area's pages do not have its letters yet, or have them elsewhere.
        dat.status = AreaStatus::Merging;
        // If the process ends before the merge does, readData() turns the saved Merging into
        // NotMerged, while the font keeps its mark.
        area_->saveData(0);
    }
    checkFntTask();
}

}  // namespace mtp
