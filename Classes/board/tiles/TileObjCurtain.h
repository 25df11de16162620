#pragma once

#include "Classes/board/tiles/TileObj.h"
#include "engine/base/WeakPtr.h"

class Figure;

/// One cell of a curtain, which locks a run of cells in a column. A hit on any part rolls the curtain up by
/// one cell. The top part, whose data is above 0, draws all of it, and opens last.
class TileObjCurtain : public TileObj {
public:
    static constexpr TILE_TYPE tileType = TILE_TYPE_CURTAIN;
    /// The group number of a part that has left its group, and opens at its next hit.
    static constexpr int opening = -1;
    /// The group number of a part that hangs from no top part. It ignores hits.
    static constexpr int noGroup = -2;

    bool isTop() const { return top_; }
    /// The index of the part's group in CtlTileObjCurtain.
    int getGroupNum() const { return group_; }
    void setGroupNum(int group) { group_ = group; }

    /// This may hit the part's own tile again before it returns.
    bool beat() override;
    /// Opens the cell of a lower part, or rolls a top part up by one cell.
    void realBeat();

    /// Sets the number of cells that a top part covers.
    void initLenUI(int length);
    /// Chooses between the pictures for the board's top edge and those for anywhere else.
    void setPrefixStr(bool atTopEdge);

private:
    void initUI(int data) override;
    /// Returns the name of the animation that shows the current length.
    std::string getPose() const;
    void showPose();
    void rollUp();
    void endRollUp();

    bool top_ = false;
    int group_ = noGroup;
    // Only a top part has these.
    int length_ = 0;
    bool atTopEdge_ = true;
    engine::WeakPtr<Figure> view_;
};
