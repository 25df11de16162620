#pragma once

#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

/// Plays the timelines of a binary scene. Unlike those of other scenes, its particle tracks animate the
/// engine's own particle systems, and the speed applies to the end of a sequence too.
class BinAnimationManager final : public ORVAnimationManager {
public:
    /// The scene file that the player was built from, as the reader opened it.
    std::string getCCBFileName() const { return getORVFileName(); }
    void setCCBFileName(const std::string& name) { setORVFileName(name); }

    engine::FiniteTimeAction* getAction(ORVKeyframe* from, ORVKeyframe* to, const std::string& property,
                                        engine::Node* node) override;
    /// Returns null if no track of the node in that sequence has two keyframes.
    engine::FiniteTimeAction* getNodeAniByName(const char* sequenceName, engine::Node* node,
                                               engine::Vec2 offset) override;

protected:
    /// If `tween` is above 0, the property moves to the value during that time.
    void setAnimatedProperty(const std::string& name, engine::Node* node, const engine::Value& value,
                             engine::RefCounted* object, float tween) override;
    engine::FiniteTimeAction* makeSoundAction(const engine::Value& sound) override;
    engine::Action* makeCompletionTimer(engine::ActionInterval* timer) override;
};

}  // namespace lumora
