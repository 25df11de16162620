#pragma once

#include <string>

#include "Classes/DarvCore/QCoreLayer.h"

/// The button of one level on the map. It shows the level as passed, current or locked. It takes no touches
/// itself: the map's table calls onPlay().
class IG_LevelNormal : public QCoreLayer {
public:
    /// Creates a button without a level, owned by the release pool. Returns null if the scene file cannot be
    /// read.
    static IG_LevelNormal* Layer();

    IG_LevelNormal();

    /// Makes this the button of `level`, shows that level's state and has the map build its number label.
    void initLevel(int level);
    /// Takes another level number and plays the timeline for that level's state and kind.
    void updateLevel(int level);
    int getLevel() const { return level_; }

    /// A disabled button ignores onPlay().
    void setBtnDisable(bool disabled) { disabled_ = disabled; }
    bool getBtnDisable() const { return disabled_; }

    /// Opens the level's pop-up, or offers a free life if the player has none. Does nothing if the level is
    /// locked.
    void onPlay();

    /// Returns the suffix of the timelines for the level's kind, such as "_normal".
    static std::string getAnimName(int level);

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

    /// The number of live buttons.
    static int _levelnormalCnt;

protected:
    ~IG_LevelNormal() override;

private:
    /// Returns whether this is the button of `giftLevel` and the player has not passed it.
    bool holdsGiftOf(int giftLevel) const;
    /// Returns the timeline that updateLevel() plays, or an empty name for none.
    std::string timelineFor(int level) const;
    void showStars(int count);

    int level_ = 0;
    bool disabled_ = false;
};

/// The loader for the node type "IG_LevelNormal".
class IG_LevelNormalLoader : public SceneClassLoader<IG_LevelNormal> {};
