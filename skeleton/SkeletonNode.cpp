/*
 * Loads a skeleton, advances its animations and turns its visible slots into triangle commands.
 * Each update moves the animation state forward, poses the skeleton from it and then reports
 * completions and events to the listeners. Each draw walks the slots from back to front, gathers
 * their geometry in shared vertex and index lists, and queues one command per run of compatible
 * slots. The commands point into those lists, which therefore must not change between one draw and
 * the next.
 */
#include "skeleton/SkeletonNode.h"

#include <limits>

#include "engine/render/Renderer.h"
#include "skeleton/Atlas.h"
#include "skeleton/AttachmentLoader.h"
#include "skeleton/BinaryReader.h"
#include "skeleton/JsonReader.h"

namespace skeleton {

namespace {

// These blend functions assume that atlas pages are opaque or premultiplied. tint() premultiplies the
// vertex colours.
engine::BlendFunc blendFuncOf(BlendMode mode) {
    constexpr uint32_t oneMinusSourceColor = 0x301;
    constexpr uint32_t oneMinusSourceAlpha = 0x303;
    constexpr uint32_t destinationColor = 0x306;
    // Colours arrive multiplied by alpha, so no source factor applies alpha again. For example,
    // Screen with source 0.5 over destination 0.5 gives 0.5 + 0.5 * (1 - 0.5) = 0.75.
    switch (mode) {
        case BlendMode::Normal:
            break;
        case BlendMode::Additive:
            return {1, 1};
        case BlendMode::Multiply:
            return {destinationColor, oneMinusSourceAlpha};
        case BlendMode::Screen:
            return {1, oneMinusSourceColor};
    }
    return engine::BlendFunc::premultiplied;
}

uint8_t toByte(float fraction) {
    return engine::toByte(fraction * 255 + 0.5f);
}

}  // namespace

SkeletonNode* SkeletonNode::create() {
    return engine::create<SkeletonNode>();
}

SkeletonNode* SkeletonNode::createWithData(SkeletonData* data) {
    SkeletonNode* const node = create();
    return node->initWithData(data) ? node : nullptr;
}

SkeletonNode* SkeletonNode::createWithJsonFile(const std::string& skeletonFile, Atlas* atlas, float scale) {
    SkeletonNode* const node = create();
    return node->initWithJsonFile(skeletonFile, atlas, scale) ? node : nullptr;
}

SkeletonNode* SkeletonNode::createWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile,
                                               float scale) {
    return createWithJsonFile(skeletonFile, Atlas::create(atlasFile), scale);
}

SkeletonNode* SkeletonNode::createWithBinaryFile(const std::string& skeletonFile, Atlas* atlas, float scale) {
    SkeletonNode* const node = create();
    return node->initWithBinaryFile(skeletonFile, atlas, scale) ? node : nullptr;
}

SkeletonNode* SkeletonNode::createWithBinaryFile(const std::string& skeletonFile,
                                                 const std::string& atlasFile, float scale) {
    return createWithBinaryFile(skeletonFile, Atlas::create(atlasFile), scale);
}

bool SkeletonNode::spineFileAvailable(const std::string& skeletonFile, const std::string& atlasFile) {
    AtlasAttachmentLoader loader(Atlas::create(atlasFile));
    BinaryReader reader(loader);
    // The returned data is ignored, because only the outcome of the version check matters here.
    reader.readFile(skeletonFile);
    return reader.isVersionAccepted();
}

bool SkeletonNode::initWithData(SkeletonData* data) {
    // Both members are replaced before the null check, so a failed load also drops the previous
    // skeleton and its animations.
    state_ = AnimationState(data);
    skeleton_ = Skeleton(data);
    if (!data)
        return false;
    // This runs after both members are set, so an override can already choose animations and
    // skins. It runs again on every successful reload.
    initialize();
    return true;
}

