#include "lumora/bake/BakeSlots.h"

BakeSlots::BakeSlots(OrvAnimationBakeModel* model, const BakeAttachments& attachments) : model_(model) {
    for (const int key : model->getAllSlotKey()) {
        const OrvSlotBakeModel& slot = *model->getSlotFromKey(key);
        BKAE_FRAME_PLAY& state = states_[key];
        slot.initBKAE_FRAME_PLAY(&state);
        state.drawAttachedFirst = attachments.find(slot.getSlotName()) != nullptr;
        state.bufferIndex = static_cast<int>(vertices_.size());
        vertices_.emplace_back(slot.getVertCount());
    }
    if (states_.empty())
        return;
    stateByIndex_.resize(size_t(states_.rbegin()->first) + 1);
    for (auto& [index, state] : states_)
        stateByIndex_[size_t(index)] = &state;
}
