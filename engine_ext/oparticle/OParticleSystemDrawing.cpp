/*
 * Draws a system's particles and keeps what the drawing needs: texture, blend function, corner
 * offsets and texture coordinates. Without a material, the quads are built while the frame's
 * commands are queued, and go out as one quad command. With a material, a custom command is queued
 * and the quads are built when it runs, inside the material's first pass. The texture setters end
 * in setTextureWithRect, which settles the blend function together with the texture.
 */
#include <cmath>

#include "engine/render/GLProgramState.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/Texture.h"
#include "engine_ext/oparticle/OParticleSystem.h"

namespace OPX {

using engine::BlendFunc;
using engine::Mat4;
using engine::Size;
using engine::Texture;

namespace {

// A 64x32 picture fails even when it is untrimmed, because the original size has to be square too.
bool isWholeSquare(const engine::Rect& rect, bool rotated, engine::Vec2 offset, const Size& untrimmedSize) {
    const auto isSame = [](float a, float b) { return std::abs(a - b) < 0.000001f; };
    return !rotated && rect.origin == engine::Vec2() && offset == engine::Vec2() &&
           isSame(untrimmedSize.width, untrimmedSize.height) &&
           isSame(rect.size.width, untrimmedSize.width) && isSame(rect.size.height, untrimmedSize.height);
}

}  // namespace

void OParticleSystem::draw(engine::Renderer* renderer, const Mat4&, uint32_t flags) {
    if (_useMaterial) {
        if (!_material)
            return;
        _customCommand.init(getGlobalZOrder());
        // The command captures this, so the system has to exist until the renderer has run the
        // command.
        _customCommand.func = [this] { onDraw(); };
        renderer->addCommand(&_customCommand);
        return;
    }
    const size_t count = _texture ? _renderer.Render(*this, _quads) : 0;
    if (count == 0)
        return;
    Texture* const texture = _uvModule.getFramesTexture() ? _uvModule.getFramesTexture() : _texture.get();
    // The identity matrix adds no node transform, so Render has to have put it into the vertices
    // already.
    _quadCommand.init(getGlobalZOrder(), texture, getGLProgramState(), _blendFunc, _quads.data(), count,
                      Mat4::identity, flags);
    renderer->addCommand(&_quadCommand);
}

void OParticleSystem::onDraw() {
    const auto& techniques = _material->getTechniques();
    if (techniques.empty() || techniques.front()->passes.empty())
        return;
    engine::Pass* const pass = techniques.front()->passes.front();
    const size_t count = pass->getGLProgramState() ? _renderer.Render(*this, _quads) : 0;
    if (count == 0)
        return;
    pass->bind(Mat4::identity);
    _renderer.DrawQuads(_quads, count);
    pass->unbind();
}

// Grows the buffer but does not shrink it: a request for 100 quads leaves a buffer of 500 as it
// is.
void OParticleSystem::allocMemory(size_t particles) {
    if (particles > _quads.size())
        _quads.resize(particles);
}

void OParticleSystem::setTexture(Texture* texture) {
    const Size size = texture ? texture->getContentSize() : Size();
    setTextureWithRect(texture, {{}, size}, false, {}, size);
}

void OParticleSystem::setDisplayFrame(engine::SpriteFrame* frame) {
    _sheet = frame ? frame->getPlist() : "";
    if (frame)
        setTextureWithRect(frame->getTexture(), frame->getRectInPixels(), frame->isRotated(),
                           frame->getOffsetInPixels(), frame->getOriginalSizeInPixels());
    else
        setTexture(nullptr);
}

void OParticleSystem::setTextureWithRect(Texture* texture, const engine::Rect& rect, bool rotated,
                                         engine::Vec2 offset, const Size& untrimmedSize) {
    if (_texture != texture) {
        _texture = texture;
        _uvModule.framesDirty = true;
        updateBlendFunc();
    }
    // With a material, the corners and coordinates from setMaterialFile stay in force.
    if (_useMaterial || !texture)
        return;
    _framePartial = !isWholeSquare(rect, rotated, offset, untrimmedSize);
    _vertexInfo = OPX_PARTICLEQUAD_VERTEX_INFO::Create(texture, rect, rotated, offset, untrimmedSize);
    // Create measures left as a signed offset. Flipping it makes it a distance from the centre
    // like the other three: a centred 64x32 picture gives 1, 1, 0.5 and 0.5 for left, right,
    // bottom and top.
    _vertexInfo.left = -_vertexInfo.left;
}

void OParticleSystem::setBlendFunc(BlendFunc blend) {
    _blendFunc = blend;
    updateBlendFunc();
}

void OParticleSystem::updateBlendFunc() {
    if (!_texture)
        return;
    // Premultiplied blending fits only a texture whose colours are already multiplied by alpha, so
    // it gives way to the other kind here. Without a texture the choice waits until
    // setTextureWithRect calls again.
    const bool isPremultiplied = _blendFunc == BlendFunc::premultiplied;
    _opacityModifyRGB = isPremultiplied && _texture->hasPremultipliedAlpha();
    if (isPremultiplied && !_opacityModifyRGB)
        _blendFunc = BlendFunc::nonPremultiplied;
}

void OParticleSystem::setMaterialFile(const std::string& file) {
    _material = engine::Material::createWithFilename(file);
    if (!_material || !_useMaterial)
        return;
    _framePartial = false;
    _vertexInfo = {};
    _vertexInfo.uvBottomLeft = {0, 1};
    _vertexInfo.uvBottomRight = {1, 1};
    _vertexInfo.uvTopRight = {1, 0};
}

}  // namespace OPX
