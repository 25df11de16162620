#pragma once

#include <string>

#include "engine/base/WeakPtr.h"
#include "engine/math/Geometry.h"

class OrvBakeNode;

/// Lets what a baked node draws move along with an attach bone of another baked node, its father. The father
/// is not retained.
class BakeBoneFollower {
public:
    void follow(const std::string& boneName, OrvBakeNode* father);
    void stop();
    /// Sets what is added to the bone's movement.
    void setDisPos(engine::Vec2 offset) { disPos_ = offset; }
    /// Sets the factors for the sum of both.
    void setScale(engine::Vec2 scale) { scale_ = scale; }

    /// Returns how far to move the drawing now. It is (0, 0) without a father.
    engine::Vec2 getOffset() const;

private:
    engine::WeakPtr<OrvBakeNode> father_;
    std::string boneName_;
    engine::Vec2 disPos_;
    engine::Vec2 scale_{1, 1};
};
