#pragma once

#include <set>
#include <string>

namespace engine {
class Node;
class Scale9Sprite;
class Sprite;
}  // namespace engine

namespace mtp {

/// Look up the sprite's frame again by its name, in the given sprite sheets, and show what they find. The
/// sprite keeps its blend function, and its size if it was stretched. They return false if its frame has
/// no name, or if it shows only a part of the frame.
bool refreshNamedFrame(engine::Sprite* sprite, const std::set<std::string>& sheets);
bool refreshNamedFrame(engine::Scale9Sprite* sprite, const std::set<std::string>& sheets);

/// Updates a sprite after a merge. Returns false if it did nothing because the sprite has no frame to look
/// up.
using SpriteRefresh = bool (*)(engine::Sprite*, const std::set<std::string>& sheets);

/// Updates what a sprite, a progress timer or a particle system shows, keeping its blend function. Sprites
/// are passed to `refreshSprite`. Returns false for any other node, and if `refreshSprite` does.
bool refreshNode(engine::Node* node, const std::set<std::string>& sheets, SpriteRefresh refreshSprite);

}  // namespace mtp
