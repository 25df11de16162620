/*
 * Turns a SkeletonDescription into SkeletonData and checks its numbers and indices on the way.
 * build() goes through sizes, bones, slots, skins and animations in this order, and each step
 * relies on what earlier ones have checked and stored: meshes are bound with the setup matrices of
 * the bones, and draw orders are compared with the one made from the slots. The checks go through
 * require(), which keeps the first message, and a failed one ends the build with the data half
 * filled. Eased keyframes are flattened into linear ones that hold absolute values.
 */
#include "skeleton/SkeletonBuilder.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "skeleton/AttachmentLoader.h"

namespace skeleton {

namespace {

using engine::Color4F;
using engine::Size;
using engine::Vec2;

// Every skin has an entry for every attachment name, so without a limit a small file could demand a huge
// amount of memory.
constexpr size_t maxSkinEntries = 1 << 22;

// The number of line segments that approximate an easing curve.
constexpr int curvePieces = 10;

bool isFinite(Vec2 v) {
    return std::isfinite(v.x) && std::isfinite(v.y);
}

bool isFinite(const Color4F& c) {
    return std::isfinite(c.r) && std::isfinite(c.g) && std::isfinite(c.b) && std::isfinite(c.a);
}

bool isFinite(const BoneTransform& t) {
    return isFinite(t.position) && std::isfinite(t.rotation) && isFinite(t.scale) && isFinite(t.shear);
}

// Evaluates one coordinate of a cubic Bezier curve from 0 to 1 with the control values `a` and `b`.
float curveAt(float t, float a, float b) {
    const float rest = 1 - t;
    // The end points 0 and 1 are built in: the term for 0 vanishes, and t * t * t is the one for
    // 1. With t = 0.5, a = 0 and b = 1 the sum is 0 + 0.375 + 0.125 = 0.5.
    return 3 * rest * rest * t * a + 3 * rest * t * t * b + t * t * t;
}

// Returns the upper left corner of the trimmed image within the untrimmed one.
Vec2 trimmedCorner(const AtlasRegion& region) {
    const Size size = region.getTrimmedSize();
    // The offset moves the trimmed image away from the centre of the untrimmed one. Its y points
    // up, while the result counts downwards: with heights of 100 and 40 and an offset of 5, the
    // corner is at 30 - 5 = 25.
    return {(region.originalSize.width - size.width) / 2 + region.offset.x,
            (region.originalSize.height - size.height) / 2 - region.offset.y};
}

// Returns the atlas page's texture coordinate for a point of the untrimmed image. `fraction` is the point in
// normalized coordinates, from the image's upper left corner.
engine::Tex2F texCoordOf(const AttachmentLoader::Picture& picture, Vec2 fraction) {
    const AtlasRegion& region = *picture.region;
    const Vec2 inPicture(fraction.x * region.originalSize.width, fraction.y * region.originalSize.height);
    const Vec2 point = inPicture - trimmedCorner(region);
    // A rotated region lies on the page turned clockwise by a quarter, so the image's x runs down
    // the page and its y runs left from the right edge. A region at (10, 20) with a width of 30
    // maps the point (5, 8) to (10 + 30 - 8, 20 + 5) = (32, 25).
    const Vec2 onPage = region.rotated ? Vec2(region.x + region.width - point.y, region.y + point.x)
                                       : Vec2(region.x + point.x, region.y + point.y);
    return {onPage.x / picture.page->size.width, onPage.y / picture.page->size.height};
}

// Returns the four vertices of the quad that shows the trimmed image.
std::vector<MeshVertex> cornersOf(const AtlasRegion& region, const BoneTransform& place) {
    const BoneMatrix matrix = BoneMatrix::of(place);
    const Size whole = region.originalSize;
    const Size size = region.getTrimmedSize();
    const Vec2 corner = trimmedCorner(region);
    std::vector<MeshVertex> vertices;
    // The corners go round from the upper left one, and the triangles in buildAttachment() depend
    // on this order.
    for (const Vec2 side : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
        const Vec2 point(corner.x + side.x * size.width, corner.y + side.y * size.height);
        // Positions count from the centre of the untrimmed image with y pointing up, so trimming
        // does not shift the picture. In an image of 100 by 50, the point (0, 0) becomes (-50, 25)
        // before `place` is applied.
        vertices.push_back({matrix.apply({point.x - whole.width / 2, whole.height / 2 - point.y}),
                            {point.x / whole.width, point.y / whole.height}});
    }
    return vertices;
}

}  // namespace

bool SkeletonBuilder::require(bool condition, const char* error) {
    if (!condition && error_.empty())
        error_ = error;
    return condition;
}

bool SkeletonBuilder::build(SkeletonData* data) {
    data_ = data;
    return checkSizes() && buildBones() && buildSlots() && buildSkins() &&
           std::all_of(description_.animations.begin(), description_.animations.end(),
                       [this](const AnimationDescription& animation) { return buildAnimation(animation); });
}

bool SkeletonBuilder::checkSizes() {
    const size_t largest =
        std::max({description_.bones.size(), description_.slots.size(), description_.attachmentNames.size(),
                  description_.skins.size(), description_.animations.size()});
    // The counts have to stay below `none`, so that indices fit into uint16_t and `none` remains
    // free as a marker. This is tested before the product, which therefore cannot overflow. 1000
    // skins with 4000 names need 4,000,000 entries and pass; with 5000 names they are refused.
    return require(std::isfinite(scale_), "the scale is no number") &&
           require(largest < none &&
                       description_.skins.size() * description_.attachmentNames.size() <= maxSkinEntries,
                   "too many bones, slots, skins or animations");
}

bool SkeletonBuilder::buildBones() {
    for (const BoneDescription& bone : description_.bones) {
        // Only bones added so far are valid parents. This rules out cycles and gives
        // computeMatrices() the order it needs.
        if (!require(bone.parent == none || bone.parent < data_->bones.size(),
                     "a bone stands in front of its parent") ||
            !require(isFinite(bone.setup), "a bone's place is no number")) {
            return false;
        }
        data_->bones.push_back({bone.name, bone.parent});
        data_->setupPose.bones.push_back(bone.setup);
        // Only the position is a length, so rotation, scale and shear are not scaled.
        data_->setupPose.bones.back().position *= scale_;
    }
    computeMatrices(data_->bones, data_->setupPose, &setupMatrices_);
    return true;
}

bool SkeletonBuilder::showsOn(uint16_t attachmentName, uint16_t slot) const {
    // `none` shows nothing and therefore fits any slot. For other values the range has to be
    // tested before the entry is read.
    return attachmentName == none || (attachmentName < description_.attachmentNames.size() &&
                                      description_.attachmentNames[attachmentName].slot == slot);
}

bool SkeletonBuilder::buildSlots() {
    for (const SlotDescription& slot : description_.slots) {
        const auto index = static_cast<uint16_t>(data_->slots.size());
        if (!require(slot.bone < data_->bones.size(), "a slot has no bone") ||
            !require(showsOn(slot.attachment, index), "a slot shows what belongs to another one") ||
            !require(isFinite(slot.color), "a slot's colour is no number")) {
            return false;
        }
        data_->slots.push_back({slot.name, slot.bone, slot.blend});
        data_->setupPose.slots.push_back({slot.color, slot.attachment});
        // The setup order becomes 0, 1, 2 and so on, which checkDrawOrder() relies on.
        data_->setupPose.drawOrder.push_back(index);
    }
    // buildAttachment() uses these slot indices without testing them again.
    return require(
        std::all_of(description_.attachmentNames.begin(), description_.attachmentNames.end(),
                    [this](const AttachmentName& name) { return name.slot < data_->slots.size(); }),
        "an attachment has no slot");
}

bool SkeletonBuilder::buildSkins() {
    // At least one skin has to exist, because a Skeleton starts with skin 0 and falls back to it
    // for missing attachments.
    if (description_.skins.empty())
        return buildSkin({});
    return std::all_of(description_.skins.begin(), description_.skins.end(),
                       [this](const SkinDescription& skin) { return buildSkin(skin); });
}

bool SkeletonBuilder::buildSkin(const SkinDescription& description) {
    Skin& skin = data_->skins.emplace_back();
    skin.name = description.name;
    skin.byName.assign(description_.attachmentNames.size(), none);
    if (!require(description.attachments.size() < none, "a skin has too many attachments"))
        return false;
    for (const AttachmentDescription& attachment : description.attachments) {
        if (!require(attachment.name < skin.byName.size(), "an attachment has no name"))
            return false;
        // The index is taken before the attachment is added below. If a name occurs twice in a
        // skin, the later attachment replaces the earlier one here.
        skin.byName[attachment.name] = static_cast<uint16_t>(skin.attachments.size());
        if (!buildAttachment(attachment, &skin.attachments.emplace_back()))
            return false;
    }
    return true;
}

bool SkeletonBuilder::buildAttachment(const AttachmentDescription& description, Attachment* attachment) {
    const AttachmentName& name = description_.attachmentNames[description.name];
    attachment->name = name.name;
    attachment->picture = description.picture;
    attachment->color = description.color;
    if (!require(isFinite(description.color) && isFinite(description.place),
                 "an attachment's place or colour is no number")) {
        return false;
    }
    const AttachmentLoader::Picture picture = loader_.findPicture(description.picture);
    // A missing picture is logged but does not fail the build. The attachment then stays without
    // vertices and triangles.
    if (!picture.region) {
        engine::log("Skeleton: no picture \"%s\"", description.picture.c_str());
        return true;
    }
    attachment->texture = picture.page->texture;

    AttachmentDescription mesh = description;
    // Without vertices the attachment is a plain picture, and only then does its place position
    // it. Clearing the weights makes bindVertices() fix all four corners to the slot's bone.
    if (mesh.vertices.empty()) {
        mesh.vertices = cornersOf(*picture.region, description.place);
        mesh.triangles = {0, 3, 1, 1, 3, 2};
        mesh.weights.clear();
    }
    for (const MeshVertex& vertex : mesh.vertices)
        attachment->texCoords.push_back(texCoordOf(picture, vertex.texCoord));
    attachment->triangles = mesh.triangles;
    return bindVertices(mesh, data_->slots[name.slot].bone, attachment);
}

bool SkeletonBuilder::bindVertices(const AttachmentDescription& description, uint16_t slotBone,
                                   Attachment* attachment) {
    const size_t vertexCount = description.vertices.size();
    const std::vector<uint16_t>& triangles = description.triangles;
    if (!require(vertexCount < none, "a mesh has too many vertices") ||
        !require(
            triangles.size() % 3 == 0 && std::all_of(triangles.begin(), triangles.end(),
                                                     [=](uint16_t vertex) { return vertex < vertexCount; }),
            "a mesh has a broken triangle")) {
        return false;
    }

    // The sums need a pass of their own, since a weight can be normalized only when all weights of
    // its vertex are known. Weights of 3 and 1 end up as 0.75 and 0.25.
    std::vector<float> sums(vertexCount);
    for (const VertexWeight& weight : description.weights) {
        // Zero and negative weights are refused, so a sum of 0 further down means a vertex without
        // weights. The area must not be 0 because invert() divides by it.
        if (!require(weight.vertex < vertexCount && weight.bone < data_->bones.size() &&
                         std::isfinite(weight.weight) && weight.weight > 0,
                     "a mesh has a broken weight") ||
            !require(setupMatrices_[weight.bone].area() != 0, "a mesh hangs on a bone without extent")) {
            return false;
        }
        sums[weight.vertex] += weight.weight;
    }
    for (const VertexWeight& weight : description.weights) {
        // Vertices are given in the space of the slot's bone. Going through the skeleton's space
        // into that of the weight's bone keeps the vertex, in the setup pose, where the
        // description puts it.
        const Vec2 position = description.vertices[weight.vertex].position * scale_;
        const Vec2 inSkeleton = setupMatrices_[slotBone].apply(position);
        attachment->points.push_back({setupMatrices_[weight.bone].invert(inSkeleton),
                                      weight.weight / sums[weight.vertex], weight.bone, weight.vertex});
    }
    for (size_t i = 0; i < vertexCount; ++i) {
        if (!require(isFinite(description.vertices[i].position) && isFinite(description.vertices[i].texCoord),
                     "a vertex is no number")) {
            return false;
        }
        // A vertex without weights follows the slot's bone alone, and its position is already in
        // that bone's space.
        if (sums[i] == 0) {
            attachment->points.push_back(
                {description.vertices[i].position * scale_, 1, slotBone, static_cast<uint16_t>(i)});
        }
    }
    return true;
}

template <typename Key>
bool SkeletonBuilder::takeTimes(const std::vector<Key>& keys, Animation* animation) {
    // Starting at 0 refuses negative times. Equal times are allowed, so two keys at the same time
    // can make a jump.
    float last = 0;
    for (const Key& key : keys) {
        if (!require(std::isfinite(key.time) && key.time >= last, "the keys of a timeline go back in time"))
            return false;
        last = key.time;
    }
    // An animation lasts at least until its last key: a duration of 1 with a last key at 1.5
    // becomes 1.5. An empty list changes nothing.
    animation->duration = std::max(animation->duration, last);
    return true;
}

bool SkeletonBuilder::buildAnimation(const AnimationDescription& description) {
    Animation& animation = data_->animations.emplace_back();
    animation.name = description.name;
    animation.duration = description.duration;
    if (!require(std::isfinite(description.duration) && description.duration >= 0,
                 "an animation's duration is no number")) {
        return false;
    }
    for (const ValueTimelineDescription& timeline : description.values) {
        // The times are checked first because buildTimeline() interpolates between neighbouring
        // keys.
        if (!takeTimes(timeline.keys, &animation) || !buildTimeline(timeline, &animation))
            return false;
    }
    for (const AttachmentTimeline& timeline : description.attachments) {
        if (!takeTimes(timeline.keys, &animation) || !checkAttachments(timeline))
            return false;
    }
    for (const DrawOrderKey& key : description.drawOrders) {
        if (!checkDrawOrder(key))
            return false;
    }
    animation.attachments = description.attachments;
    animation.drawOrders = description.drawOrders;
    animation.events = description.events;
    return takeTimes(description.drawOrders, &animation) && takeTimes(description.events, &animation);
}

bool SkeletonBuilder::checkAttachments(const AttachmentTimeline& timeline) {
    return require(
        timeline.slot < data_->slots.size() &&
            std::all_of(timeline.keys.begin(), timeline.keys.end(),
                        [&](const AttachmentKey& key) { return showsOn(key.attachment, timeline.slot); }),
        "an animation shows what a slot does not have");
}

bool SkeletonBuilder::checkDrawOrder(const DrawOrderKey& key) {
    // Sorting turns a complete order into 0, 1, 2 and so on. For three slots, {2, 0, 1} passes,
    // while {2, 2, 0} becomes {0, 2, 2} and fails.
    std::vector<uint16_t> sorted = key.slots;
    std::sort(sorted.begin(), sorted.end());
    return require(sorted == data_->setupPose.drawOrder, "a draw order does not name every slot once");
}

bool SkeletonBuilder::buildTimeline(const ValueTimelineDescription& description, Animation* animation) {
    const size_t targets = description.channel == Channel::Color ? data_->slots.size() : data_->bones.size();
    if (!require(description.target < targets, "a timeline moves what does not exist") ||
        !require(!description.keys.empty(), "a timeline has no keys")) {
        return false;
    }
    // All timelines of an animation share the two arrays, so each one remembers where its times
    // and values begin.
    const auto firstTime = static_cast<uint32_t>(animation->times.size());
    const auto firstValue = static_cast<uint32_t>(animation->values.size());
    const int width = widthOf(description.channel);
    for (size_t i = 0; i < description.keys.size(); ++i) {
        const ValueKey& key = description.keys[i];
        if (!require(std::all_of(key.values, key.values + 4, [](float v) { return std::isfinite(v); }) &&
                         isFinite(key.easing.from) && isFinite(key.easing.to),
                     "a key is no number")) {
            return false;
        }
        addKey(description, key.time, key.values, animation);
        if (i + 1 == description.keys.size())
            break;
        // Playback only interpolates linearly. A step therefore becomes an extra keyframe at the next
        // keyframe's time, and a curve becomes several line segments.
        const ValueKey& next = description.keys[i + 1];
        // With the value 5 at time 1 and 9 at time 2, a step gives the keys (1, 5), (2, 5) and (2,
        // 9).
        if (key.easing.kind == Easing::Kind::Stepped)
            addKey(description, next.time, key.values, animation);
        for (int piece = 1; key.easing.kind == Easing::Kind::Curve && piece < curvePieces; ++piece) {
            const float t = static_cast<float>(piece) / curvePieces;
            // Control values between 0 and 1 keep x from running backwards, so the times stay in
            // order. y is not limited and may overshoot the next value.
            const float x = curveAt(t, std::clamp(key.easing.from.x, 0.0f, 1.0f),
                                    std::clamp(key.easing.to.x, 0.0f, 1.0f));
            const float y = curveAt(t, key.easing.from.y, key.easing.to.y);
            float values[4];
            for (int n = 0; n < width; ++n)
                values[n] = key.values[n] + (next.values[n] - key.values[n]) * y;
            // Rounding could lift x slightly above 1, which would place this key after the next
            // one. Between the value 10 at time 1 and 20 at time 3, x = y = 0.5 adds 15 at time 2.
            addKey(description, key.time + (next.time - key.time) * std::min(x, 1.0f), values, animation);
        }
    }
    // The count includes the extra keys: two keyframes joined by a curve make 1 + 9 + 1 = 11.
    const auto keyCount = static_cast<uint32_t>(animation->times.size() - firstTime);
    animation->timelines.push_back(
        {description.channel, description.target, keyCount, firstTime, firstValue});
    return true;
}

// Keyframes are relative to the setup pose, except for colours: rotation, position and shear are
// added, and scale is multiplied. A setup rotation of 30 and a key of 15 give 45; a setup scale of
// 2 and a key of 1.5 give 3.
void SkeletonBuilder::addKey(const ValueTimelineDescription& timeline, float time, const float* values,
                             Animation* animation) const {
    animation->times.push_back(time);
    std::vector<float>& result = animation->values;
    const Pose& setup = data_->setupPose;
    const uint16_t target = timeline.target;
    switch (timeline.channel) {
        case Channel::Rotation:
            result.push_back(setup.bones[target].rotation + values[0]);
            break;
        case Channel::Position:
            // buildBones() has already scaled the setup position, so only the key's value is
            // scaled here.
            result.push_back(setup.bones[target].position.x + values[0] * scale_);
            result.push_back(setup.bones[target].position.y + values[1] * scale_);
            break;
        case Channel::Scale:
            result.push_back(setup.bones[target].scale.x * values[0]);
            result.push_back(setup.bones[target].scale.y * values[1]);
            break;
        case Channel::Shear:
            result.push_back(setup.bones[target].shear.x + values[0]);
            result.push_back(setup.bones[target].shear.y + values[1]);
            break;
        case Channel::Color:
            result.insert(result.end(), values, values + 4);
            break;
    }
}

SkeletonData* SkeletonData::build(const SkeletonDescription& description, AttachmentLoader& loader,
                                  float scale, std::string* error) {
    auto* data = new SkeletonData();
    // With autorelease() the object needs no delete when the build fails. A caller that keeps the
    // result has to hold a reference to it, as Skeleton does.
    data->autorelease();
    SkeletonBuilder builder(description, loader, scale);
    if (builder.build(data))
        return data;
    *error = builder.getError();
    return nullptr;
}

}  // namespace skeleton
