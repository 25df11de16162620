/*
 * Describes the screen on which a level is played, and the notices that pass over it. levelRoot
 * wraps levelScreen, which stacks background, panel and tools, the booster shade, and then the
 * board with its effect layers; the order of the calls makes that stack. Smaller scenes such as
 * the score star and the pause button are placed by the keys that levelScenes gives them. The
 * tips, warnings and banner are scenes of their own, each with named timelines. The constants for
 * the panel are shared with levelLabels, whose labels must lie where the panel has them.
 */
#include <cmath>
#include <numbers>

#include "content/scenes/Scenes.h"

namespace content {

namespace {

// ---- Placing

/// Returns a position that is measured from the middle of the parent's top edge, downwards.
SceneValue belowTop(float y) {
    return position(50, y, PositionReferenceCorner::TopLeft, PositionUnit::Percent, PositionUnit::Points);
}

// The counterpart of belowTop: halfway across the parent, and y points up from its bottom edge.
SceneValue aboveBottom(float y) {
    return position(50, y, PositionReferenceCorner::BottomLeft, PositionUnit::Percent, PositionUnit::Points);
}

/// The board lies a little below the middle, to make room for the panel.
SceneValue boardCenter() {
    return percentOfParent(50, 47.5f);
}

SceneNode addMember(const SceneNode& parent, const std::string& name, const SceneValue& place) {
    return parent.child("CCNode").member(name, ofRoot).set("position", place);
}

/// Adds layers that the game gives the size and the scale of the board.
void addBoardLayers(const SceneNode& parent, std::initializer_list<const char*> names) {
    // The layers are added in the order of the list, so with equal z orders a later name is drawn
    // over an earlier one. The anchor in the middle makes them scale around the point where they
    // are placed.
    for (const char* name : names)
        addMember(parent, name, position(0, 0)).set("anchorPoint", point(0.5f, 0.5f));
}

/// Adds the four goal cells NAME1 to NAME4 in a row around (x, y).
void addGoalRow(const SceneNode& parent, const std::string& name, float x, float y, float spacing) {
    // Cell i lies at spacing * (i - 1.5), which centres the four on x: a spacing of 86 gives -129,
    // -43, 43 and 129.
    const SceneNode row = addGroup(parent, x, y).member("nd_order", ofRoot);
    for (int i = 0; i < 4; i++)
        addScene(row, name + std::to_string(i + 1), "IG_CellGoal", spacing * (static_cast<float>(i) - 1.5f),
                 0);
}

/// Adds a wrapped sweet with words on it.
SceneNode addRibbon(const SceneNode& parent, const std::string& colour, const std::string& words,
                    float y = 0) {
    const SceneNode ribbon = addGroup(parent, 0, y);
    addPicture(ribbon, sheets::level, "level_ribbon_" + colour + ".png", 0, 0, half);
    addPhrase(ribbon, titleFont, words, 0, 4, 1, 400);
    return ribbon;
}

// ---- The screen

// Where the panel is, and what is on it, measured from its centre.
constexpr float panelDrop = 110;
// These values place the texts and goals both in addPanel and in levelLabels. Writing a number
// directly into one of the two would pull the labels apart from the panel.
constexpr float movesX = -212;
constexpr float movesY = -2;
constexpr float levelY = -52;
constexpr float goalsX = 89;
constexpr float goalsY = 19;
constexpr float goalSpacing = 86;
constexpr float goalCountDrop = 33;  // As in GoalCell.cpp.

void addPanel(const SceneNode& root) {
    constexpr float barLeft = -87;
    constexpr float barWidth = 352;
    constexpr float barY = -64;
    const SceneNode panel = addGroup(root).set("position", belowTop(panelDrop));
    addPicture(panel, sheets::level, "level_panel.png", 0, 0, half);
    addPicture(addGroup(panel), sheets::level, "level_score_fill.png", barLeft + barWidth / 2, barY, half)
        .member("spScoreProgress", ofRoot);
    // The shares are measured along the bar from its left end: 0.3 lies at -87 + 352 * 0.3 = 18.6,
    // 0.8 at 194.6 and 1.0 at 265, the right end. The counter goes up before it is used, so the
    // names start at gameStar1.
    int star = 0;
    for (const float share : {0.3f, 0.8f, 1.0f})
        addScene(panel, "gameStar" + std::to_string(++star), "level_star", barLeft + barWidth * share, barY);

    const SceneNode moves = addMember(panel, "nd_move", position(movesX, 0));
    addPhrase(moves, textFont, "moves", 0, 46, 0.52f, 110);
    addText(moves, titleFont, "30", 0, movesY, 1.05f).member("lbMoveLimit", ofRoot);
    addPhrase(moves, textFont, "panel_level", 0, levelY, 0.4f, 100).member("lbLevel", ofRoot);

    // An empty node at the same point as the centre of the goal row, so the two must move
    // together.
    addMember(panel, "goal_pos", position(goalsX, goalsY));
    addGoalRow(panel, "ptPassCondition", goalsX, goalsY, goalSpacing);
}

/// Adds the shade that leaves only the board lit while a booster is aimed.
void addBoosterShade(SceneBuilder& scene, const SceneNode& root) {
    constexpr float seconds = 0.2f;
    constexpr int dark = 160;
    // "boost in" and "end" both darken to 160, and "boost out" starts from that same value, so the
    // shade does not jump. "init" has no length and sets the opacity to 0 at once, which clears
    // the shade without a fade.
    root.child("CCLayerColor")
        .set("contentSize", wholeParent())
        .set("color", color3(23, 10, 58))
        .set("opacity", byte(0))
        .animate(scene.sequence("boost in", seconds), "opacity", fadeIn(0, seconds, dark))
        .animate(scene.sequence("boost out", seconds), "opacity", fadeOut(0, seconds, dark))
        .animate(scene.sequence("end", seconds), "opacity", fadeIn(0, seconds, dark))
        .animate(scene.sequence("init", 0), "opacity", hold(byte(0)));
}

SceneBuilder levelScreen() {
    SceneBuilder scene;
    const SceneNode root = screenRoot(scene, "LyGame");
    // The background reaches beyond the screen, so that no edge shows when a blast shakes it.
    addPicture(addMember(root, "imgBg", aboveBottom(0)), sheets::loose, "bg_ig_1.jpg", 0, -28, 0.7f)
        .member("bgSprite", ofRoot);
    const SceneNode behindShade = addSafeArea(root);
    addPanel(behindShade);
    addScene(behindShade, "gameTools", "IG_GameTools").set("position", aboveBottom(0));
    // Must come between the two safe areas. The shade then covers the background, the panel and
    // the tools that were added before it, while the board and its effects, added after it, stay
    // bright.
    addBoosterShade(scene, root);
    // The game orders these by their z orders, so they have one parent.
    const SceneNode inFront = addSafeArea(root);
    addScene(inFront, "tilemap", "IG_TileMap").set("position", boardCenter());
    addScene(inFront, "btnSetting", "level_btn_pause")
        .set("position", position(58, 60, PositionReferenceCorner::BottomRight));
    addMember(inFront, "boostoutAnimNd", boardCenter());
    // The outer node fixes the place, 250 below the top, and the inner one starts at its origin,
    // so the inner one can move without losing that place.
    addMember(addMember(inFront, "moveLeftParentNd", belowTop(250)), "moveLeftNd", position(0, 0));
    // Uses the same centre as the tile map above, so that effects land on the cells they belong
    // to. Moving one without the other would shift them apart.
    addBoardLayers(addMember(inFront, "candyEfxNd", boardCenter()),
                   {"lyEfxParticleBehind", "lyEfxCollectBehind", "lyEfxBehind", "lyEfxAOBehind",
                    "lyEfxOOBehind", "lyScore", "lyEfx", "lyEfxTools", "lyEfxOOFront", "lyEfxAOFront",
                    "lyEfxFront", "lyEfxParticleFront", "lyEfxCollectFront"});
    // These four points lie a quarter of the screen's width beyond its sides, at -25 and 125
    // percent, so what is sent there ends out of sight. They hang on the root and not on a safe
    // area, because they are measured against the whole screen.
    addMember(root, "leftRemoveNode", percentOfParent(-25, 15));
    addMember(root, "rightRemoveNode", percentOfParent(125, 15));
    addMember(root, "leftFlyNode", percentOfParent(-25, 75));
    addMember(root, "rightFlyNode", percentOfParent(125, 75));
    return scene;
}

SceneBuilder levelRoot() {
    SceneBuilder scene;
    addScene(screenRoot(scene, "WylGameLayer"), "lyGame", "lyGame");
    return scene;
}

SceneBuilder board() {
    SceneBuilder scene;
    addBoardLayers(pointRoot(scene, "IG_TileMap"),
                   {"lyEdge", "lyBoxBottom1", "lyBoxBottom2", "lyCandyNormal", "lyBox1", "lyBox2", "lySnow1",
                    "lySnow2", "lyCandyConnect", "lyCandyHVB", "lyCandyRainbow", "lyCandyTop", "lyCandyLock",
                    "lyCandyPuzzle", "lyStaticObjOO", "lyStaticObj", "lyTouch"});
    return scene;
}

SceneBuilder scoreStar() {
    SceneBuilder scene;
    const SceneSequence enable = scene.sequence("enable", 0.6f);
    const SceneNode root = pointRoot(scene);
    addPicture(root, sheets::level, "level_star_off.png", 0, 0, half * 0.7f);
    // Rests at scale 0, so the dim star shows alone until "enable" plays. The lit star then
    // overshoots to full size at 0.25 seconds and settles at half, which is larger than the dim
    // one, so it covers it. Its turn of 144 degrees ends at the same moment.
    addPicture(root, sheets::level, "level_star_on.png", 0, 0, 0)
        .animate(enable, "scale",
                 {{0, scaled(0), EasingType::BackOut},
                  {0.25f, scaled(1), EasingType::SineInOut},
                  {0.6f, scaled(half)}})
        .animate(enable, "rotation", change(0, 0.6f, degrees(-144), degrees(0), EasingType::BackOut));
    return scene;
}

SceneBuilder pauseButton() {
    SceneBuilder scene;
    addPicture(addButton(pointRoot(scene, "QCoreBtn"), 100, 100), sheets::level, "level_pause.png", 0, 0,
               half);
    return scene;
}

// ---- What passes over the screen

SceneBuilder goalTip() {
    constexpr float seconds = 1.7f;
    constexpr float slide = 0.35f;
    constexpr float away = 800;
    SceneBuilder scene;
    const SceneSequence in = scene.sequence("in", seconds);
    // The plate rests 800 to the left, out of the way. It slides in until 0.35 seconds, stands
    // still until 1.35 and leaves to the right by 1.7, so a longer stay needs only a larger value
    // of seconds.
    const SceneNode plate =
        addGroup(addStage(screenRoot(scene, "LyGameTip")), -away, 0)
            .animate(
                in, "position",
                change(0, slide, position(-away, 0), position(0, 0), EasingType::BackOut) +
                    change(seconds - slide, slide, position(0, 0), position(away, 0), EasingType::BackIn));
    addPicture(plate, sheets::level, "level_tip.png", 0, 0, half);
    addRibbon(plate, "purple", "goals_collect", 108).set("scale", scaled(0.65f));
    addGoalRow(addGroup(plate).set("scale", scaled(1.25f)), "lyGoal", 0, -4, 104);
    return scene;
}

/// The labels of the panel alone, in the places that they have on it.
SceneBuilder levelLabels() {
    SceneBuilder scene;
    const SceneNode root = addSafeArea(screenRoot(scene, "LyGameLabel"));
    // Uses the same drop and safe area as the panel in addPanel, so positions measured from the
    // panel's centre hold here too.
    const SceneNode labels = addMember(root, "labelRoot", belowTop(panelDrop));
    addText(labels, titleFont, "30", movesX, movesY, 1.05f).member("lbMoveLimit", ofRoot);
    addText(labels, textFont, "1", movesX, levelY, 0.4f).member("lbLevel", ofRoot);
    // Repeats the sum of addGoalRow and adds the drop of the count inside a cell: the labels lie
    // at x = -40, 46, 132 and 218, and at y = 19 - 33 = -14. The size 0.48 is that of the count in
    // GoalCell.cpp.
    for (int i = 0; i < 4; i++)
        addText(labels, titleFont, "0", goalsX + goalSpacing * (static_cast<float>(i) - 1.5f),
                goalsY - goalCountDrop, 0.48f)
            .member("cellGoal" + std::to_string(i + 1) + "_label", ofRoot);
    return scene;
}

SceneBuilder movesLeftWarning() {
    constexpr float seconds = 1.6f;
    SceneBuilder scene;
    const SceneNode root = pointRoot(scene);
    // Both ribbons lie on the same spot at scale 0, and each grows only in its own timeline,
    // "moveLeft10" or "moveLeft5". The number is also the end of the text's key, so the three uses
    // must agree.
    for (const auto& [moves, colour] : {std::pair("10", "purple"), std::pair("5", "orange")}) {
        addRibbon(root, colour, std::string("moves_left_") + moves)
            .set("scale", scaled(0))
            .animate(scene.sequence(std::string("moveLeft") + moves, seconds), "scale",
                     popIn(0, 0.3f, 0.7f) + popOut(seconds - 0.3f, 0.3f, 0.7f));
    }
    return scene;
}

SceneBuilder movesEcho() {
    constexpr float seconds = 0.5f;
    SceneBuilder scene;
    const SceneSequence move = scene.sequence("move", seconds);
    addText(pointRoot(scene), titleFont, "30", 0, 0, 1)
        .member("lbMoveLimit", ofRoot)
        .animate(move, "scale", change(0, seconds, scaled(1), scaled(2), EasingType::CubicOut))
        .animate(move, "opacity", fadeOut(0, seconds));
    return scene;
}

SceneBuilder reshuffleNotice() {
    SceneBuilder scene;
    // The ribbon is gone at 1.15 seconds, shortly before the timeline ends at 1.2.
    addRibbon(pointRoot(scene), "purple", "shuffle")
        .set("scale", scaled(0))
        .animate(scene.sequence("change", 1.2f), "scale", popIn(0, 0.35f, 1.3f) + popOut(0.85f, 0.3f, 1.3f));
    return scene;
}

/// Throws candies from the middle in all directions.
void addCandyShower(const SceneNode& stage, const SceneSequence& timeline) {
    constexpr int count = 30;
    for (int i = 0; i < count; i++) {
        // The golden angle spreads them evenly without a visible pattern.
        const float angle = static_cast<float>(i) * std::numbers::pi_v<float> * (3 - std::sqrt(5.0f));
        // Later candies fly further and start later: the first reaches 220 from 0.15 seconds on,
        // the last 481 from 1.02. With its flight of 1.4 seconds the last one ends at 2.42, so the
        // timeline must be longer than that. More candies would push this end back by 0.03 seconds
        // each.
        const float reach = 220 + 9 * static_cast<float>(i);
        const float start = 0.15f + 0.03f * static_cast<float>(i);
        const float size = 0.35f + 0.1f * static_cast<float>(i % 3);
        // Scale 0 keeps a candy hidden until its turn. It grows within 0.2 seconds and shrinks
        // over the last 0.3 of its flight, so it vanishes just as it arrives. The pictures run
        // through 1 to 6, and neighbours spin in opposite directions.
        addPicture(stage, sheets::candies, "candy_1_" + std::to_string(i % 6 + 1) + "_1.png", 0, 0, 0)
            .animate(timeline, "position",
                     change(start, 1.4f, position(0, 0),
                            position(reach * std::cos(angle), reach * std::sin(angle)), EasingType::CubicOut))
            .animate(timeline, "rotation", change(start, 1.4f, degrees(0), degrees(i % 2 ? 200 : -200)))
            .animate(timeline, "scale", popIn(start, 0.2f, size) + popOut(start + 1.1f, 0.3f, size));
    }
}

SceneBuilder winBanner() {
    // The game opens the win dialog after 3 seconds, so the banner leaves as the dialog comes.
    constexpr float seconds = 3.2f;
    SceneBuilder scene;
    const SceneSequence win = scene.sequence("youwin", seconds);
    const SceneNode stage = addStage(screenRoot(scene));
    // The rays go first, so that candies and ribbon are drawn over them. Their fade ends with the
    // timeline at 3.2 seconds, while the ribbon has shrunk away at 3.15.
    addPicture(stage, sheets::level, "level_rays.png", 0, 0, 3)
        .set("opacity", byte(0))
        .animate(win, "opacity", fadeIn(0, 0.4f) + fadeOut(seconds - 0.4f, 0.4f))
        .animate(win, "rotation", change(0, seconds, degrees(0), degrees(60)));
    addCandyShower(stage, win);
    addRibbon(stage, "orange", "level_won")
        .set("scale", scaled(0))
        .animate(win, "scale", popIn(0, 0.45f, 1.1f) + popOut(seconds - 0.35f, 0.3f, 1.1f))
        .animate(win, "rotation", swing(seconds, 2, degrees(-3), degrees(3)));
    return scene;
}

// The keys are the names that addScene uses above, as for "level_star" and "IG_TileMap", so
// renaming one means changing both places.
Scenes levelScenes() {
    Scenes scenes;
    scenes.emplace("wylGameLayer", levelRoot());
    scenes.emplace("lyGame", levelScreen());
    scenes.emplace("IG_TileMap", board());
    scenes.emplace("level_star", scoreStar());
    scenes.emplace("level_btn_pause", pauseButton());
    scenes.emplace("lyGameTip", goalTip());
    scenes.emplace("lyGame_label", levelLabels());
    scenes.emplace("IG_MoveLeft", movesLeftWarning());
    scenes.emplace("IG_game1", movesEcho());
    scenes.emplace("efxChange", reshuffleNotice());
    scenes.emplace("efx_BonusTime", winBanner());
    return scenes;
}

const SceneSource source(levelScenes);

}  // namespace

}  // namespace content
