#pragma once

#include <vector>

#include "Classes/board/CandyGroup.h"
#include "Classes/game/Singleton.h"

/// Knows the moves that the board offers. It marks the pieces of large groups with the special piece that
/// they would make, makes adjacent special pieces glow, and hints at the largest group.
class CtlCandyIdel : public Singleton<CtlCandyIdel> {
public:
    void init();
    void exit() { stopTip(); }

    /// Finds the groups anew and updates their pictures. Returns whether one of them is a move.
    bool startCheckIdel();
    /// Finds the groups anew, and updates the pictures of their pieces if `withPictures` is true.
    void genAndSortCandyArray(bool withPictures);
    /// Returns whether a marked group has lost a piece since then, so that its pictures are out of date.
    bool hasSpeTipArrayIsDrop() const;

    /// Flashes the largest group now, and then every 5 s until stopTip().
    void startTip();
    void stopTip();
    /// Flashes that group once, unless the hint is disabled or a booster is being aimed.
    void startAnimation();
    /// While the hint is disabled, its timer runs but shows nothing. Each level starts with it enabled.
    void setTipEnable(bool enabled) { hintEnabled_ = enabled; }
    /// Stops the hint and takes the marks off all pieces.
    void recoverNormalCandyPic();

    /// Lets every tile play its idle animation.
    void startSpecialCandyAnim();

private:
    void changeCandyByTip(const CandyGroup& group) const;

    /// The groups of the last scan, largest first.
    std::vector<CandyGroup> groups_;
    /// The group that the running hint shows; it is kept even if the board is scanned again.
    CandyGroup hinted_;
    /// How often the running hint has flashed. Only the first flashes make a sound.
    int hintPlays_ = 0;
    bool hintEnabled_ = true;
};
