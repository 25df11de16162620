#pragma once

#include <map>
#include <string>

#include "lumora/tools/SceneBuilder.h"

namespace content {

/// Scenes, keyed by the file name that the game loads, without the extension.
using Scenes = std::map<std::string, lumora::SceneBuilder>;

// There is one function per screen. It returns the screen's scene and those of the buttons only it uses.
Scenes startScreen();

/// Adds the node of a button that shrinks while pressed, with a control of the given size at its centre.
/// Returns that node; add the button's sprites to it.
lumora::SceneNode addButton(const lumora::SceneNode& root, float width, float height);

}  // namespace content
