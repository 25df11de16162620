/*
 * Records an animation frame by frame and then registers it for playback. drawOneFrame() raises
 * totalBakeFrame_, and the draw orders and events that follow are stamped with that count, while
 * the points of a bone are appended to its list. setBakeFinish() closes the slots, drops the
 * undrawn ones and offers the model to the manager.
 */
#include <algorithm>

#include "lumora/bake/BakeCheck.h"
#include "lumora/bake/OrvAnimationBakeModel.h"
#include "lumora/bake/OrvSpineBakeManage.h"

using engine::Vec2;

void OrvAnimationBakeModel::addSlotByName(std::unique_ptr<OrvSlotBakeModel> slot) {
    // Read before the slot is moved from, as the order in which arguments are evaluated is not
    // fixed.
    const int index = slot->getSlotIndex();
    slotArr_.try_emplace(index, std::move(slot));
}

void OrvAnimationBakeModel::drawOneFrame() {
    ++totalBakeFrame_;
    for (const auto& [index, slot] : slotArr_)
        slot->startBakeOneFrame();
}

void OrvAnimationBakeModel::updateDrawOrder(const std::vector<uint16_t>& drawOrder) {
    const std::vector<int> order(drawOrder.begin(), drawOrder.end());
    if (!drawOrderArrIndex_.empty() &&
        drawOrderArr_[size_t(drawOrderArrIndex_.back().drawOrderIndex)] == order)
        return;
    // Equal orders are stored once. For a new one `known` is the end, so the distance is the
    // position that push_back() is about to fill: with two orders stored, 2.
    const auto known = std::find(drawOrderArr_.begin(), drawOrderArr_.end(), order);
    drawOrderArrIndex_.push_back({totalBakeFrame_, static_cast<int>(known - drawOrderArr_.begin())});
    if (known == drawOrderArr_.end())
        drawOrderArr_.push_back(order);
}

void OrvAnimationBakeModel::addEventData(const std::string& name) {
    const auto isNow = [&](const EventMD& event) { return event.frame == totalBakeFrame_; };
    const auto found = std::find_if(eventArr_.begin(), eventArr_.end(), isNow);
    if (found == eventArr_.end())
        eventArr_.push_back({totalBakeFrame_, {name}});
    else
        found->eventName.push_back(name);
}

void OrvAnimationBakeModel::addboneAttachNames(const std::string& name) {
    allboneAttachNames_.push_back(name);
    boneAttachs_.try_emplace(name);
    indexBoneAttachs();
}

void OrvAnimationBakeModel::bakeAModePointBeginPos(const std::string& name, Vec2 position) {
    boneAttachBeginPos_[name] = position;
}

// Stores the distance from the begin position, so set that first. Without one, (0, 0) is used.
void OrvAnimationBakeModel::bakeAModePoint(const std::string& name, Vec2 position) {
    boneAttachs_[name].push_back(position - boneAttachBeginPos_[name]);
}

void OrvAnimationBakeModel::setBakeFinish(float lastDrawOverTime) {
    bakeFinish_ = true;
    lastDrawOverTime_ = lastDrawOverTime;
    for (const auto& [index, slot] : slotArr_) {
        slot->finishBake();
        if (slot->slotShoudBeDrawSlot()) {
            extendTo(slot->getMaxXPos(), slot->getMaxYPos());
            extendTo(slot->getMinXPos(), slot->getMinYPos());
        }
    }
    // The indices of removed slots must leave the draw orders too, or an order would name a slot
    // that no longer exists.
    std::erase_if(slotArr_, [](const auto& entry) { return !entry.second->slotShoudBeDrawSlot(); });
    for (std::vector<int>& order : drawOrderArr_)
        std::erase_if(order, [&](int index) { return !slotArr_.contains(index); });

    leftBottom_ = {float(getMinXPos()), float(getMinYPos())};
    rightTopPos_ = {float(getMaxXPos()), float(getMaxYPos())};
    leftBottomSubSizePos_ = rightTopPos_;
    rightTopSubSizePos_ = leftBottom_;

    OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
    // A model that is already registered under these names stays.
    if (canBePlayed(*this) && !manager->getAnimateByName(fileName_, animationName_))
        manager->setCurrentAnimationBakeModel(animationName_, this);
}
