#pragma once

#include <set>
#include <string>

namespace engine {
class SpriteFrame;
}

namespace lumora {

/// Finds the images that a scene file names. Several sprite sheets may have a frame of the same name, so the
/// first of these that has it counts: the merged textures, the sheet that the file names, the sheets of the
/// scene, those beside the file, and then any other that is loaded. Image files come last.
class SceneImages {
public:
    /// Returns the named sprite frame, or one that shows an image file, which is only tried if the file names
    /// no sheet or EngineConfig::getIgnoreCCBPath() is on. If the frame is missing and `useDefault` is set,
    /// falls back to the default empty image. Returns null if nothing is found.
    engine::SpriteFrame* find(const std::string& frameName, const std::string& sheet, bool useDefault);
    /// Returns the named frame of a sprite sheet, or null if no sheet has it. The sheet that the file names
    /// is loaded if needed, but not if EngineConfig::getIgnoreCCBPath() is on.
    engine::SpriteFrame* findFrame(const std::string& frameName, const std::string& sheet);
    /// Loads the sprite sheet, unless that has been done before. Returns its path.
    std::string loadSheet(const std::string& sheet);

    /// What precedes each path in the file.
    std::string rootPath;
    /// The folder of the file, if it brings images of its own there: its full path with a "/" at the end.
    std::string folder;
    /// The area whose merged textures the scene draws from, or "".
    std::string areaId;
    /// The sheets of the scene, whatever sheet the file names.
    std::set<std::string> plists;
    /// The paths of the sheets that the file has named so far.
    std::set<std::string> loadedSheets;

private:
    engine::SpriteFrame* findOnPages(const std::string& frameName, const std::string& sheet) const;
    engine::SpriteFrame* findInNamedSheet(const std::string& frameName, const std::string& sheet);
    engine::SpriteFrame* findInOwnSheets(const std::string& frameName, const std::string& sheet);
};

}  // namespace lumora
