#pragma once

#include <map>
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

    /// Returns the playback states by slot index.
    const std::map<int, BKAE_FRAME_PLAY>& getStates() const { return states_; }
    /// Returns the playback state of a slot of the model.
    BKAE_FRAME_PLAY& stateOf(const OrvSlotBakeModel& slot) {
        return *stateByIndex_[size_t(slot.getSlotIndex())];
    }
    /// Returns the vertices of the slot with this state.
    std::vector<engine::Vertex>& verticesOf(const BKAE_FRAME_PLAY& state) {
        return vertices_[size_t(state.bufferIndex)];
    }

    /// The place among the model's changes of the draw order; see
    /// OrvAnimationBakeModel::getSlotByDrawOrder().
    int drawOrderCursor = 0;
    /// By how much the slots were moved when they were last drawn.
    engine::Vec2 drawnOffset;

private:
    engine::RefPtr<OrvAnimationBakeModel> model_;  ///< owns the indices that the states refer to
    std::map<int, BKAE_FRAME_PLAY> states_;
    std::vector<BKAE_FRAME_PLAY*> stateByIndex_;  ///< states_ for quick access; gaps are null
    std::vector<std::vector<engine::Vertex>> vertices_;
};
