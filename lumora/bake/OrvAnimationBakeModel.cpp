/*
 * Answers what playback asks about a baked animation: which slot is drawn at a place in a frame,
 * which events fall into a stretch of time, and how far a bone has moved. The setters for slots,
 * draw order changes and bones also refresh the tables and counts that the lookups use. The caller
 * keeps the draw order cursor, so nodes can share a model and still be at different frames.
 */
#include "lumora/bake/OrvAnimationBakeModel.h"

#include <iterator>

#include "lumora/bake/BakePlayhead.h"

using engine::Vec2;

namespace {

Vec2 pointAt(const std::vector<Vec2>& points, int frame) {
    return frame >= 0 && size_t(frame) < points.size() ? points[size_t(frame)] : Vec2();
}

}  // namespace

OrvAnimationBakeModel::OrvAnimationBakeModel(std::string fileName, std::string animationName)
    : fileName_(std::move(fileName)), animationName_(std::move(animationName)) {}

void OrvAnimationBakeModel::setSlotArr(Slots slots) {
    slotArr_ = std::move(slots);
    slotCount_ = static_cast<int>(slotArr_.size());
    slotByIndex_.clear();
    for (const auto& [index, slot] : slotArr_) {
        // The map runs in ascending order, so each resize makes the new slot's entry the last one.
        // Indices 0 and 3 give four entries, with null at 1 and 2.
        slotByIndex_.resize(size_t(index) + 1);
        slotByIndex_.back() = slot.get();
    }
}

void OrvAnimationBakeModel::setDrawOrderArrIndex(std::vector<DrawOrderMD> changes) {
    drawOrderArrIndex_ = std::move(changes);
    drawOrderCount_ = static_cast<int>(drawOrderArrIndex_.size());
}

void OrvAnimationBakeModel::setBoneAttachs(BonePoints points) {
    boneAttachs_ = std::move(points);
    indexBoneAttachs();
}

void OrvAnimationBakeModel::indexBoneAttachs() {
    // Map entries do not move, but a new name can shift the positions of those after it, so
    // rebuild whenever the names change. The order must match getBoneAttachsSearchIndex().
    boneAttachByIndex_.clear();
    for (const auto& [name, points] : boneAttachs_)
        boneAttachByIndex_.push_back(&points);
}

const std::vector<int>& OrvAnimationBakeModel::getAllSlotKey() const {
    static const std::vector<int> noSlots;
    return drawOrderArr_.empty() ? noSlots : drawOrderArr_.front();
}

OrvSlotBakeModel* OrvAnimationBakeModel::findSlotFromKey(int key) const {
    const auto found = slotArr_.find(key);
    return found == slotArr_.end() ? nullptr : found->second.get();
}

OrvSlotBakeModel* OrvAnimationBakeModel::getSlotByDrawOrder(int position, int frame, int* cursor) const {
    const std::vector<DrawOrderMD>& changes = drawOrderArrIndex_;
    // At the last change there is nothing to move on to. Before that, a change stamped 5 takes
    // effect in frame 6, because the comparison is strict. findDrawOrder() uses the same rule.
    if (*cursor >= drawOrderCount_ - 1)
        *cursor = static_cast<int>(changes.size()) - 1;
    else if (changes[size_t(*cursor) + 1].frame < frame)
        ++*cursor;
    const int order = changes[size_t(*cursor)].drawOrderIndex;
    return slotByIndex_[size_t(drawOrderArr_[size_t(order)][size_t(position)])];
}

int OrvAnimationBakeModel::findDrawOrder(int frame) const {
    int cursor = 0;
    while (cursor < drawOrderCount_ - 1 && drawOrderArrIndex_[size_t(cursor) + 1].frame < frame)
        ++cursor;
    return cursor;
}

void OrvAnimationBakeModel::handleEventByFrame(float begin, float end,
                                               const std::function<void(const EventMD&)>& callback) const {
    for (const EventMD& events : eventArr_) {
        // An event stamped 3 lies at position 4. As `end` itself is left out, ranges that follow
        // one another do not report it twice.
        const float position = BakePlayhead::start + static_cast<float>(events.frame);
        if (position >= begin && position < end)
            callback(events);
    }
}

int OrvAnimationBakeModel::getBoneAttachsSearchIndex(const std::string& name) const {
    const auto found = boneAttachs_.find(name);
    return found == boneAttachs_.end() ? -1 : static_cast<int>(std::distance(boneAttachs_.begin(), found));
}

Vec2 OrvAnimationBakeModel::getABakeModePoint(int index, int frame) const {
    const bool exists = index >= 0 && size_t(index) < boneAttachByIndex_.size();
    return exists ? pointAt(*boneAttachByIndex_[size_t(index)], frame) : Vec2();
}

Vec2 OrvAnimationBakeModel::getABakeModePoint(const std::string& name, int frame) const {
    const auto found = boneAttachs_.find(name);
    return found == boneAttachs_.end() ? Vec2() : pointAt(found->second, frame);
}

std::vector<std::string> OrvAnimationBakeModel::getAllgetBoneAttachs() const {
    std::vector<std::string> names;
    for (const auto& [name, points] : boneAttachs_)
        names.push_back(name);
    return names;
}
