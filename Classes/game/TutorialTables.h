#pragma once

#include <string>
#include <vector>

#include "engine/math/Geometry.h"

// Cells are (column, row) on the board, rows counted downwards.

/// One step of a tutorial: the highlighted cells, the allowed taps and the text to show.
struct s_tutorial_step {
    /// 3 for a step on board cells; 0 for a step on the whole screen, optionally with a frame around a node.
    int kind = 0;
    /// The allowed taps. (x, y) is the cell to tap. If it is tapped, the cell (z, w) is highlighted and may
    /// be tapped in the next step; (-1, 0) means none. For kind 0, (x, y) is a point on the screen.
    std::vector<engine::Vec4> targets{};
    /// The cells that the dark overlay leaves uncovered.
    std::vector<engine::Vec2> cells{};
    std::vector<engine::Vec2> extraCells{};
    /// The localization key of the text, or empty for no text box.
    std::string textKey;
    /// The position of the text box. Only y is used; the box is always centred horizontally.
    engine::Vec2 textPos;
    /// Whether the text box also tells how to continue.
    bool showContinue = false;
    /// The member name of the level screen's node to draw a frame around (empty for none), and
    /// the frame's size.
    std::string nodeName{};
    engine::Size holeSize{};
};

struct s_tutorial_info {
    int level = 0;
    std::vector<s_tutorial_step> steps;
};

/// The tutorials of level set 5 (_E), of level set 3 (_C) and of all other sets, each sorted by level.
extern const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO_E;
extern const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO_C;
extern const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO;

/// A scene shown on the level screen until its button is pressed.
struct s_guide_scene {
    int kind = 0;
    std::string file;
};

/// The guide of one level, started by a custom event.
struct s_guide_info {
    int levelId = 0;
    std::string eventName;
    std::vector<s_guide_scene> scenes;
};

/// Empty, because no level has a guide.
extern const std::vector<s_guide_info> GAME_GUIDE_INFO;
