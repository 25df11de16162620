#pragma once

#include <cstddef>
#include <span>

#include "Classes/game/Singleton.h"
#include "Classes/game/TutorialTables.h"

/// Dispatched when the last scene of a guide has been closed.
constexpr char EVENT_GUIDE_EXIT[] = "EVENT_GUIDE_EXIT";

/// Shows the scenes of a level's guide before its first move, one after the other.
class CtlGameGuide : public Singleton<CtlGameGuide> {
public:
    /// Selects the level's guide from `guides`, which must outlive it, and returns it. Returns null if the
    /// level has none.
    const s_guide_info* findGuide(int level, std::span<const s_guide_info> guides = GAME_GUIDE_INFO);
    /// Shows the guide's next scene, whose button "callbackBtn" leads on. Calls exit() after the last.
    void showGuideCCB();
    /// Dispatches EVENT_GUIDE_EXIT.
    void exit();

private:
    const s_guide_info* guide_ = nullptr;
    size_t shownScenes_ = 0;
};
