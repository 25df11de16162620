/*
 * Turns short descriptions of coloured squares into baked animations and writes them to a bake
 * file. `writeBakeFile` passes each description to `baked`, which calls `bakedSlot` for every
 * square and gathers the slots, draw orders, events and bones in one model. A square's place in
 * `slots` becomes its slot index, and the default draw order refers to squares by that index.
 */
#pragma once

#include <string>
#include <vector>

#include "lumora/bake/BakeRecords.h"
#include "lumora/bake/OrvAnimationBakeModel.h"
#include "lumora/bake/OrvBakeSpineIO.h"

/// A slot that shows a square of one colour.
struct SquareSlot {
    static constexpr int16_t size = 10;

    std::string name;
    engine::Color3B color;
    std::vector<BAKE_POS_INT> corners;  ///< the lower left corner in each frame; the last one stays
    bool appearsLate = false;           ///< hidden in the first frame
};

/// A baked animation of squares, which are drawn in the order of `slots` unless there are other draw orders.
struct SquareAnimation {
    std::string name;
    int frames = 1;
    std::vector<SquareSlot> slots = {};
    std::vector<std::vector<int>> drawOrders = {};
    std::vector<DrawOrderMD> drawOrderChanges = {};
    std::vector<EventMD> events = {};
    OrvAnimationBakeModel::BonePoints bones = {};
    float lastDrawOverTime = 0;
};

inline std::unique_ptr<OrvSlotBakeModel> bakedSlot(const SquareSlot& square, int index, int frames) {
    auto slot = std::make_unique<OrvSlotBakeModel>(square.name, index);
    constexpr int16_t size = SquareSlot::size;
    for (const auto [x, y] : square.corners) {
        // The sum is an int, which the braced list below would not narrow to int16_t without the
        // cast. A corner at (5, 5) gives 15 for both.
        const auto right = int16_t(x + size), top = int16_t(y + size);
        slot->addPosArray({{right, top}, {x, top}, {x, y}, {right, y}});
    }
    // The texture corners follow the order of the positions: upper right, upper left, lower left,
    // lower right. The two triangles share the diagonal from corner 0 to corner 2.
    slot->addUvArray({{1, 1}, {0, 1}, {0, 0}, {1, 0}});
    slot->addIndicesArray({0, 1, 2, 2, 3, 0});
    slot->addBlendFuncToArray(engine::BlendFunc::premultiplied);
    slot->addColorToArray(square.color);
    slot->addAlphaToArray(255);
    for (int frame = 0; frame < frames; ++frame) {
        // Frame 0 shows the first corner without a change, so each further corner takes one later
        // frame. With 3 corners and 5 frames, frames 1 and 2 move the square, while 3 and 4 keep
        // its last place.
        const bool moves = frame > 0 && frame < static_cast<int>(square.corners.size());
        const bool isHidden = frame == 0 && square.appearsLate;
        slot->addFrameChangeToArr(isHidden ? OrvSlotBakeModel::skipsFrame
                                  : moves  ? OrvSlotBakeModel::changesPositions
                                           : 0);
    }
    return slot;
}

inline engine::RefPtr<OrvAnimationBakeModel> baked(const SquareAnimation& animation) {
    const auto model = engine::adopt(new OrvAnimationBakeModel("", animation.name));
    OrvAnimationBakeModel::Slots slots;
    std::vector<int> order;
    for (const SquareSlot& square : animation.slots) {
        const int index = static_cast<int>(slots.size());
        slots[index] = bakedSlot(square, index, animation.frames);
        order.push_back(index);
    }
    model->setSlotArr(std::move(slots));
    const bool ownOrders = !animation.drawOrders.empty();
    // `drawOrderChanges` counts only together with `drawOrders`; without the latter, one order by
    // index serves the whole animation.
    model->setDrawOrderArr(ownOrders ? animation.drawOrders : std::vector<std::vector<int>>{order});
    model->setDrawOrderArrIndex(ownOrders ? animation.drawOrderChanges : std::vector<DrawOrderMD>{{1, 0}});
    model->setEventArr(animation.events);
    model->setBoneAttachs(animation.bones);
    model->setTotalBakeFrame(animation.frames);
    model->setLastDrawOverTime(animation.lastDrawOverTime);
    return model;
}

/// Writes a bake file with these animations. `path` is absolute.
inline void writeBakeFile(const std::string& path, const std::vector<SquareAnimation>& animations) {
    // Models are stored by name, so of two animations with the same name only the later one is
    // written.
    OrvBakeSpineIO::Animations models;
    for (const SquareAnimation& animation : animations)
        models[animation.name] = baked(animation);
    OrvBakeSpineIO::getInstance()->write(path, models);
}
