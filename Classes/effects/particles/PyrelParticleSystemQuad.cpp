#include "Classes/effects/particles/PyrelParticleSystemQuad.h"

#include "Classes/effects/particles/TextureSheetAnimationModule.h"
#include "engine/app/Director.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Gl.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/TextureCache.h"

using namespace engine;

namespace {

// The values of a description's "shaderType", apart from 0 for the plain shader.
enum ShaderType { maskedShader = 1, distortingShader = 2, normalMappedShader = 3 };

GLProgram* findEffectProgram(int shaderType) {
    GLProgramCache* const programs = GLProgramCache::getInstance();
    switch (shaderType) {
        case maskedShader:
            return programs->getGLProgram("fx_alpha");
        case distortingShader:
            return programs->getGLProgram("fx_distort_additive");
        case normalMappedShader:
            return programs->getGLProgram("efx_normalMapped");
        default:
            return nullptr;
    }
}

// Returns a second texture that leaves the particles as they are: a flat normal map, or a white mask.
RefPtr<Texture> createNeutralTexture(int shaderType) {
    constexpr uint8_t flat[] = {128, 128, 255, 255};
    constexpr uint8_t white[] = {255, 255, 255, 255};
    RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(shaderType == normalMappedShader ? flat : white, 1, 1, {1, 1});
    return texture;
}

// How normal-mapped particles reflect, and the white point light that shines on them. The light's position is
// in the space of the system's parent.
constexpr Vec4 materialDiffuse{1, 1, 1, 1};
constexpr Vec4 materialAmbient{0.5f, 0.5f, 0.5f, 1};
constexpr Vec4 lightColor{1, 1, 1, 1};
constexpr Vec2 lightPosition(-1000, -1000);
constexpr float lightHeight = 1000;

}  // namespace

PyrelParticleSystemQuad* PyrelParticleSystemQuad::createTextured(const std::string& file) {
    PyrelParticleSystemQuad* const system = createWithJsonFile(file);
    if (system && !system->getTexture())
        system->autoUpdateTexture();
    return system;
}

PyrelParticleSystemQuad* PyrelParticleSystemQuad::createWithJsonFile(const std::string& file) {
    return createWith<PyrelParticleSystemQuad>(&PyrelParticleSystem::initWithJsonFile, file);
}

PyrelParticleSystemQuad* PyrelParticleSystemQuad::createWithJsonString(const std::string& text) {
    return createWith<PyrelParticleSystemQuad>(&PyrelParticleSystem::initWithJsonString, text);
}

bool PyrelParticleSystemQuad::initWithTotalParticles(int count) {
    if (!QuadParticleSystem::initWithTotalParticles(count))
        return false;
    UpdateGLProgramState();
    return true;
}

// ---- Frames

void PyrelParticleSystemQuad::autoUpdateTexture() {
    if (Texture* const image = loadMainImage())
        setTexture(image);
    else
        addSpriteFrame(mainTextureName_);
}

void PyrelParticleSystemQuad::addSpriteFrame(const std::string& name) {
    if (!name.empty())
        addSpriteFrame(Sprite::frameNamed(name));
}

void PyrelParticleSystemQuad::setTextureWithRect(Texture* texture, const Rect& rect, bool rotated,
                                                 Vec2 offset, const Size& untrimmedSize) {
    if (!texture)
        return;
    // The emitter only stores the texture; the override of the class in between would come back here.
    if (!getTexture())
        PyrelParticleSystem::setTexture(texture);  // NOLINT(bugprone-parent-virtual-call)
    initTexCoordsWithRect(rect, rotated, offset, untrimmedSize);
}

void PyrelParticleSystemQuad::initTexCoordsWithRect(const Rect& rect, bool rotated, Vec2 offset,
                                                    const Size& untrimmedSize) {
    if (getSpriteFrameCount() < maxFrames)
        frames_.emplace_back(getTexture(), rect, rotated, offset, untrimmedSize);
}

// ---- Drawing

void PyrelParticleSystemQuad::UpdateGLProgramState() {
    // Without a state, the renderer uses its plain program.
    setGLProgramState(GLProgramState::create(findEffectProgram(shaderType_)));
    GLProgramState* const state = getGLProgramState();
    if (!state)
        return;
    // A sampler that is left unset would read whatever texture was bound last.
    state->setUniformTexture("alphaTexture", createNeutralTexture(shaderType_).get());
    if (!alphaTextureName_.empty())
        SetAlphaTexture(Director::getInstance()->getTextureCache()->addImage(alphaTextureName_));
    SetColorPower(colorPower_);
}

void PyrelParticleSystemQuad::SetAlphaTexture(Texture* texture) {
    if (!texture || alphaTextureName_.empty() || !getGLProgramState())
        return;
    if (shaderType_ != normalMappedShader)
        texture->setTexParameters({GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT});
    getGLProgramState()->setUniformTexture("alphaTexture", texture);
}

void PyrelParticleSystemQuad::updateParticleQuads() {
    const PyrelParticleDataExpansion& e = expansion_;
    quads_.update(*this, particles_, {frames_, e.width, e.height, e.frameIndex, e.depth}, particleCount_);
}

void PyrelParticleSystemQuad::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (shaderType_ == normalMappedShader && getGLProgramState() && getTexture())
        onPassUnifoAndBindTex();
    QuadParticleSystem::draw(renderer, transform, flags);
}

// The state is this system's own, so the values are still there when the renderer gets to its quads.
void PyrelParticleSystemQuad::onPassUnifoAndBindTex() {
    const TextureSheetAnimationModule* const sheet = getSheetModule();
    const Size size = sheet ? sheet->getTileSize() : getTexture()->getContentSizeInPixels();
    const Vec2 light = getParentToNodeTransform().transformPoint(lightPosition);

    GLProgramState* const state = getGLProgramState();
    state->setUniformVec4("u_diffuseM", materialDiffuse);
    state->setUniformVec4("u_ambientM", materialAmbient);
    state->setUniformVec4("u_diffuseL", lightColor);
    state->setUniformVec4("u_ambientL", lightColor);
    state->setUniformVec2("u_contentSize", {size.width, size.height});
    state->setUniformVec4("u_lightPosInLocalSpace", {light.x, light.y, lightHeight, 1});
}
