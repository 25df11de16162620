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
    /// An earlier bone, or none.
    uint16_t parent;
};

struct Slot {
    std::string name;
    uint16_t bone;
    BlendMode blend;
};

/// A point of an attachment that moves with a bone. A vertex lies at the weighted mean of its points.
struct BoundPoint {
    engine::Vec2 position;
    float weight;
    uint16_t bone;
    uint16_t vertex;
};

/// Triangles with one texture. Pictures and meshes are the same here.
struct Attachment {
    std::string name;
    /// The name of its picture.
    std::string picture;
    /// Null when the picture is missing; then nothing is drawn.
    engine::RefPtr<engine::Texture> texture;
    engine::Color4F color;
    /// Ascending by vertex.
    std::vector<BoundPoint> points;
    std::vector<engine::Tex2F> texCoords;
    std::vector<uint16_t> triangles;
};

struct Skin {
    std::string name;
    std::vector<Attachment> attachments;
    /// For each attachment name of the skeleton the index of what this skin shows, or none.
    std::vector<uint16_t> byName;
};

/// All that skeletons of one kind share: bones, slots, skins and animations. Never changed once it is built.
class SkeletonData : public engine::RefCounted {
public:
    /// Makes data from what a file says, with lengths multiplied by `scale`. Owned by the release pool. Null,
    /// and the reason in `error`, when the description contradicts itself. Missing pictures are logged and
    /// draw nothing.
    static SkeletonData* build(const SkeletonDescription& description, AttachmentLoader& loader, float scale,
                               std::string* error);

    /// Each bone stands behind its parent.
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    /// At least one; it shows wherever the chosen skin has nothing.
    std::vector<Skin> skins;
    std::vector<Animation> animations;
    Pose setupPose;

    /// The index of the first one of that name, or none.
    uint16_t findSkin(std::string_view name) const;
    /// Null when there is none. Lives as long as the data.
    const Animation* findAnimation(std::string_view name) const;
};

}  // namespace skeleton
