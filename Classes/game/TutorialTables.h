#pragma once

#include <string>
#include <vector>

#include "engine/math/Geometry.h"

// Cells are (column, row) on the board, rows counted downwards.

/// One step of a tutorial: what is lit, what may be tapped and what the text box says.
struct s_tutorial_step {
    /// 3: cells of the board. 0: the screen, perhaps with a frame around one of its nodes.
    int kind = 0;
    /// The cell to tap (x, y), and one (z, w) that is lit and may be tapped in the next step if this one was;
    /// (-1, 0) for none. With kind 0 a point of the screen stands in place of the first cell.
    std::vector<engine::Vec4> taps{};
    /// Cells that the dark mask leaves open.
    std::vector<engine::Vec2> highlightedCells{};
    std::vector<engine::Vec2> extraCells{};
    /// Key of the text; empty for no text box.
    std::string textKey;
    /// The text box stands at this height; it is centred whatever x says.
    engine::Vec2 descriptionPosition;
    /// The text box also says how to go on.
    bool hint = false;
    /// Member name of the node of the level screen that gets a frame, and the frame's size; empty for none.
    std::string anchorNode{};
    engine::Size anchorSize{};
};

struct s_tutorial_info {
    int levelId = 0;
    std::vector<s_tutorial_step> steps;
};

/// The tutorials of the level sets 5, 3 and all others, in ascending order of levels.
extern const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO_E;
extern const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO_C;
extern const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO;

/// A scene shown on the level screen until its button is pressed.
struct s_guide_scene {
    int kind = 0;
    std::string file;
};

/// The guide of one level, begun by a custom event.
struct s_guide_info {
    int levelId = 0;
    std::string eventName;
    std::vector<s_guide_scene> scenes;
};

/// No level has a guide.
extern const std::vector<s_guide_info> GAME_GUIDE_INFO;
