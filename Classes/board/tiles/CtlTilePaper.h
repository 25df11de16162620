#pragma once

#include <vector>

#include "Classes/board/tiles/TileObjPaper.h"
#include "Classes/game/Singleton.h"

/// Knows the papers that are on the board. They register and unregister themselves.
class CtlTilePaper : public Singleton<CtlTilePaper> {
public:
    /// Called at the start and at the end of each level.
    void init() { papers_.clear(); }
    void exit() { papers_.clear(); }

    void registerPaper(TileObjPaper* paper) { papers_.emplace_back(paper); }
    void removePaper(const TileObjPaper* paper) { std::erase(papers_, paper); }
    /// Returns the number of papers, with those that have been laid but are not shown yet.
    int getCurPaperNum() const { return static_cast<int>(papers_.size()); }

private:
    std::vector<engine::WeakPtr<TileObjPaper>> papers_;
};
