#pragma once

#include <array>
#include <vector>

#include "Classes/board/outline/Game9PalacesConstruct.h"
#include "Classes/game/Singleton.h"

class TileObjPuzzle;

/// Joins the puzzle slots that touch into groups, chooses the slot that each puzzle piece fills, clears the
/// groups that are full, and draws the outlines around the others.
class CtlTileObjPuzzle : public Singleton<CtlTileObjPuzzle> {
public:
    /// Finds the groups. Call it once all tiles exist.
    void init();
    /// Places the outlines on `layer`, which is invisible from then until playInAnim(). Does nothing in a
    /// level without slots.
    void build(engine::Node* layer);
    void exit();

    /// These fade the outlines' layer in or out.
    void playInAnim();
    void playOutAnim();
    /// Hides the outlines of one cell.
    void melt(const Cell& cell);

    /// Sends a part from the cell `from` to the group that lacks the fewest. Does nothing if no slot is
    /// empty.
    void beatPuzzle(const Cell& from);
    /// Returns the number of slots to which no part has been sent yet.
    int getPuzzleNum() const;
    /// Hides the pieces under those slots. Each is shown again when its group clears.
    void hideCandy() const;
    /// Returns whether the place has a cell with a slot.
    static bool queryPuzzle(const Cell& cell);

private:
    using Slots = std::vector<engine::WeakPtr<TileObjPuzzle>>;

    struct Group {
        /// All of its slots, in the order in which they were found.
        Slots slots;
        /// Those to which no part has been sent yet.
        Slots open;
    };

    /// The tray lies under the slots and the rim over them. The flash shows only while a group clears.
    enum OutlineId { tray, rim, flash, outlineCount };

    /// Adds the slot in `cell`, and all that are connected to it, to the last group.
    void findGroups(const Cell& cell, board::PerCell<bool>* visited);
    /// Returns null if all groups are full.
    Group* chooseGroup();
    void complete(int group);
    void reBuild();

    /// By group number.
    std::vector<Group> groups_;
    /// An outline is null if the level has no slots or its pictures are missing.
    std::array<engine::RefPtr<Game9PalacesConstruct>, outlineCount> outlines_;
};
