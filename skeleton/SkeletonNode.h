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

/// Shows a skeleton and plays its animations. A node without a skeleton is legal: it draws nothing, and what
/// it is told to play or wear has no effect.
///
/// From the moment it enters the scene the node advances by itself once a frame; unscheduleUpdate() stops
/// that, and update(dt) advances it by hand.
class SkeletonNode : public engine::Node {
public:
    using TrackListener = std::function<void(int track, const std::string& name)>;

    static SkeletonNode* create();
    /// Many nodes may share the data, which they keep alive.
    static SkeletonNode* createWithData(SkeletonData* data);
    /// Null, with a log line, when a file is missing or broken. `scale` multiplies the skeleton's lengths.
    static SkeletonNode* createWithJsonFile(const std::string& skeletonFile, Atlas* atlas, float scale = 1);
    static SkeletonNode* createWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile,
                                            float scale = 1);
    static SkeletonNode* createWithBinaryFile(const std::string& skeletonFile, Atlas* atlas, float scale = 1);
    static SkeletonNode* createWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile,
                                              float scale = 1);

    /// False when the compact skeleton file is of a version that this runtime cannot read. Missing and broken
    /// files are no matter of version.
    static bool spineFileAvailable(const std::string& skeletonFile, const std::string& atlasFile);

    /// These may be called again on a live node, which keeps its parent and place and starts anew with
    /// nothing playing. After a failure it has no skeleton.
    bool initWithData(SkeletonData* data);
    bool initWithJsonFile(const std::string& skeletonFile, Atlas* atlas, float scale);
    bool initWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile, float scale);
    bool initWithBinaryFile(const std::string& skeletonFile, Atlas* atlas, float scale);
    bool initWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile, float scale);

    /// Files by name, one at a time: the node is made anew from the compact form as soon as both are known,
    /// and with each further change.
    void setDataFile(const std::string& file);
    void setAtlasFile(const std::string& file);
    /// The same at once. Nothing happens while a name is empty.
    void changeSkeleton(const std::string& skeletonFile, const std::string& atlasFile, float scale);

    /// Null without a skeleton.
    SkeletonData* getSkeletonData() const { return skeleton_.getData(); }
    Skeleton& getSkeleton() { return skeleton_; }
    const Skeleton& getSkeleton() const { return skeleton_; }
    AnimationState& getState() { return state_; }
    const AnimationState& getState() const { return state_; }

    // What AnimationState and Skeleton say about these holds here.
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
    /// The animation of that name, or null.
    const Animation* findAnimation(std::string_view name) const;

    /// Hears of each animation that completes a pass, looping ones included, at the end of the update in
    /// which it did; at most once in an update for each track. It may do anything to the node; what completes
    /// in an update that it runs by hand is told with the next one. There is one listener: setting another
    /// replaces it.
    void setCompleteListener(TrackListener listener) { completeListener_ = std::move(listener); }
    /// The same for the events within animations.
    void setEventListener(TrackListener listener) { eventListener_ = std::move(listener); }

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;

protected:
    /// Runs each time the node got a skeleton.
    virtual void initialize() {}

private:
    // Slots that follow each other and are drawn in one go.
    struct Batch {
        engine::Texture* texture;
        BlendMode blend;
        size_t firstVertex;
        size_t firstIndex;
        engine::TrianglesCommand command;
    };

    void showState();
    void tellListeners();
    void addSlot(uint16_t slot);
    /// Where so many more vertices go: the last batch if it fits, else a new one.
    const Batch& batchFor(engine::Texture* texture, BlendMode blend, size_t vertexCount);
    engine::Color4B tint(const engine::Color4F& slot, const engine::Color4F& attachment) const;

    std::string dataFile_;
    std::string atlasFile_;
    Skeleton skeleton_;
    AnimationState state_;
    TrackListener completeListener_;
    TrackListener eventListener_;
    bool tellingListeners_ = false;

    // What is drawn, kept until the next draw.
    std::vector<engine::Vertex> vertices_;
    std::vector<uint16_t> indices_;
    std::vector<Batch> batches_;
    std::vector<engine::Vec2> positions_;
};

}  // namespace skeleton
