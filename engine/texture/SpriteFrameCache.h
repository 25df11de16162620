#pragma once

#include <memory>
#include <set>
#include <string>

#include "engine/base/Value.h"

namespace engine {

class SpriteFrame;
class Texture;

/// Sprite frames by name, and one table for each loaded sheet. A name that an earlier sheet registered stays
/// with that sheet in the plain lookup; the later sheet's own table still has its own frame.
class SpriteFrameCache {
public:
    static SpriteFrameCache* getInstance();

    /// Loads a sheet; its picture stands beside it. Missing files are tolerated with a log line, repeats are
    /// harmless.
    void addSpriteFramesWithFile(const std::string& plist);
    void addSpriteFramesWithFile(const std::string& plist, Texture* texture);
    /// The same from a property list in memory; `plist` names the sheet.
    void addSpriteFramesWithDictionary(const ValueMap& dictionary, Texture* texture,
                                       const std::string& plist);
    bool isSpriteFramesWithFileLoaded(const std::string& plist) const;

    void addSpriteFrame(SpriteFrame* frame, const std::string& name);

    /// Null, with a log line, when the name is unknown.
    SpriteFrame* getSpriteFrameByName(const std::string& name);
    /// The same without the log line.
    SpriteFrame* findSpriteFrameByName(const std::string& name) const;
    /// The frame as one of those sheets has it; null, quietly, when none of them does. With an empty set, and
    /// when none of the sheets is loaded, the plain lookup.
    SpriteFrame* getSpriteFrameByName(const std::string& name, const std::set<std::string>& plists) const;

    /// Forgets the sheet and its frames. With `onlyFromSheet` only frames whose recorded sheet is that file
    /// go. "" and unreadable sheets remove nothing.
    void removeSpriteFramesFromFile(const std::string& plist, bool onlyFromSheet = false);
    /// Takes back what addSpriteFrame() put under the name. A loaded sheet's frame of that name shows again.
    void removeSpriteFrameByName(const std::string& name);
    /// Forgets everything.
    void removeSpriteFrames();

private:
    SpriteFrameCache();

    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
