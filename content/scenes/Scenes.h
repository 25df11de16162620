#pragma once

#include <map>
#include <string>

#include "lumora/tools/SceneBuilder.h"

namespace content {

/// Scenes by the names under which the game asks for their files, without ending.
using Scenes = std::map<std::string, lumora::SceneBuilder>;

// One function for each screen, with the buttons that only it has.
Scenes startScreen();

/// Adds the part of a button that shrinks under the finger, with a control of that size in its middle. The
/// button's pictures go into it.
lumora::SceneNode addButton(const lumora::SceneNode& root, float width, float height);

}  // namespace content
