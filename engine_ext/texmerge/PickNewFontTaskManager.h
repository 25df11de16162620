#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/base/WeakPtr.h"
#include "engine_ext/texmerge/ModArea.h"

namespace mtp {

/// Makes the reduced fonts of a merge area, one after the other.
class PickNewFontTaskManager : public engine::Trackable {
public:
    /// Makes each font whose characters have changed, and then calls `done`, possibly during this call. The
    /// area has to be merged again if it got a new font, and its status says so then. A font that cannot be
    /// made is left out. Must not be called again before `done`.
    void checkArea(ModArea* area, std::function<void()> done);

private:
    /// Handles the remaining fonts until one of them has to be waited for.
    void checkFntTask();
    /// Starts making the reduced font of `fntFile` if it is needed. Returns true if it has to be waited for.
    bool startFont(const std::string& fntFile);
    void endFntTask(const std::string& newFntName, bool isMade);

    engine::WeakPtr<ModArea> area_;
    std::function<void()> done_;
    /// The area's fonts that have not been handled yet.
    std::deque<std::string> tasks_;
    bool isWaiting_ = false;
};

}  // namespace mtp
