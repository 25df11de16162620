#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"
#include "engine/math/Geometry.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/timeline/ORVKeyframe.h"

namespace lumora {

/// An animation file: the tracks of one node in one sequence, to be run on any node. Its path is stretched
/// and turned to lead from a start to an end of the caller's choice.
class LumoraAnim : public engine::RefCounted {
public:
    /// The name's extension does not count. Never null: a file that cannot be used is told in the log and
    /// gives an animation that does nothing.
    static LumoraAnim* createFromAnimFile(const std::string& path);
    bool init(const std::string& path);

    /// In the coordinates of the parent of the node that will be animated; at first as in the file.
    void setStartPosition(engine::Vec2 position) { startPosition_ = position; }
    engine::Vec2 getStartPosition() const { return startPosition_; }
    void setEndPosition(engine::Vec2 position) { endPosition_ = position; }
    engine::Vec2 getEndPosition() const { return endPosition_; }

    /// All tracks side by side, owned by the release pool. With `orientToPath` the node turns to where it
    /// goes.
    engine::FiniteTimeAction* getAction(bool orientToPath) const;

private:
    using PropKeyframes = engine::RefVector<ORVKeyframe>;

    void _initPropKeyframes(ORVAnimationManager& player, engine::Node* node,
                            const ORVAnimationManager::Tracks& tracks);
    /// The keyframes of the path, or none.
    const PropKeyframes& getPath() const;
    engine::FiniteTimeAction* makePathStep(const ORVKeyframe& from, const ORVKeyframe& to,
                                           bool orientToPath) const;

    engine::Vec2 startPosition_;
    engine::Vec2 endPosition_;
    float duration_ = 0;
    // Each property from time 0 to the end.
    std::map<std::string, PropKeyframes> propKeyframes_;
};

}  // namespace lumora
