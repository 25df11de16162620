/*
 * Merges successive slots into runs and queues each run as one draw command. When a slot cannot
 * join the pending run, add() queues that run and starts another with the slot; either way it then
 * appends the slot's indices, which keeps the drawing order.
 */
#include "lumora/bake/BakeBatcher.h"

#include "lumora/bake/CommandBuff.h"

using engine::BlendFunc;
using engine::Texture;
using engine::Triangles;

namespace {

/// The most vertices that 16-bit indices can address.
constexpr int mostVertices = 65536;

}  // namespace

void BakeBatcher::add(Texture* texture, BlendFunc blend, const Triangles& slot) {
    if (!continuesRun(texture, blend, slot)) {
        flush();
        texture_ = texture;
        blend_ = blend;
        firstVertex_ = slot.vertices;
    }
    // Indices count from the first vertex of the run: index 2 of a slot that begins 40 vertices
    // later becomes 42.
    const auto offset = static_cast<uint16_t>(slot.vertices - firstVertex_);
    for (int i = 0; i < slot.indexCount; ++i)
        nextIndex_[i] = static_cast<uint16_t>(offset + slot.indices[i]);
    nextIndex_ += slot.indexCount;
    verticesEnd_ = slot.vertices + slot.vertexCount;
}

// Unused vertices between two slots are allowed, but they count towards the limit.
bool BakeBatcher::continuesRun(Texture* texture, BlendFunc blend, const Triangles& slot) const {
    return nextIndex_ != runIndices_ && texture == texture_ && blend == blend_ &&
           slot.vertices >= verticesEnd_ && slot.vertices + slot.vertexCount - firstVertex_ <= mostVertices;
}

void BakeBatcher::flush() {
    if (nextIndex_ == runIndices_)
        return;
    const Triangles run{firstVertex_, runIndices_, static_cast<int>(verticesEnd_ - firstVertex_),
                        static_cast<int>(nextIndex_ - runIndices_)};
    CommandBuff::getInstance()->addCommand(settings_.renderer, settings_.globalZOrder, texture_,
                                           settings_.programState, blend_, run, settings_.transform,
                                           settings_.flags);
    // The queued command still needs its indices, so the next run is written behind them.
    runIndices_ = nextIndex_;
}
