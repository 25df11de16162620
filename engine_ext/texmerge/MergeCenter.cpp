/*
 * Runs merges one at a time from a queue. checkDealATask starts the packing of the first task
 * whose target still exists, and dealResult receives the outcome, has the pages shown or the
 * failure reported, and starts the next. `busy_` spans the time from the start of a packing to its
 * final result.
 */
#include "engine_ext/texmerge/MergeCenter.h"

#include <utility>

#include "engine/base/Strings.h"
#include "engine_ext/texmerge/MergeUtils.h"
#include "engine_ext/texmerge/pkr/PackImages.h"

namespace mtp {

namespace {

using Status = pkr::CallBackParam::Status;

// Frames under an empty sheet name are single images; the others stay grouped by their sheet.
pkr::PackCfg makeConfiguration(const TaskInterface& target, const SheetFrames& sheets) {
    pkr::PackCfg cfg;
    for (const auto& [sheet, frames] : sheets) {
        const std::vector<std::string> names(frames.begin(), frames.end());
        if (sheet.empty())
            cfg.images = names;
        else
            cfg.plists.push_back({sheet, names});
    }
    cfg.maxWidth = cfg.maxHeight = target.getTextureMaxWH();
    cfg.maxIsLimit = true;
    cfg.scale = target.getMergeScale();
    cfg.fileName = target.getSaveFileNamePrefix();
    cfg.useWebp = target.useWebpTexture();
    return cfg;
}

// The order matters: the pages must be loaded before the sprites look up their frames, and the old
// textures can be unloaded only after the sprites have let go of them.
void showPages(TaskInterface& target, const pkr::CallBackParam& result,
               const std::set<std::string>& appointedTextureKeys) {
    target.removePreloadSpriteFrame();
    if (!pkr::cacheParamsImages(result)) {
        target.dealNotMerged();
        return;
    }
    std::set<std::string> pageSheets;
    for (const std::string& file : result.plistFiles)
        pageSheets.emplace(engine::lastPathComponent(file));
    target.finishLoadMergePlist(pageSheets);
    target.notifyLumoraRefreshSprite();
    target.removeAppointedTextures(appointedTextureKeys);
    target.dealTextureSaved();
}

}  // namespace

MergeCenter* MergeCenter::getInstance() {
    static MergeCenter* const instance = new MergeCenter;
    return instance;
}

void MergeCenter::startMerge(TaskInterface* task, const SheetFrames& sheets,
                             const std::set<std::string>& appointedTextureKeys) {
    add({task, sheets, appointedTextureKeys});
}

void MergeCenter::add(const Task& task) {
    pending_.push_back(task);
    checkDealATask();
}

void MergeCenter::checkDealATask() {
    while (!busy_ && !pending_.empty()) {
        const Task task = std::move(pending_.front());
        pending_.pop_front();
        // The target was destroyed while the task waited, so there is nobody to pack for.
        if (!task.target)
            continue;
        // Set before the call, because dealResult clears it.
        busy_ = true;
        pkr::packImages(makeConfiguration(*task.target.get(), task.sheets),
                        [this, task](const pkr::CallBackParam& result) { dealResult(task, result); });
    }
}

void MergeCenter::dealResult(const Task& task, const pkr::CallBackParam& result) {
    // The pages are also saved by then, and that is announced next.
    if (result.status == Status::Ready)
        return;
    // Cleared before the target is told, so that a merge it requests in response can start at
    // once.
    busy_ = false;
    if (result.status == Status::WriteFailed)
        retryLater(task);
    else if (TaskInterface* const target = task.target.get(); target && result.status == Status::Saved)
        showPages(*target, result, task.appointedTextureKeys);
    else if (target)
        target->dealNotMerged();
    checkDealATask();
}

// The pauses are 10, 20, 40 seconds and so on. The task leaves the queue meanwhile, so others can
// run, and rejoins at its end.
void MergeCenter::retryLater(Task task) {
    const float pause = task.retryPause;
    task.retryPause *= 2;
    schedule_once(pause, [this, task] { add(task); });
}

}  // namespace mtp
