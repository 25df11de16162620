/*
 * Allocates the vertices, indices and play states for all slots of an animation. The constructor
 * first adds up the sizes, then gives each slot its state and its part of the shared vertices, in
 * the order of the keys.
 */
#include "lumora/bake/BakeSlots.h"

#include <algorithm>

namespace {

/// Returns the largest number of indices that any frame has.
size_t countIndices(const OrvSlotBakeModel& slot) {
    size_t most = 0;
    for (const OrvSlotBakeModel::Indices& indices : slot.getIndicesArray())
        most = std::max(most, indices.size());
    return most;
}

}  // namespace

BakeSlots::BakeSlots(OrvAnimationBakeModel* model, const BakeAttachments& attachments) : model_(model) {
    const std::vector<int>& keys = model->getAllSlotKey();
    size_t vertexCount = 0;
    size_t indexCount = 0;
    for (const int key : keys) {
        const OrvSlotBakeModel& slot = *model->getSlotFromKey(key);
        vertexCount += size_t(slot.getVertCount());
        // A slot uses one list of indices per frame, so room for its longest is enough.
        indexCount += countIndices(slot);
    }
    vertices_.resize(vertexCount);
    indices_.resize(indexCount);

    // The states get their final number now, as stateByIndex_ keeps pointers to them that a later
    // resize could invalidate.
    states_.resize(keys.size());
    engine::Vertex* nextVertex = vertices_.data();
    for (size_t i = 0; i < keys.size(); ++i) {
        const OrvSlotBakeModel& slot = *model->getSlotFromKey(keys[i]);
        BKAE_FRAME_PLAY& state = states_[i];
        slot.initBKAE_FRAME_PLAY(&state);
        state.drawAttachedFirst = attachments.find(slot.getSlotName()) != nullptr;
        state.bufferIndex = static_cast<int>(i);
        buffers_.emplace_back(nextVertex, slot.getVertCount());
        nextVertex += slot.getVertCount();
        const auto index = size_t(slot.getSlotIndex());
        // Grows but never shrinks, so the slots' indices may come in any order: index 5 makes room
        // for six entries.
        stateByIndex_.resize(std::max(stateByIndex_.size(), index + 1));
        stateByIndex_[index] = &state;
    }
}

std::map<int, BKAE_FRAME_PLAY> BakeSlots::copyStates() const {
    std::map<int, BKAE_FRAME_PLAY> states;
    // Relies on each key being the index of its slot, under which the constructor stored the
    // state.
    for (const int key : model_->getAllSlotKey())
        states[key] = *stateByIndex_[size_t(key)];
    return states;
}
