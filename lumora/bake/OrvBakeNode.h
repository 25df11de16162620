#pragma once

#include <functional>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "engine/base/RefMap.h"
#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"
#include "engine/texture/Texture.h"
#include "lumora/bake/BakeAttachments.h"
#include "lumora/bake/BakeBoneFollower.h"
#include "lumora/bake/BakeFile.h"
#include "lumora/bake/BakePlayhead.h"
#include "lumora/bake/BakeSlotLooks.h"
#include "lumora/bake/BakeSlots.h"
#include "lumora/bake/OrvAnimationBakeModel.h"

/// A point in time in a baked animation.
struct OrvBakeNodeFrame {
    std::string animationName;
    float time = 0;  ///< in seconds
    bool loop = false;
};

/// What an OrvBakeNode tells its listener.
enum OBN_STATE {
    OBN_FINISH = 1,  ///< an animation that does not loop has reached its end
    OBN_STOP = 2,    ///< the running animation was stopped, or another one has taken its place
    OBN_PAUSE = 3,
    OBN_RESUME = 4,
    OBN_MIX_FINISH = 5,  ///< a cross-fade has ended, and its target goes on; the animation's name is empty
};

/// A node that plays skeleton animations which were baked into the triangles of each frame. That costs much
/// less than posing the skeleton. The animations come from one bake file, which OrvSpineBakeManage reads, and
/// are shared by all nodes that play them.
///
/// The frame rate is shared too: a node that plays an animation at another speed changes it for all of them.
class OrvBakeNode : public engine::Node {
public:
    using Listener = std::function<void(const std::string& animation, OBN_STATE state)>;
    using EventCallback = std::function<void(const std::string& event)>;

    /// Creates a node without a file.
    static OrvBakeNode* create();
    /// Creates a node for a file that OrvSpineBakeManage has loaded, and starts to update it every frame. The
    /// name has neither folder nor suffix.
    static OrvBakeNode* create(const std::string& fileName);

    /// Loads a bake file and uses it for the animations that are started from now on. An empty path hides the
    /// node.
    void setBakeDataFile(const std::string& path);
    const std::string& getBakeDataFile() const { return bakeDataFile_; }
    /// Returns the names of the file's animations, in no particular order.
    std::vector<std::string> getAnimations() const;
    /// Returns the seconds that an animation takes at its current frame rate, or 0 if the file has none of
    /// that name.
    float getAnimDuration(const std::string& name) const;

    /// Sets and retains the texture of all slots, and removes the previous one from the texture cache.
    void setTexture(engine::Texture* texture);
    /// Retains a texture under a name. It replaces the previous one of that name, which is removed from the
    /// texture cache.
    void addBigTexMap(const std::string& name, engine::Texture* texture);
    /// Releases the texture of that name and removes it from the texture cache.
    void removeBigTexMap(const std::string& name);

    // ---- Playing

    /// Starts an animation and updates the node every frame from now on. At speed 1 it runs at 15 frames per
    /// second. The callback set by setEventCallBack() hears the animation's events. Returns false only if the
    /// node has no file; an animation that does not exist shows nothing.
    bool playAnimation(const std::string& name, bool loop, float speed);
    /// Changes to the start of an animation, with the frame rate that it has and without events. It neither
    /// shows a hidden node nor starts to update it. Returns false, and leaves nothing to draw, if the
    /// animation does not exist.
    bool switchAnimation(const std::string& name, bool loop);
    /// Shows a point in time of an animation. The node no longer updates itself, unless its update was
    /// scheduled from outside. An empty name hides the node.
    void setBakeFrame(const OrvBakeNodeFrame& frame);
    const OrvBakeNodeFrame& getBakeFrame() const { return bakeFrame_; }
    /// Blends from what the node shows into the start of another animation, which then goes on. If the two do
    /// not match, the other one starts at once. `offset` is added to the attach bones at first, and fades
    /// away. Returns false if a cross-fade is running already or if there is nothing to begin from.
    bool playMixAnimation(const std::string& name, bool loop, float mixSeconds, engine::Vec2 offset = {});

