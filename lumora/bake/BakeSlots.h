#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Vertex.h"
#include "lumora/bake/BakeAttachments.h"
#include "lumora/bake/OrvAnimationBakeModel.h"

/// What one node needs to draw the slots of an animation: the playback state and the vertices of each.
class BakeSlots : public engine::RefCounted {
public:
    /// Prepares the slots for the start of `model` and retains it.
    BakeSlots(OrvAnimationBakeModel* model, const BakeAttachments& attachments);

    /// Returns a copy of the playback states, by slot index.
    std::map<int, BKAE_FRAME_PLAY> copyStates() const;
    /// Returns the playback state of a slot of the model.
    BKAE_FRAME_PLAY& stateOf(const OrvSlotBakeModel& slot) {
        return *stateByIndex_[size_t(slot.getSlotIndex())];
    }
    /// Returns the vertices of the slot with this state.
    std::span<engine::Vertex> verticesOf(const BKAE_FRAME_PLAY& state) const {
        return buffers_[size_t(state.bufferIndex)];
    }
    /// Returns room for the indices of all slots.
    uint16_t* getIndices() { return indices_.data(); }

    /// By how much the slots were moved when they were last drawn.
    engine::Vec2 drawnOffset;

private:
    engine::RefPtr<OrvAnimationBakeModel> model_;  ///< owns the indices that the states refer to
    // The states and the vertices of all slots lie in the first draw order. Most frames draw them in this
    // order, which is quick to read and lets the slots share draw commands.
    std::vector<BKAE_FRAME_PLAY> states_;
    std::vector<engine::Vertex> vertices_;
    std::vector<std::span<engine::Vertex>> buffers_;  ///< the part of vertices_ that belongs to each state
    std::vector<BKAE_FRAME_PLAY*> stateByIndex_;      ///< by slot index; gaps are null
    std::vector<uint16_t> indices_;
};
