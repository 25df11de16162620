#pragma once

#include "Classes/board/BoardGeometry.h"
#include "Classes/game/Singleton.h"

/// Breaks the groups of boxes. A group always breaks as a whole, so it need not be remembered: it is the
/// boxes that are connected on the board.
class CtlCandyBox : public Singleton<CtlCandyBox> {
public:
    /// Breaks the group of the box in `cell` if none of its boxes has a pearl any more.
    void checkGroupAt(const Cell& cell) const;
};
