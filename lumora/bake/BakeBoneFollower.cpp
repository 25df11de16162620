/*
 * Turns the movement of a father's bone into an offset for the drawing.
 */
#include "lumora/bake/BakeBoneFollower.h"

#include "lumora/bake/OrvBakeNode.h"

using engine::Vec2;

void BakeBoneFollower::follow(const std::string& boneName, OrvBakeNode* father) {
    father_ = father;
    boneName_ = boneName;
}

void BakeBoneFollower::stop() {
    father_ = nullptr;
    boneName_.clear();
}

Vec2 BakeBoneFollower::getOffset() const {
    const OrvBakeNode* const father = father_.get();
    if (!father)
        return {};
    // The scale applies to the sum: a movement of 10 plus 2, scaled by 0.5, gives 6.
    const Vec2 moved = father->getFatherBoneOffset(boneName_) + disPos_;
    return {moved.x * scale_.x, moved.y * scale_.y};
}
