#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class Texture;

/// The fading trail of a moving point: a ribbon through the places where this node has been.
class MotionStreak : public Node {
public:
    /// Each place fades out within `fadeSeconds`; a new one is kept when the node moved by `minSegment`
    /// points. Null when there is no such picture, which runs along the ribbon from tail to head.
    static MotionStreak* create(float fadeSeconds, float minSegment, float width, Color3B color,
                                const std::string& file);
    static MotionStreak* create(float fadeSeconds, float minSegment, float width, Color3B color,
                                Texture* texture);

    MotionStreak();

    /// Moves this node with the anchor point of another one, in whatever layer that lies, `offset` away in
    /// this node's parent's space. The other node is kept alive; when it leaves the scene the streak stays
    /// where it is. Null ends it, and so does a removal with clean-up.
    void followNode(Node* node, Vec2 offset = {});
    /// Drops the ribbon.
    void reset();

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
        // From 1 down to 0.
        float life;
    };

    /// The two ribbon edges at a place, given its neighbours.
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
