#pragma once

#include <functional>
#include <map>
#include <string>

#include "Classes/DarvCore/QCoreLayer.h"
#include "engine_ext/ui/TableViewSmooth.h"

class CustomTableView;
class IG_LevelNormal;

/// The scrolling map of levels. It supplies the pages of its table, numbers the level buttons, places the
/// hero and the lock, walks the hero on after a won level and opens the level's pop-up.
///
/// A position on the map is a point in the table's content, whose origin is the foot of the map.
class LyMap : public QCoreLayer, public TableViewDelegateSmooth, public TableViewDataSourceSmooth {
public:
    /// Creates a map without its screen, owned by the release pool. Returns null if the scene file cannot be
    /// read.
    static LyMap* Layer();

    /// Returns whether the player has won the level at which the hero stands, so that the map will walk it
    /// on.
    static bool isUnlockDue();

    /// Sets the level whose pop-up opens once the map has settled; 0 for none.
    void setOpenPopupLevel(int level) { openLevel_ = level; }
    /// Once set, this map does not ask for a rating.
    void setHasEntered(bool entered) { hasEntered_ = entered; }
    /// Asks for a rating if that is due. Otherwise opens the pop-up of the level set above, 0.2 s from now.
    void openPopupLevel();

private:
    int openLevel_ = 0;
    bool hasEntered_ = false;
};

/// The loader for the node type "LyMap".
class LyMapLoader : public SceneClassLoader<LyMap> {};
