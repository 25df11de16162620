/*
 * Implements actions that change what a node shows: its sprite frame, label text, baked animation
 * or video. An action stores its content at creation, and update casts the target to the supported
 * type and applies the content, ignoring the progress. The text and frame actions go through free
 * functions that other code can call directly.
 */
#include "lumora/actions/ContentActions.h"

#include "engine/base/RefPtr.h"
#include "engine/label/Label.h"
#include "engine/sprite/Sprite.h"
#include "engine/sprite/VideoPlayer.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"

namespace lumora {
namespace {

/// Calls `change` with the node if it is one of the three kinds of label.
template <typename Change>
void changeLabel(engine::Node* node, const Change& change) {
    // The label types need no common base: `change` is a generic lambda compiled once for each, so
    // every method it calls must exist in all three. A null node matches none of them.
    if (engine::Label* const label = dynamic_cast<engine::Label*>(node)) {
        change(*label);
    } else if (OrvLabel* const twoLabels = dynamic_cast<OrvLabel*>(node)) {
        change(*twoLabels);
    } else if (LabelPlus* const labels = dynamic_cast<LabelPlus*>(node)) {
        change(*labels);
    }
}

}  // namespace

void setLocalizationString(engine::Node* node, const std::string& text) {
    changeLabel(node, [&](auto& label) { label.setLocalizationString(text); });
}

void resetLocalizationString(engine::Node* node, const std::string& storedText) {
    changeLabel(node, [&](auto& label) {
        // The newer model takes precedence: if both are enabled, lanKey is used and the older key
        // is ignored. The stored text is used only if both are disabled.
        const engine::LocalizationModelV2& newer = label.getLocalizationModelV2();
        const engine::LocalizationModel& older = label.getLocalizationModel();
        label.setLocalizationString(newer.enabled ? newer.lanKey : older.enabled ? older.key : storedText);
    });
}

void setSpriteFrame(engine::Node* node, engine::SpriteFrame* frame) {
    // The cast gives null for a null node as well as for another type, so both are ignored.
    engine::Sprite* const sprite = dynamic_cast<engine::Sprite*>(node);
    if (sprite && frame)
        sprite->setSpriteFrame(frame);
}

ORVSetSpriteFrame* ORVSetSpriteFrame::create(engine::SpriteFrame* frame) {
    return engine::createWith<ORVSetSpriteFrame>(&ORVSetSpriteFrame::initWithSpriteFrame, frame);
}

bool ORVSetSpriteFrame::initWithSpriteFrame(engine::SpriteFrame* frame) {
    // The action holds its own reference, because the frame is not used until update runs.
    frame_ = frame;
    return true;
}

void ORVSetSpriteFrame::update(float) {
    setSpriteFrame(target_, frame_.get());
}

ORVLabelString* ORVLabelString::actionWithText(const std::string& text) {
    return engine::createWith<ORVLabelString>(&ORVLabelString::initWithText, text);
}

bool ORVLabelString::initWithText(const std::string& text) {
    text_ = text;
    return true;
}

void ORVLabelString::update(float) {
    // Uses the shared function, so the action works on the same label types as a direct call.
    setLocalizationString(target_, text_);
}

OrvBakeAnimationInstantAction* OrvBakeAnimationInstantAction::create(const OrvBakeNodeFrame& frame) {
    return engine::create<OrvBakeAnimationInstantAction>(frame);
}

bool OrvBakeAnimationInstantAction::init(const OrvBakeNodeFrame& frame) {
    frame_ = frame;
    return true;
}

void OrvBakeAnimationInstantAction::update(float) {
    OrvBakeNode* const node = dynamic_cast<OrvBakeNode*>(target_);
    // A frame without an animation name leaves the node as it is, and does not stop what it is
    // playing.
    if (node && !frame_.animationName.empty())
        node->playAnimation(frame_.animationName, frame_.loop, 1);
}

MediaActionInstant* MediaActionInstant::create(const std::string& file, bool keepAspectRatio, bool looping) {
    return engine::create<MediaActionInstant>(file, keepAspectRatio, looping);
}

bool MediaActionInstant::init(const std::string& file, bool keepAspectRatio, bool looping) {
    file_ = file;
    keepAspectRatio_ = keepAspectRatio;
    looping_ = looping;
    return true;
}

void MediaActionInstant::update(float) {
    if (engine::VideoPlayer* const player = dynamic_cast<engine::VideoPlayer*>(target_)) {
        // The file and both settings are passed on before play, so that playback starts with them
        // in place.
        player->setFileName(file_);
        player->setKeepAspectRatioEnabled(keepAspectRatio_);
        player->setLooping(looping_);
        player->play();
    }
}

}  // namespace lumora
