#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "engine/texture/SpriteFrame.h"
#include "lumora/actions/TimelineInstant.h"
#include "lumora/bake/OrvBakeNode.h"

/// Actions that replace the content of a node. Each does nothing on a node type that it does not support.
namespace lumora {

/// Sets the text or localization key of a Label, OrvLabel or LabelPlus.
void setLocalizationString(engine::Node* node, const std::string& text);
/// Gives such a label the text that it was loaded with: its translation, or `storedText` if it has none.
void resetLocalizationString(engine::Node* node, const std::string& storedText);
/// Sets the frame of a Sprite. Does nothing if `frame` is null.
void setSpriteFrame(engine::Node* node, engine::SpriteFrame* frame);

class ORVSetSpriteFrame : public TimelineInstant {
public:
    /// Creates the action, which retains `frame`.
    static ORVSetSpriteFrame* create(engine::SpriteFrame* frame);
    bool initWithSpriteFrame(engine::SpriteFrame* frame);
    ORVSetSpriteFrame* clone() const override { return create(frame_.get()); }
    void update(float) override;

private:
    engine::RefPtr<engine::SpriteFrame> frame_;
};

class ORVLabelString : public TimelineInstant {
public:
    static ORVLabelString* actionWithText(const std::string& text);
    bool initWithText(const std::string& text);
    ORVLabelString* clone() const override { return actionWithText(text_); }
    void update(float) override;

private:
    std::string text_;
};

/// Plays a baked animation from its start. The frame's `time` is ignored.
class OrvBakeAnimationInstantAction : public TimelineInstant {
public:
    static OrvBakeAnimationInstantAction* create(const OrvBakeNodeFrame& frame);
    bool init(const OrvBakeNodeFrame& frame);
    OrvBakeAnimationInstantAction* clone() const override { return create(frame_); }
    void update(float) override;

private:
    OrvBakeNodeFrame frame_;
};

/// Plays a video.
class MediaActionInstant : public TimelineInstant {
public:
    static MediaActionInstant* create(const std::string& file, bool keepAspectRatio, bool looping);
    bool init(const std::string& file, bool keepAspectRatio, bool looping);
    MediaActionInstant* clone() const override { return create(file_, keepAspectRatio_, looping_); }
    void update(float) override;

private:
    std::string file_;
    bool keepAspectRatio_ = false;
    bool looping_ = false;
};

}  // namespace lumora