    /// These do nothing and return false if no animation is running.
    bool stopCurrentAnimation();
    bool pauseCurrentAnimation();
    bool resumeCurrentAnimation();
    /// Returns true if the last animation has ended or was stopped, or if there was none.
    bool IscurrentAnimationFinished() const { return finished_; }
    bool currentAnimationIsPaused() const { return paused_; }
    void updateLoop(bool loop) { loop_ = loop; }

    /// These set and return the position in the animation, in frames. The start is 1.
    void updateRealCurrentBakeFrame(float position) { playhead_.moveTo(position); }
    float getRealCurrentBakeFrame() const { return playhead_.getPosition(); }

    /// Sets the function that is notified when the node's state has changed. It is never called while the
    /// scene is drawn, and may do anything to the node.
    void setOBNListener(Listener listener) { listener_ = std::move(listener); }
    /// Sets the function that hears the events of the animations that are played from now on. It hears each
    /// event once, when the animation first gets there, and may do anything to the node.
    void setEventCallBack(EventCallback callback) { eventCallBack_ = std::move(callback); }
    /// Has `callback` hear each event of the current animation once from now on, in place of the function
    /// above.
    void handleEvent(const EventCallback& callback);

    /// Starts or stops updating the node every frame.
    void startAutoDraw();
    void stopAutoDraw();

    // ---- Looks

    void setFlipX(bool flip) { flipX_ = flip; }
    bool isFlipX() const { return flipX_; }
    /// Draws a slot in this colour. Its alpha is multiplied by the baked one.
    void setBakeColor(const std::string& slotName, const engine::Color4F& color) {
        looks_.setColor(slotName, color);
    }
    /// Returns the colour that was set for the slot, or all zeros.
    engine::Color4F getBakeColor(const std::string& slotName) const { return looks_.getColor(slotName); }
    /// Draws a slot with another picture. While the sprite frame that it names does not exist, the slot keeps
    /// the baked one.
    void changeSlotTex(const std::string& slotName, const OrvSkinInfo& skin) {
        looks_.setPicture(slotName, skin);
    }
    /// Returns true if the node has an animation to draw.
    bool animationIsInscreen() const { return bool(currentAnimation_); }
    /// Returns by how much the slot for speech bubbles was moved when it was last drawn.
    engine::Vec2 getSpeechPos() const { return speechPos_; }

    // ---- Attached nodes. They are neither retained nor children.

    /// Attaches a node, which from then on is updated with this one. From the next animation on it is drawn
    /// just before that slot, and so behind it, as if it were a child of this node without a place of its
    /// own. It leaves the slot that it was attached to before, also that of another node. Does nothing if the
    /// slot has a node already.
    void addAttachNodeBeforeSlot(const std::string& slotName, OrvBakeNode* node);
    void removeAttachNode(const std::string& slotName) { attachments_.remove(slotName); }
    void removeAllAttachNode() { attachments_.removeAll(); }
    const BakeAttachments& getAttachments() const { return attachments_; }
    /// Leaves updating and drawing this node to `host`, as long as that exists. Null ends this. Only
    /// BakeAttachments calls it.
    void setHost(OrvBakeNode* host);
    /// Returns true if these are the attachments of this node's host.
    bool isAttachedTo(const BakeAttachments& attachments) const {
        return host_ && &host_->attachments_ == &attachments;
    }

    // ---- Following another node

    /// Moves what this node draws along with an attach bone of another node. Does nothing if that is null or
    /// the name is empty.
    void addFatherNodeBindMove(const std::string& boneName, OrvBakeNode* father);
    void removeFatherNode() { follower_.stop(); }
    /// Sets what is added to the bone's movement, and the factors for the sum.
    void setDisPos(engine::Vec2 offset) { follower_.setDisPos(offset); }
    void setBakeScale(engine::Vec2 scale) { follower_.setScale(scale); }

    /// Returns the index of an attach bone in the current animation, or -1 if it has none of that name.
    int getFatherBoneOffsetIndex(const std::string& boneName) const;
    /// These return how far an attach bone has moved since the start of the animation, or (0, 0) if there is
    /// none.
    engine::Vec2 getFatherBoneOffset(const std::string& boneName) const;
    engine::Vec2 getFatherBoneOffsetByIndex(int index) const;

