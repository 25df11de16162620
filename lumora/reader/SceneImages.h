#pragma once

#include <set>
#include <string>

namespace engine {
class SpriteFrame;
}

namespace lumora {

/// Finds the images that a scene file names, for the reader of that file.
class SceneImages {
public:
    /// Returns the named sprite frame, from the merged textures, a sheet or an image file of its own. These
    /// are loaded if needed, but not a sheet if EngineConfig::getIgnoreCCBPath() is on. If the frame is
    /// missing and `useDefault` is set, falls back to the default empty image. Returns null if nothing is
    /// found.
    engine::SpriteFrame* find(const std::string& frameName, const std::string& sheet, bool useDefault);
    /// Loads the sprite sheet, unless that has been done before. Returns its path.
    std::string loadSheet(const std::string& sheet);

    /// What precedes each path in the file.
    std::string rootPath;
    /// The area whose merged textures the scene draws from, or "".
    std::string areaId;
    /// The sheets to search first, whatever sheet the file names.
    std::set<std::string> plists;
    /// The paths of the sheets that the file has named so far.
    std::set<std::string> loadedSheets;

private:
    engine::SpriteFrame* findInSheets(const std::string& frameName, const std::string& sheet);
};

/// Loads those of the sprite sheets that are not loaded yet.
void loadSheets(const std::set<std::string>& paths);
/// Returns a frame that shows a whole image file, or null if the path is empty or the file is missing.
engine::SpriteFrame* loadPicture(const std::string& path);

}  // namespace lumora
