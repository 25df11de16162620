#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Value.h"

namespace engine {

class SpriteFrame;
class Texture;

/// Returns how many pixels a sprite sheet stores for each point of a frame's width and height: the frame's
/// own "scaleRatio", or else that of the sheet's metadata. It is 1 if neither has a valid one.
float scaleRatioOf(const ValueMap& frame, const ValueMap& metadata);

/// A cache of sprite frames, with one global table by name and one table for each loaded sprite sheet. If two
/// sheets use the same name, the global table keeps the earlier sheet's frame, and the later one is found
/// only through its own sheet's table.
class SpriteFrameCache {
public:
    static SpriteFrameCache* getInstance();

    /// Loads a sprite sheet and the image next to it. A missing file is logged and skipped. Does nothing if
    /// the sheet is already loaded.
    void addSpriteFramesWithFile(const std::string& plist);
    void addSpriteFramesWithFile(const std::string& plist, Texture* texture);
    /// Does the same for several sheets, which takes less time than one after the other.
    void addSpriteFramesWithFiles(const std::vector<std::string>& plists);
    /// Loads a sprite sheet from a property list in memory and registers it under the name `plist`.
    void addSpriteFramesWithDictionary(const ValueMap& dictionary, Texture* texture,
                                       const std::string& plist);
    /// Returns whether the sheet is loaded, and not replaced since.
    bool isSpriteFramesWithFileLoaded(const std::string& plist) const;
    /// Must be called when files with the names of loaded sheets may have come to light, as after a hot
    /// update. Such a sheet is loaded anew, and takes the place of the earlier one, when it is added the next
    /// time or by loadReplacedSheets(). Until then lookups return the earlier frames, and whoever shows those
    /// keeps them.
    void noticeReplacedSheets();
    /// Takes some time if there are such sheets, so call it behind a loading screen.
    void loadReplacedSheets();

    /// Retains `frame` under `name`, replacing any previous frame, and renames it. Does nothing if
    /// it is null.
    void addSpriteFrame(SpriteFrame* frame, const std::string& name);

    /// Returns the frame, which the cache owns. Logs a message and returns null if the name is unknown.
    SpriteFrame* getSpriteFrameByName(const std::string& name);
    /// Returns the frame, or null if the name is unknown. Logs nothing.
    SpriteFrame* findSpriteFrameByName(const std::string& name) const;
    /// Works the same, but if several sheets have a frame of that name, returns the one of `sheet`.
    SpriteFrame* findSpriteFrameByName(const std::string& name, const std::string& sheet) const;
    /// Returns the frame from a loaded sheet whose path begins with `folder`, which ends in "/", or null if
    /// none has it. Logs nothing.
    SpriteFrame* findSpriteFrameInFolder(const std::string& name, const std::string& folder) const;
    /// Returns the frame from one of the given sheets, or null if none of them has it. Logs nothing. Uses the
    /// global table instead if the set is empty or none of its sheets is loaded.
    SpriteFrame* getSpriteFrameByName(const std::string& name, const std::set<std::string>& plists) const;

    /// Removes a sheet and its frames. If `onlyFromSheet` is true, a frame of the same name that came from
    /// elsewhere stays in the global table. Does nothing if the sheet is not loaded.
    void removeSpriteFramesFromFile(const std::string& plist, bool onlyFromSheet = false);
    /// Removes the frame that addSpriteFrame() registered under `name`. If a loaded sheet has a frame with
    /// that name, lookups return that frame again.
    void removeSpriteFrameByName(const std::string& name);
    /// Removes all frames and sheets.
    void removeSpriteFrames();

private:
    SpriteFrameCache();

    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
