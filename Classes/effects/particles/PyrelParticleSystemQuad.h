#pragma once

#include <string>

#include "Classes/effects/particles/PyrelParticleSystem.h"
#include "engine/particle/QuadParticleSystem.h"

/// The particle system of the game's effects: a PyrelParticleSystem that draws each particle as a quad.
///
/// It keeps a list of sprite frames, all of one texture, from which the particles choose. The first texture
/// that it is given stays; setTexture() and setTextureWithRect() add to the list. It draws nothing without a
/// frame. The effect shaders exist only after game::createShaderGLProgram(); a system that is created before,
/// or that asks for an unknown shader, uses the plain one.
class PyrelParticleSystemQuad
    : public engine::QuadParticleSystem<PyrelParticleSystemQuad, PyrelParticleSystem> {
public:
    static constexpr const char* className = "PyrelParticleSystemQuad";
    /// Frames beyond this many are ignored.
    static constexpr int maxFrames = 100;

    /// Returns a new system that is ready to be added to the scene, owned by the release pool, or null if the
    /// description cannot be applied. This is createWithJsonFile() and, if it is needed, autoUpdateTexture().
    static PyrelParticleSystemQuad* createTextured(const std::string& file);

    /// Like createTextured(), but the system has no texture yet, unless it is described with a texture sheet.
    static PyrelParticleSystemQuad* createWithJsonFile(const std::string& file);
    static PyrelParticleSystemQuad* createWithJsonString(const std::string& text);

    bool initWithTotalParticles(int count) override;

    /// Adds the description's main picture, an image file or else a sprite frame, to the frames.
    void autoUpdateTexture();
    /// These add a frame. They do nothing if it is null or unknown.
    void addSpriteFrame(engine::SpriteFrame* frame) { setDisplayFrame(frame); }
    void addSpriteFrame(const std::string& name);
    void setTextureWithRect(engine::Texture* texture, const engine::Rect& rect, bool rotated,
                            engine::Vec2 offset, const engine::Size& untrimmedSize) override;
    /// Adds a part of the system's texture to the frames. The parameters mean the same as in SpriteFrame.
    void initTexCoordsWithRect(const engine::Rect& rect, bool rotated, engine::Vec2 offset,
                               const engine::Size& untrimmedSize);
    int getSpriteFrameCount() const override { return static_cast<int>(frames_.size()); }

    /// Gives the system a new state of the shader that its description asks for. Without an "alphaTexture"
    /// the particles are unmasked, or flat.
    void UpdateGLProgramState();
    /// Replaces the shader's second texture, a mask or a normal map. Does nothing if the description names
    /// none.
    void SetAlphaTexture(engine::Texture* texture);

    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;

protected:
    void updateParticleQuads() override;

private:
    /// Gives the normal-mapped shader its material and its light.
    void onPassUnifoAndBindTex();
};
