#pragma once

#include <deque>
#include <set>
#include <string>

#include "engine/base/WeakPtr.h"
#include "engine_ext/texmerge/ModAreaDat.h"
#include "engine_ext/texmerge/TaskInterface.h"
#include "engine_ext/texmerge/pkr/CallBackParam.h"
#include "engine_ext/texmerge/pkr/PackCfg.h"

namespace mtp {

/// Packs the images of merge areas into pages and loads the pages, one area after the other. The packing
/// happens in the background. Main thread only.
class MergeCenter {
public:
    /// Returns the singleton, which is created on first use and never destroyed.
    static MergeCenter* getInstance();

    /// Packs the given frames for `task`, after the tasks that are already waiting. Does not retain the task;
    /// if it is destroyed, its pages are not loaded. Textures named by `appointedTextureKeys` are unloaded at
    /// the end if nothing else uses them.
    ///
    /// If the pages cannot be written, the task is tried again until they can, after longer and longer
    /// pauses.
    void startMerge(TaskInterface* task, const SheetFrames& sheets,
                    const std::set<std::string>& appointedTextureKeys = {});

private:
    struct Task {
        engine::WeakPtr<TaskInterface> target;
        SheetFrames sheets;
        std::set<std::string> appointedTextureKeys;
        /// The seconds until the next try if the pages cannot be written. The disk is probably full, which
        /// does not change from one moment to the next, and each try takes much memory.
        float retryPause = 10;
    };

    MergeCenter() = default;

    void add(const Task& task);
    void checkDealATask();
    void dealResult(const Task& task, const pkr::CallBackParam& result);
    void retryLater(Task task);

    std::deque<Task> pending_;
    bool busy_ = false;
};

}  // namespace mtp
