#pragma once

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class GLProgramState;
class Texture;

/// A beam of light between two points, which may move every frame. It is drawn with the program "laser" when
/// the program cache has one, otherwise as a plain glow.
///
/// That program receives texture coordinates that run along the beam (u) and across it (v), a texture with
/// the beam's cross-section, and, if it declares them, "u_time" (seconds) and "u_length" (points).
class BeamNode : public Node {
public:
    static BeamNode* create();

    BeamNode();
    bool init() override;

    /// Sets the start point. Both end points are in this node's space.
    void setStart(Vec2 point) { start_ = point; }
    void setEnd(Vec2 point) { end_ = point; }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~BeamNode() override;

private:
    GLProgramState* prepareProgram();

    Vec2 start_;
    Vec2 end_;
    float time_ = 0;
    // Each beam has its own program state, because the uniform values differ between beams.
    RefPtr<GLProgramState> laser_;
    RefPtr<Texture> profile_;
    Quad quad_;
    QuadCommand command_;
};

}  // namespace engine