    // ---- Frames

    void update(float dt) override;
    /// Keeps the node's updates, so that the animation goes on when the node enters a scene again.
    void cleanup() override;
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;
    /// These update and draw the node even if it is hidden or attached to another one. With `byTimeline`, an
    /// animation that loops keeps its position when that lies beyond the end.
    void updateSelfFunc(float dt, bool byTimeline);
    void drawSelfFunc(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags);

    // ---- Other operations

    /// Moves the vertices in `first` towards those in `second`, as far as the node is between two frames, and
    /// then by `offset`. Their colours are blended too, if those of the first vertices differ. Both must have
    /// the same length.
    void mergeTwoVert(std::span<engine::Vertex> first, std::span<const engine::Vertex> second,
                      engine::Vec2 offset) const;
    /// A name for the node, which means nothing to it.
    void setBakeSpineID(const std::string& id) { bakeSpineID_ = id; }
    const std::string& getBakeSpineID() const { return bakeSpineID_; }

protected:
    ~OrvBakeNode() override;

private:
    bool initWithFile(const std::string& fileName);
    void scheduleOwnUpdate();

    bool isMixing() const { return currentAnimation_ && currentAnimation_->isMixAnimation(); }
    /// Makes `model` the current animation, at its start.
    void start(OrvAnimationBakeModel* model);
    bool isAtEnd() const;
    /// Returns the model of an animation of the node's file, or null.
    OrvAnimationBakeModel* findAnimation(const std::string& name) const;
    /// Tells the events from one position on and before another, except those that have been told. If a
    /// callback stops the animation or starts another one, the rest stays untold.
    void tellEvents(float begin, float end);
    void tellListener(OBN_STATE state);

    void drawBake(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags);
    void drawMixBake(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags);
    /// Fills the slot's vertices for the current frame, and returns the texture to draw them with.
    engine::Texture* fillSlot(const OrvSlotBakeModel& slot, BKAE_FRAME_PLAY* state, engine::Vec2 offset);
    /// Draws the node that is attached to the slot, if there is one.
    void drawAttached(const OrvSlotBakeModel& slot, engine::Renderer* renderer, const engine::Mat4& transform,
                      uint32_t flags);
    /// Returns the opacity to draw with. An attached node fades with its host.
    uint8_t getShownOpacity() const;
    /// Returns the transform for what this node draws itself.
    engine::Mat4 flipped(const engine::Mat4& transform) const;
    /// Returns the texture of a slot with this replacement picture, or none, that was baked with `baked`.
    engine::Texture* textureOf(const BakeSlotLooks::Picture* picture, engine::Texture* baked) const;
    template <typename Bone>
    engine::Vec2 getBoneOffset(const Bone& bone) const;

    std::string fileName_;            ///< without folder and suffix
    std::shared_ptr<BakeFile> file_;  ///< null while only the name is known
    std::string bakeDataFile_;
    std::string bakeSpineID_;
    engine::RefPtr<engine::Texture> texture_;
    engine::RefMap<engine::Texture> bigTexMap_;

    // What is playing. currentAnimation_ is null unless an animation was found, and a cross-fade while one
    // runs.
    engine::RefPtr<OrvAnimationBakeModel> currentAnimation_;
    engine::RefPtr<BakeSlots> slots_;  ///< of the animation; a cross-fade leaves those of the previous one
    BakePlayhead playhead_;
    OrvBakeNodeFrame bakeFrame_{"", 0, true};
    bool loop_ = false;
    bool finished_ = true;  ///< false only while there is an animation
    bool paused_ = false;
    bool selfDraw_ = false;  ///< false until there is something to draw, and while the node is hidden
    Listener listener_;
    EventCallback eventCallBack_;
    EventCallback currentEventCallBack_;  ///< hears the events of the current animation
    std::set<int> toldEventFrames_;       ///< the frames whose events it has heard

    bool flipX_ = false;
    BakeSlotLooks looks_;
    engine::Vec2 speechPos_;
    BakeAttachments attachments_;
    engine::WeakPtr<OrvBakeNode> host_;  ///< the node that this one is attached to
    BakeBoneFollower follower_;
};
