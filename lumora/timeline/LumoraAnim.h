#pragma once

#include <map>
#include <string>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"
#include "engine/math/Geometry.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/timeline/ORVKeyframe.h"

namespace lumora {

/// An animation loaded from a file that holds one node's tracks in one sequence. It can be run on any node.
/// Its motion path is scaled and rotated to fit the start and end positions that the caller sets.
class LumoraAnim : public engine::RefCounted {
public:
    /// Loads the animation from `path`, with the extension replaced by ".orvanim". Returns null, and logs
    /// why, if the file cannot be read or animates nothing.
    static LumoraAnim* createFromAnimFile(const std::string& path);
    bool init(const std::string& path);

    /// Sets where the path starts. Both the start and the end position are in the coordinates of the animated
    /// node's parent, and default to those in the file.
    void setStartPosition(engine::Vec2 position) { startPosition_ = position; }
    engine::Vec2 getStartPosition() const { return startPosition_; }
    void setEndPosition(engine::Vec2 position) { endPosition_ = position; }
    engine::Vec2 getEndPosition() const { return endPosition_; }

    /// Returns an action that plays all tracks in parallel, owned by the release pool. If `orientToPath` is
    /// set, the node rotates to face its direction of travel along curved segments.
    engine::FiniteTimeAction* getAction(bool orientToPath) const;

private:
    using PropKeyframes = engine::RefVector<ORVKeyframe>;

    void _initPropKeyframes(ORVAnimationManager& player, engine::Node* node,
                            const ORVAnimationManager::Tracks& tracks);
    /// Returns the position keyframes, or an empty list if there are none.
    const PropKeyframes& getPath() const;
    engine::FiniteTimeAction* makePathStep(const ORVKeyframe& from, const ORVKeyframe& to,
                                           bool orientToPath) const;

    engine::Vec2 startPosition_;
    engine::Vec2 endPosition_;
    float duration_ = 0;
    // The keyframes of each property, extended to the end of the sequence.
    std::map<std::string, PropKeyframes> propKeyframes_;
};

}  // namespace lumora
