#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Vertex.h"
#include "engine/texture/Texture.h"
#include "skeleton/Animation.h"
#include "skeleton/Pose.h"
#include "skeleton/SkeletonDescription.h"

namespace skeleton {

class AttachmentLoader;

struct Bone {
    std::string name;
    /// The index of an earlier bone, or `none` for a root bone.
    uint16_t parent;
};

struct Slot {
    std::string name;
    uint16_t bone;
    BlendMode blend;
};

/// One bone's influence on a vertex, with the position in that bone's space. The vertex is the weighted
/// average of all its bound points.
struct BoundPoint {
    engine::Vec2 position;
    float weight;
    uint16_t bone;
    uint16_t vertex;
};

/// A textured triangle mesh. A plain image is stored as a mesh too.
struct Attachment {
    std::string name;
    /// The name of its image in the atlas.
    std::string picture;
    /// Null if the image is missing, in which case nothing is drawn.
    engine::RefPtr<engine::Texture> texture;
    engine::Color4F color;
    /// The bound points of all vertices, in no particular order. Each vertex has at least one.
    std::vector<BoundPoint> points;
    std::vector<engine::Tex2F> texCoords;
    std::vector<uint16_t> triangles;
};

struct Skin {
    std::string name;
    std::vector<Attachment> attachments;
    /// Maps each of the skeleton's attachment names to an index into `attachments`, or to `none`.
    std::vector<uint16_t> byName;
};

/// The data that all instances of a skeleton share: bones, slots, skins and animations. It is
/// immutable once built.
class SkeletonData : public engine::RefCounted {
public:
    /// Builds the data from a description, multiplying all lengths by `scale`. The release pool owns the
    /// result. Returns null and sets `error` if the description is invalid. Missing images are logged, and
    /// their attachments draw nothing.
    static SkeletonData* build(const SkeletonDescription& description, AttachmentLoader& loader, float scale,
                               std::string* error);

    /// Every bone comes after its parent.
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    /// Never empty. The first skin supplies any attachment that the selected skin lacks.
    std::vector<Skin> skins;
    std::vector<Animation> animations;
    Pose setupPose;

    /// Returns the index of the first skin with this name, or `none`.
    uint16_t findSkin(std::string_view name) const;
    /// Returns the animation with this name, or null if there is none. The pointer is valid for this
    /// object's lifetime.
    const Animation* findAnimation(std::string_view name) const;
};

}  // namespace skeleton
