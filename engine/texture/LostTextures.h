#pragma once

#include <string>
#include <vector>

namespace engine {

class Texture;

/// The textures whose content was lost with the GL context. Those that are drawn are restored at once, so
/// that the first frame in the new context is complete and waits for nothing else. The others follow in the
/// background. Main thread only, unless a function says otherwise.
class LostTextures {
public:
    /// Is told of each texture that has lost its content.
    static void add(Texture* texture);
    /// Returns true once all textures are restored, or on their way.
    static bool isEmpty();
    /// Must be called when an image file that may have been loaded has been moved. Takes full paths. Any
    /// thread may call it.
    static void followFile(const std::string& from, const std::string& to);

    /// Restores those of the textures that are lost. Their files are decoded on several threads. Null
    /// pointers and duplicates are ignored.
    static void restore(const std::vector<Texture*>& textures);
    /// Restores one more texture: its file is decoded on a worker thread, and uploaded in a later frame. Does
    /// nothing while the previous one is on its way.
    static void restoreNext();
};

}  // namespace engine
