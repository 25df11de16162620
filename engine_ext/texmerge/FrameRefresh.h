#pragma once

#include <set>
#include <string>

namespace engine {
class Node;
class Scale9Sprite;
class Sprite;
}  // namespace engine

namespace mtp {

class ModArea;

/// Where the pictures on screen are to be looked up again.
struct NewSheets {
    std::set<std::string> names;
    /// The merge area whose pages these are, or null. Only pictures that it has merged move to them, because
    /// others may have the same name.
    const ModArea* area = nullptr;
};

/// Look up the sprite's frame again by its name, in the given sprite sheets, and show what they find. The
/// sprite keeps its blend function, and its size if it was stretched. They return false if its frame has
/// no name or was not merged, or if it shows only a part of the frame.
bool refreshNamedFrame(engine::Sprite* sprite, const NewSheets& sheets);
bool refreshNamedFrame(engine::Scale9Sprite* sprite, const NewSheets& sheets);

/// Updates a sprite after a merge. Returns false if it did nothing because the sprite has no frame to look
/// up.
using SpriteRefresh = bool (*)(engine::Sprite*, const NewSheets& sheets);

/// Updates what a sprite, a progress timer or a particle system shows, keeping its blend function. Sprites
/// are passed to `refreshSprite`. Returns false for any other node, and if `refreshSprite` does.
bool refreshNode(engine::Node* node, const NewSheets& sheets, SpriteRefresh refreshSprite);

}  // namespace mtp