bool SkeletonNode::initWithJsonFile(const std::string& skeletonFile, Atlas* atlas, float scale) {
    AtlasAttachmentLoader loader(atlas);
    JsonReader reader(loader);
    reader.setScale(scale);
    // A missing atlas takes the same path as an unreadable file: null data clears the node and
    // returns false.
    return initWithData(atlas ? reader.readFile(skeletonFile) : nullptr);
}

bool SkeletonNode::initWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile,
                                    float scale) {
    return initWithJsonFile(skeletonFile, Atlas::create(atlasFile), scale);
}

bool SkeletonNode::initWithBinaryFile(const std::string& skeletonFile, Atlas* atlas, float scale) {
    AtlasAttachmentLoader loader(atlas);
    BinaryReader reader(loader);
    reader.setScale(scale);
    return initWithData(atlas ? reader.readFile(skeletonFile) : nullptr);
}

bool SkeletonNode::initWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile,
                                      float scale) {
    return initWithBinaryFile(skeletonFile, Atlas::create(atlasFile), scale);
}

void SkeletonNode::setDataFile(const std::string& file) {
    dataFile_ = file;
    changeSkeleton(dataFile_, atlasFile_, 1);
}

void SkeletonNode::setAtlasFile(const std::string& file) {
    atlasFile_ = file;
    changeSkeleton(dataFile_, atlasFile_, 1);
}

// The file names are not stored here, so a later setDataFile() or setAtlasFile() combines its file
// with the last one given to the other setter.
void SkeletonNode::changeSkeleton(const std::string& skeletonFile, const std::string& atlasFile,
                                  float scale) {
    if (!skeletonFile.empty() && !atlasFile.empty())
        initWithBinaryFile(skeletonFile, atlasFile, scale);
}

const Animation* SkeletonNode::findAnimation(std::string_view name) const {
    return getSkeletonData() ? getSkeletonData()->findAnimation(name) : nullptr;
}

void SkeletonNode::onEnter() {
    Node::onEnter();
    // Each entry into the scene schedules updates again, so a caller that advances the node
    // manually must unschedule them after every entry.
    scheduleUpdate();
}

void SkeletonNode::onExit() {
    Node::onExit();
    unscheduleUpdate();
}

void SkeletonNode::update(float dt) {
    if (!getSkeletonData())
        return;
    state_.update(dt);
    showState();
    // Listeners run last, so they see this update's pose and can replace the skeleton without
    // disturbing the steps above.
    tellListeners();
}

void SkeletonNode::showState() {
    state_.apply(&skeleton_);
    skeleton_.updateMatrices();
}

void SkeletonNode::tellListeners() {
    // A listener that calls update() gets here again. Its notices stay queued, and the outer loop
    // is not re-entered.
    if (tellingListeners_)
        return;
    // A listener may release the last other reference to this node, and the members are still used
    // after the call.
    const engine::RefPtr<SkeletonNode> alive(this);
    tellingListeners_ = true;
    // The count is fixed before the first call. If two notices are queued and a listener's nested
    // update adds a third, the loop stops after two, so listeners that keep causing notices cannot
    // trap it.
    for (size_t left = state_.getNoticeCount(); left > 0; --left) {
        const std::optional<AnimationState::Notice> notice = state_.takeNotice();
        // The queue can run out early, for example when a listener loads another skeleton and so
        // replaces the state.
        if (!notice)
            break;
        // Call a copy, because the listener may replace itself.
        const TrackListener listener =
            notice->kind == AnimationState::Notice::Kind::Completion ? completeListener_ : eventListener_;
        if (listener)
            listener(notice->track, notice->name);
    }
    tellingListeners_ = false;
}

