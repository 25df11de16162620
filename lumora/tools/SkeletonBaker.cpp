/*
 * Plays a skeleton's animations one after another on a single figure and samples them at even time
 * steps into bake models. For a step the figure is posed first, then the model starts a frame, and
 * then the slots and the attachment points are read from that pose. The textures met on the way
 * are gathered across the animations, and their number decides at the end whether a file is
 * written.
 */
#include "lumora/tools/SkeletonBaker.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <set>

#include "engine/base/Log.h"
#include "lumora/bake/OrvAnimationBakeModel.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "skeleton/SkeletonNode.h"

namespace lumora {
namespace {

using skeleton::SkeletonNode;
using Textures = std::set<const engine::Texture*>;

// An unknown bone gives the zero vector. The index is worked out before that check, but it is used
// only if the bone was found.
engine::Vec2 placeOf(const std::string& bone, const SkeletonNode& figure) {
    const std::vector<skeleton::Bone>& bones = figure.getSkeletonData()->bones;
    const auto found = std::find_if(bones.begin(), bones.end(),
                                    [&](const skeleton::Bone& candidate) { return candidate.name == bone; });
    const auto index = static_cast<uint16_t>(found - bones.begin());
    return found == bones.end() ? engine::Vec2() : figure.getSkeleton().getBoneMatrix(index).origin;
}

// A slot without an attachment records a skip, so that its frames stay in step with those of the
// other slots.
void bakeSlot(uint16_t index, SkeletonNode* figure, OrvSlotBakeModel* slot) {
    std::vector<engine::Vertex> vertices;
    const skeleton::Attachment* const attachment = figure->appendVertices(index, &vertices);
    if (!attachment) {
        slot->bakeFrameSkip();
        return;
    }
    const std::vector<uint16_t>& indices = attachment->triangles;
    slot->bakeFrameInfo(attachment->name, attachment->picture, attachment->texture.get(),
                        figure->getBlendFunc(index),
                        {vertices.data(), indices.data(), int(vertices.size()), int(indices.size())});
}

/// Adds the textures that the animation needs to `textures`.
void bakeAnimation(const skeleton::Animation& animation, const BakeRequest& request, const std::string& name,
                   SkeletonNode* figure, Textures* textures) {
    // The animations share the figure, so the pose that the previous one left is cleared first.
    // The update by zero seconds applies the new animation's start, from which the begin positions
    // below are read.
    figure->setToSetupPose();
    figure->setAnimation(0, animation.name, false);
    figure->update(0);

    const auto model = engine::adopt(new OrvAnimationBakeModel(name, animation.name));
    model->setCurrentFrameRate(request.framesPerSecond);
    const std::vector<skeleton::Slot>& slots = figure->getSkeletonData()->slots;
    for (size_t i = 0; i < slots.size(); ++i)
        model->addSlotByName(std::make_unique<OrvSlotBakeModel>(slots[i].name, int(i)));
    for (const std::string& bone : request.attachBones) {
        model->addboneAttachNames(bone);
        model->bakeAModePointBeginPos(bone, placeOf(bone, *figure));
    }

    // The first frame shows the start and the last one the end, however short the animation is.
    const auto nearest = static_cast<int>(std::lround(animation.duration * float(request.framesPerSecond)));
    // At 15 frames per second, 0.5 seconds give 7.5, rounded to 8 steps of 0.0625 seconds and thus
    // 9 frames. 0.01 seconds give 0.15, rounded to 0 and raised to 1 step. Without a duration
    // there are 0 steps and a single frame.
    const int steps = animation.duration > 0 ? std::max(nearest, 1) : 0;
    const float stepSeconds = steps > 0 ? animation.duration / float(steps) : 0;
    // With steps of 0.0625 seconds, an event at 0.1 seconds lies at 1.6 and goes to step 2. One at
    // the very end goes to the last step.
    const auto nearestStep = [&](float time) { return steps > 0 ? std::lround(time / stepSeconds) : 0; };
    while (!model->isBeginLastDraw()) {
        // The model's frame count serves as the step, so the loop has no counter of its own.
        const int step = model->getTotalBakeFrame();
        // The loop tests this flag before a pass, so the current pass is still completed and
        // becomes the last frame.
        if (step == steps)
            model->setBeginLastDraw();
        // A moment later, so that rounding cannot leave out what changes at this very time.
        constexpr float moment = 0.0001f;
        figure->getState().setTrackTime(0, float(step) * stepSeconds + moment);
        figure->update(0);
        // These two take effect in the frame that is started next.
        model->updateDrawOrder(figure->getSkeleton().getPose().drawOrder);
        for (const skeleton::EventKey& event : animation.events) {
            if (nearestStep(event.time) == step)
                model->addEventData(event.name);
        }
        model->drawOneFrame();
        for (const auto& [index, slot] : model->getSlotArr())
            bakeSlot(static_cast<uint16_t>(index), figure, slot.get());
        for (const std::string& bone : request.attachBones)
            model->bakeAModePoint(bone, placeOf(bone, *figure));
    }
    // Play up to the last frame, and not only to the one before it.
    model->setBakeFinish(1);
    for (const auto& [index, slot] : model->getSlotArr()) {
        for (const engine::RefPtr<engine::Texture>& texture : slot->getTextureArray())
            textures->insert(texture.get());
    }
}

}  // namespace

void bakeSkeleton(skeleton::SkeletonData* data, const BakeRequest& request, const std::string& name,
                  const std::string& folder) {
    const engine::RefPtr<SkeletonNode> figure = SkeletonNode::createWithData(data);
    figure->setSkin(request.skin);
    OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
    manager->setInLumoraToolMode();
    manager->startBake(name);
    // One set serves all animations, because two of them may use one page each and still not the
    // same page.
    Textures textures;
    for (const skeleton::Animation& animation : data->animations)
        bakeAnimation(animation, request, name, figure.get(), &textures);
    if (textures.size() <= 1)
        manager->endBakeSaveToFile(folder);
    else
        engine::log("The skeleton \"%s\" cannot be baked: its pictures lie on %zu pages of the atlas",
                    name.c_str(), textures.size());
    // Captured models cannot be played. The file can.
    manager->releaseAimationFile(name);
}

}  // namespace lumora
