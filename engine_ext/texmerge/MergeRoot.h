#pragma once

namespace engine {
class Node;
class Sprite;
}  // namespace engine

namespace mtp {

struct NewSheets;

/// Makes the tree below `root` show the merged pages each time a merge of the root's area has ended. Call it
/// once, for the root of a loaded scene. Trees below other merge roots are left to those.
void followMerges(engine::Node* root);

/// Applies the merge result to a node and its descendants, up to the next merge roots.
void recursiveProcessNode(engine::Node* node, const NewSheets& pages);
/// Makes one node show the merged pages, or the reduced font. Returns true if it is a picture that could be
/// looked up.
bool processNode(engine::Node* node, const NewSheets& pages);
/// Shows the sprite's image from the merged pages if they have it. An image that was loaded from a file is
/// looked up by the file's name. Returns false if there is no name to look up, or the image is not merged.
bool processSprite(engine::Sprite* sprite, const NewSheets& pages);

}  // namespace mtp