void SkeletonNode::draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) {
    // Apply animations that were set after this frame's update. Otherwise a new node would show its setup
    // pose for one frame.
    if (state_.hasNews())
        showState();
    vertices_.clear();
    indices_.clear();
    batches_.clear();
    for (const uint16_t slot : skeleton_.getPose().drawOrder)
        addSlot(slot);
    // Commands are set up only after all slots are added, because growing the vectors could move
    // the geometry and the commands themselves.
    for (size_t i = 0; i < batches_.size(); ++i) {
        Batch& batch = batches_[i];
        const bool last = i + 1 == batches_.size();
        // A batch ends where the next one starts. With batches starting at vertices 0 and 8 and 12
        // vertices in total, the counts are 8 and 4.
        const size_t vertexEnd = last ? vertices_.size() : batches_[i + 1].firstVertex;
        const size_t indexEnd = last ? indices_.size() : batches_[i + 1].firstIndex;
        const engine::Triangles triangles{&vertices_[batch.firstVertex], &indices_[batch.firstIndex],
                                          static_cast<int>(vertexEnd - batch.firstVertex),
                                          static_cast<int>(indexEnd - batch.firstIndex)};
        batch.command.init(getGlobalZOrder(), batch.texture, getGLProgramState(), batch.blend, triangles,
                           transform, flags);
        renderer->addCommand(&batch.command);
    }
}

void SkeletonNode::addSlot(uint16_t slot) {
    const size_t firstVertex = vertices_.size();
    const Attachment* const attachment = appendVertices(slot, &vertices_);
    if (!attachment)
        return;
    // The slot's vertices are already in the list but its indices are not. batchFor() relies on
    // both when it checks the room and records where a new batch starts.
    const Batch& batch = batchFor(attachment->texture.get(), getBlendFunc(slot), firstVertex);
    // Indices count from the batch's first vertex. If the batch starts at 100 and this slot at
    // 104, the attachment's index 2 becomes 6.
    const size_t offset = firstVertex - batch.firstVertex;
    for (const uint16_t index : attachment->triangles)
        indices_.push_back(static_cast<uint16_t>(offset + index));
}

const Attachment* SkeletonNode::appendVertices(uint16_t slot, std::vector<engine::Vertex>* vertices) {
    const Attachment* const attachment = skeleton_.getAttachment(slot);
    if (!attachment || !attachment->texture || attachment->triangles.empty())
        return nullptr;
    const engine::Color4B color = tint(skeleton_.getPose().slots[slot].color, attachment->color);
    if (color.a == 0)
        return nullptr;
    skeleton_.computeVertices(*attachment, &positions_);
    for (size_t i = 0; i < positions_.size(); ++i)
        vertices->push_back({positions_[i].x, positions_[i].y, 0, color, attachment->texCoords[i]});
    return attachment;
}

engine::BlendFunc SkeletonNode::getBlendFunc(uint16_t slot) const {
    return blendFuncOf(getSkeletonData()->slots[slot].blend);
}

const SkeletonNode::Batch& SkeletonNode::batchFor(engine::Texture* texture, engine::BlendFunc blend,
                                                  size_t firstVertex) {
    constexpr size_t mostVertices = std::numeric_limits<uint16_t>::max();
    // Only the last batch is considered, because joining an earlier one would break the
    // back-to-front order. The size includes the new slot: 65000 vertices plus 600 exceed 65535,
    // so that slot opens a new batch and its indices still fit in 16 bits.
    const bool fits = !batches_.empty() && batches_.back().texture == texture &&
                      batches_.back().blend == blend &&
                      vertices_.size() - batches_.back().firstVertex <= mostVertices;
    if (!fits)
        batches_.push_back({texture, blend, firstVertex, indices_.size(), {}});
    return batches_.back();
}

engine::Color4B SkeletonNode::tint(const engine::Color4F& slot, const engine::Color4F& attachment) const {
    const engine::Color4F node = engine::toColor4F(toColor4B(getDisplayedColor(), getDisplayedOpacity()));
    // Alpha is multiplied into each colour channel as well. With white everywhere and a slot alpha
    // of 0.5, every channel becomes 127.5 + 0.5 = 128.
    const float alpha = slot.a * attachment.a * node.a;
    return {toByte(slot.r * attachment.r * node.r * alpha), toByte(slot.g * attachment.g * node.g * alpha),
            toByte(slot.b * attachment.b * node.b * alpha), toByte(alpha)};
}

}  // namespace skeleton
