#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"
#include "skeleton/AnimationState.h"
#include "skeleton/Skeleton.h"

namespace skeleton {

class Atlas;

/// A node that draws a skeleton and plays its animations. A node without a skeleton is valid: it draws
/// nothing and ignores requests to set animations or skins.
///
/// Once it enters the scene, the node updates itself every frame. To advance it manually, call
/// unscheduleUpdate() and then update(dt).
class SkeletonNode : public engine::Node {
public:
    using TrackListener = std::function<void(int track, const std::string& name)>;

    static SkeletonNode* create();
    /// Creates a node that retains `data`. Any number of nodes may share the same data.
    static SkeletonNode* createWithData(SkeletonData* data);
    /// These create a node from files, multiplying the skeleton's lengths by `scale`. They log an error and
    /// return null if a file is missing or malformed.
    static SkeletonNode* createWithJsonFile(const std::string& skeletonFile, Atlas* atlas, float scale = 1);
    static SkeletonNode* createWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile,
                                            float scale = 1);
    static SkeletonNode* createWithBinaryFile(const std::string& skeletonFile, Atlas* atlas, float scale = 1);
    static SkeletonNode* createWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile,
                                              float scale = 1);

    /// Returns false only if the binary skeleton file has a version that this runtime cannot read. Files that
    /// are missing or otherwise malformed return true.
    static bool spineFileAvailable(const std::string& skeletonFile, const std::string& atlasFile);

    /// These may be called again on an existing node, which keeps its parent and position and stops all
    /// animations. If they fail, they return false and leave the node without a skeleton.
    bool initWithData(SkeletonData* data);
    bool initWithJsonFile(const std::string& skeletonFile, Atlas* atlas, float scale);
    bool initWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile, float scale);
    bool initWithBinaryFile(const std::string& skeletonFile, Atlas* atlas, float scale);
    bool initWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile, float scale);

    /// These set the binary skeleton file and the atlas file separately. The skeleton is loaded as soon as
    /// both are set, and reloaded on every later call.
    void setDataFile(const std::string& file);
    void setAtlasFile(const std::string& file);
    /// Loads a binary skeleton file and its atlas in one call. Does nothing if either name is empty.
    void changeSkeleton(const std::string& skeletonFile, const std::string& atlasFile, float scale);

    /// Returns the skeleton's data, or null if the node has no skeleton.
    SkeletonData* getSkeletonData() const { return skeleton_.getData(); }
    Skeleton& getSkeleton() { return skeleton_; }
    const Skeleton& getSkeleton() const { return skeleton_; }
    AnimationState& getState() { return state_; }
    const AnimationState& getState() const { return state_; }

    // These forward to AnimationState and Skeleton, which document them.
    bool setAnimation(int track, std::string_view name, bool loop) {
        return state_.setAnimation(track, name, loop);
    }
    bool addAnimation(int track, std::string_view name, bool loop) {
        return state_.addAnimation(track, name, loop);
    }
    void setEmptyAnimation(int track, float mixSeconds) { state_.setEmptyAnimation(track, mixSeconds); }
    void setEmptyAnimations(float mixSeconds) { state_.setEmptyAnimations(mixSeconds); }
    void clearTrack(int track) { state_.clearTrack(track); }
    void clearTracks() { state_.clearTracks(); }
    bool setSkin(std::string_view name) { return skeleton_.setSkin(name); }
    void setToSetupPose() { skeleton_.setToSetupPose(); }
    void setSlotsToSetupPose() { skeleton_.setSlotsToSetupPose(); }
    /// Returns the animation with this name, or null if there is none.
    const Animation* findAnimation(std::string_view name) const;

    /// Appends the vertices that draw the slot, in the node's space and all in one colour. Returns the
    /// attachment that it shows, or null if the slot draws nothing. `slot` must be a valid index.
    const Attachment* appendVertices(uint16_t slot, std::vector<engine::Vertex>* vertices);
    /// Returns the blend function that the slot is drawn with.
    engine::BlendFunc getBlendFunc(uint16_t slot) const;

    /// Sets the listener that is notified when an animation reaches its end, including the end of each loop.
    /// It replaces the previous listener. It is called at the end of the update, at most once per track, and
    /// may do anything to the node. If it calls update() itself, completions in that nested update are
    /// reported with the next update.
    void setCompleteListener(TrackListener listener) { completeListener_ = std::move(listener); }
    /// Sets the listener for the events within animations. It is called at the end of the update, once per
    /// event, and may do anything that the complete listener may.
    void setEventListener(TrackListener listener) { eventListener_ = std::move(listener); }

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;

protected:
    /// Called each time the node has been given a skeleton.
    virtual void initialize() {}

private:
    // A run of consecutive slots that are drawn with one command.
    struct Batch {
        engine::Texture* texture;
        engine::BlendFunc blend;
        size_t firstVertex;
        size_t firstIndex;
        engine::TrianglesCommand command;
    };

    void showState();
    void tellListeners();
    void addSlot(uint16_t slot);
    /// Returns the batch for the vertices from `firstVertex` on: the last batch if it is compatible and has
    /// room, otherwise a new one.
    const Batch& batchFor(engine::Texture* texture, engine::BlendFunc blend, size_t firstVertex);
    engine::Color4B tint(const engine::Color4F& slot, const engine::Color4F& attachment) const;

    std::string dataFile_;
    std::string atlasFile_;
    Skeleton skeleton_;
    AnimationState state_;
    TrackListener completeListener_;
    TrackListener eventListener_;
    bool tellingListeners_ = false;

    // The geometry of the queued draw commands. It stays valid until the next draw().
    std::vector<engine::Vertex> vertices_;
    std::vector<uint16_t> indices_;
    std::vector<Batch> batches_;
    std::vector<engine::Vec2> positions_;
};

}  // namespace skeleton
