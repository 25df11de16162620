#pragma once

#include <vector>

#include "Classes/game/Singleton.h"
#include "engine/base/WeakPtr.h"

class TileObjCurtain;

/// Joins the level's curtain parts into groups, one for each curtain, and opens them from the bottom.
class CtlTileObjCurtain : public Singleton<CtlTileObjCurtain> {
public:
    /// Finds the groups. Call it once all tiles exist.
    void init();
    void exit() { groups_.clear(); }

    /// Returns the group's top part, or null if the curtain is gone or there is no such group.
    TileObjCurtain* getTopCurtain(int group) const;
    /// Opens the lowest cell that the group still covers. Does nothing if that cell cannot take a hit, and
    /// only passes the hit on if a lock or paper lies before the curtain there.
    void beatCurtain(int group);
    /// Hides the pieces behind all curtains. Each is shown again when its cell opens.
    void hideCandy() const;

private:
    /// The parts that are still closed, from the top down.
    using Group = std::vector<engine::WeakPtr<TileObjCurtain>>;

    void addGroup(TileObjCurtain* top);

    std::vector<Group> groups_;
};
