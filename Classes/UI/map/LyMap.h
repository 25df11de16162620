#pragma once

#include <functional>
#include <string>
#include <vector>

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
    using Vec2 = engine::Vec2;

    /// Creates a map without its screen, owned by the release pool. Returns null if the scene file cannot be
    /// read.
    static LyMap* Layer();

    LyMap();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;

    // ---- Levels

    /// Returns the lower left corner of the level's place on the map.
    static Vec2 getPositionByLevel(int level);
    /// Returns the suffix of the button timelines for the level's kind.
    static std::string getAnimName(int level);

    /// Returns the level's button, which its page owns, or null unless that page is in view.
    IG_LevelNormal* getLevelButton(int level) const;
    /// Returns the level's number label, which the map owns, or null if its page has never been in view. The
    /// label is in the scene only while its page is.
    engine::Label* getLevelLabel(int level) const;
    /// Puts the label of level `index` + 1 on the map. A new label is hidden; one that was built before is
    /// reused as it is.
    void createLevelLabel(int index);
    /// Makes the level's label visible, if it has been built.
    void showLevelLabel(int level);

    // ---- Scrolling

    /// These scroll the level to the middle of the screen.
    void setOffsetToLevel(int level);
    void setOffsetToLevelInDuration(int level, float seconds);
    /// Returns the lowest offset of a map that ends at the next multiple of 20 levels as x, and the negative
    /// distance from that level to the lock as y.
    static Vec2 getLockPositionY();
    /// Returns the same for the level under the lock, which is the next multiple of 50.
    static Vec2 getLockPositionYNew();

    // ---- The hero and the lock

    void initHeroPosition();
    void initLockMapPosition();
    /// Returns where the hero stands for a level whose place is `position`.
    Vec2 correctHeroPos(Vec2 position, int level) const;
    /// Shakes the node around `position` for a third of a second, and leaves it there.
    static void nodeShake(engine::Node* node, Vec2 position);

    // ---- Moving on after a won level

    /// Returns whether the player has won the level at which the hero stands, so that the map will
    /// walk it on.
    static bool isUnlockDue();
    /// Celebrates the won level and walks the hero on if that is due, and then calls openPopupLevel().
    void processUnlockInfo();
    /// Stores that the level is open, and starts the walk.
    void playUnlockAnim(int level);
    /// Opens the newest level's button, walks the hero to it and then calls openPopupLevel(). The hero does
    /// not walk unless that button and the one before it are in view.
    void moveToNextLevel();
    /// Walks the hero to the newest level at once.
    void heroMoveToNextLevel();

    /// Sets the level whose pop-up opens once the map has settled; 0 for none.
    void setOpenPopupLevel(int level) { openLevel_ = level; }
    /// Once set, this map does not ask for a rating.
    void setHasEntered(bool entered) { hasEntered_ = entered; }
    /// Asks for a rating if that is due. Otherwise opens the pop-up of the level set above, 0.2 s from now.
    /// Neither opens over another dialog.
    void openPopupLevel();

    // ---- The power system

    /// Opens the power screen, unless one is open.
    static void enterToPowerSystem();
    /// Gives the player one power fruit.
    static void flyFruit();
    /// Disables the button, if there is one.
    static void flyPowerAndUnlockLevel(IG_LevelNormal* button);

    // ---- The table's data source and delegate

    int64_t numberOfCellsInTableView(TableViewSmooth* table) override;
    engine::Size tableCellSizeForIndex(TableViewSmooth* table, int64_t index) override;
    Cell* tableCellAtIndex(TableViewSmooth* table, int64_t index) override;
    void tableCellWillRecycle(TableViewSmooth* table, Cell* cell) override;
    void tableCellTouched(TableViewSmooth* /*table*/, Cell* /*cell*/) override {}
    void scrollViewDidScroll(ScrollViewSmooth* view) override;
    void scrollViewDidZoom(ScrollViewSmooth* /*view*/) override {}

protected:
    ~LyMap() override;

private:
    /// What the map shows of one level.
    struct LevelEntry {
        engine::RefPtr<engine::Label> label;
        engine::WeakPtr<IG_LevelNormal> button;
    };

    bool hasEntry(int level) const { return level >= 1 && level <= std::ssize(levels_); }
    void createTable();
    engine::Label* buildLevelLabel(int level) const;
    /// Stretches an x position about the middle of the map, as the table is stretched on a wide screen.
    float fitX(float x) const;
    void setLockOpacity(int opacity);

    void celebrate(int level);
    /// Returns the position of the button in the hero's parent.
    Vec2 heroPositionAt(const IG_LevelNormal& button) const;
    /// Moves the hero after `delay` seconds, waits a moment, and calls `then`.
    void walkHero(float delay, Vec2 target, std::function<void()> then);
    /// Shows the level's number and records that the hero stands there.
    void settleHeroAt(int level);
    void arriveAt(int level);
    /// Plays the tip about the pre-level boosters before the walk. Returns false if none is due.
    bool openBoostOutTip();

    void moveOnWithPower(int level, Vec2 target);
    /// Moves the hero quickly, and calls `then` after a further `pause` in seconds.
    void slideHero(Vec2 target, float pause, std::function<void()> then);
    void arriveWithLives(int level);
    void introducePower(int level);

    engine::RefPtr<CustomTableView> table_;
    engine::RefPtr<engine::Layer> labelLayer_;
    engine::RefPtr<QCoreLayer> hero_;
    engine::RefPtr<QCoreLayer> lock_;
    /// The parent of everything that scrolls with the table but is drawn over it.
    engine::RefPtr<engine::Node> ndEfx_;

    /// Indexed by level - 1. The last page has one button more than there are levels.
    std::vector<LevelEntry> levels_;
    /// The y position of the lock, where the part of the map that can be seen ends.
    float top_ = 0;
    int openLevel_ = 0;
    bool hasEntered_ = false;
};

/// The loader for the node type "LyMap".
class LyMapLoader : public SceneClassLoader<LyMap> {};
