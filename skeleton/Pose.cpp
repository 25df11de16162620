/*
 * Blends one pose into another bone by bone and slot by slot, with plain linear steps for
 * everything but rotation.
 */
#include "skeleton/Pose.h"

#include <cmath>

namespace skeleton {

namespace {

float blend(float from, float to, float amount) {
    return from + (to - from) * amount;
}

}  // namespace

void Pose::blendTowards(const Pose& other, float amount) {
    for (size_t i = 0; i < bones.size(); ++i) {
        BoneTransform& bone = bones[i];
        const BoneTransform& target = other.bones[i];
        bone.position = bone.position.lerp(target.position, amount);
        // remainder() brings the difference into the range from -180 to 180. From 350 to 10 it
        // turns -340 into 20, so an amount of 0.5 gives 360, not 180. The result is not wrapped
        // back.
        bone.rotation += std::remainder(target.rotation - bone.rotation, 360.0f) * amount;
        bone.scale = bone.scale.lerp(target.scale, amount);
        bone.shear = bone.shear.lerp(target.shear, amount);
    }
    for (size_t i = 0; i < slots.size(); ++i) {
        engine::Color4F& color = slots[i].color;
        const engine::Color4F& target = other.slots[i].color;
        color = {blend(color.r, target.r, amount), blend(color.g, target.g, amount),
                 blend(color.b, target.b, amount), blend(color.a, target.a, amount)};
    }
}

}  // namespace skeleton
