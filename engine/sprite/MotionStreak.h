#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class Texture;

/// The fading trail of a moving point: a ribbon through this node's recent positions.
class MotionStreak : public Node {
public:
    /// Creates a streak whose points each fade out over `fadeSeconds`. A new point is added whenever the node
    /// has moved by `minSegment`. The image runs along the ribbon from tail to head. Returns null if the
    /// image cannot be loaded.
    static MotionStreak* create(float fadeSeconds, float minSegment, float width, Color3B color,
                                const std::string& file);
    static MotionStreak* create(float fadeSeconds, float minSegment, float width, Color3B color,
                                Texture* texture);

    MotionStreak();

    /// Makes this node follow the anchor point of `node`, which may have any parent. `offset` is in the space
    /// of this node's parent. Retains `node`; while it is out of the scene, the streak stays where it is.
    /// Following stops when null is passed or the streak is removed with cleanup.
    void followNode(Node* node, Vec2 offset = {});

    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    BlendFunc getBlendFunc() const { return blend_; }

    void update(float dt) override;
    void cleanup() override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~MotionStreak() override;

private:
    struct Place {
        // In the parent's space.
        Vec2 position;
        // Falls from 1 to 0 as the point fades.
        float life;
    };

    /// Appends the ribbon's two edge vertices at `place`; its neighbours determine the direction.
    void addEdges(const Place& before, const Place& place, const Place& after, float along);

    // Oldest first.
    std::deque<Place> places_;
    float fadeSeconds_ = 1;
    float minSegment_ = 1;
    float width_ = 1;
    RefPtr<Texture> texture_;
    BlendFunc blend_;
    RefPtr<Node> followed_;
    Vec2 offset_;

    std::vector<Vertex> vertices_;
    std::vector<uint16_t> indices_;
    TrianglesCommand command_;
};

}  // namespace engine
