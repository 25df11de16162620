#include "engine_ext/sprite/CustomMaterial.h"

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Gl.h"
#include "engine/render/Properties.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"

using engine::GLProgramState;
using engine::Properties;
using engine::SpriteFrame;
using engine::Texture;
using engine::Vec2;

namespace {

// Beyond this many seconds, a shader's float is too imprecise to distinguish consecutive frames.
constexpr float longestTime = 10000;

constexpr engine::Rect wholeTexture(0, 0, 1, 1);

bool readsMipmaps(const Texture::TexParams& params) {
    return params.minFilter != GL_NEAREST && params.minFilter != GL_LINEAR;
}

/// The shader is told to sample `area`, which is in texture coordinates.
void setTexture(GLProgramState* state, const std::string& name, Texture* texture,
                const Texture::TexParams& params, const engine::Rect& area) {
    // With a mipmap filter but no mipmaps, the texture would be black, also for everything else that uses it.
    if (readsMipmaps(params) && !texture->hasMipmaps())
        texture->generateMipmap();
    texture->setTexParameters(params);
    state->setUniformTexture(name, texture);
    state->setUniformVec2("u_texRectOffset", area.origin);
    state->setUniformVec2("u_texRectSize", {area.size.width, area.size.height});
}

template <typename T>
T read(const Properties& block, const std::string& name,
       bool (Properties::*getter)(std::string_view, T*) const) {
    T value{};
    (block.*getter)(name, &value);
    return value;
}

template <typename T>
void setAll(std::vector<UniformParam<T>>* params, const std::string& name, const T& value) {
    for (UniformParam<T>& param : *params) {
        if (param.name == name)
            param.value = value;
    }
}

}  // namespace

CustomMaterial* CustomMaterial::createWithFilename(const std::string& path) {
    const std::string fullPath = engine::FileUtils::getInstance()->fullPathForFilename(path);
    if (fullPath.empty())
        return nullptr;
    const engine::RefPtr<CustomMaterial> material = engine::adopt(new CustomMaterial());
    material->setRelativePath(path);
    if (!material->initWithFile(fullPath))
        return nullptr;
    material->retain();
    material->autorelease();
    return material.get();
}

CustomMaterial* CustomMaterial::clone() const {
    CustomMaterial* const copy = new CustomMaterial(*this);
    copy->autorelease();
    return copy;
}

void CustomMaterial::setRelativePath(const std::string& path) {
    relativePath_ = path.substr(0, path.find_last_of("/\\") + 1);
}

bool CustomMaterial::initWithFile(const std::string& fullPath) {
    fullPath_ = fullPath;
    const std::unique_ptr<Properties> root = Properties::createFromFile(fullPath);
    if (!root)
        return false;
    if (root->getBlocks().empty()) {
        engine::log("%s holds no material", fullPath.c_str());
        return false;
    }

    const Properties& block = *root->getBlocks().front();
    name_ = block.getId();
    for (const auto& child : block.getBlocks()) {
        if (child->getNamespace() == "technique")
            parseTechnique(*child);
        else if (child->getNamespace() == "renderState")
            parseRenderState(*child, &stateBlock_);
    }
    return true;
}

void CustomMaterial::parseTechnique(const Properties& block) {
    engine::Technique* const technique = engine::Technique::create(block.getId());
    addTechnique(technique);
    for (const auto& child : block.getBlocks()) {
        if (child->getNamespace() == "renderState") {
            parseRenderState(*child, &stateBlock_);
        } else if (child->getNamespace() == "pass") {
            engine::Pass* const pass = engine::Pass::create();
            technique->passes.pushBack(pass);
            parsePass(*child, pass);
        }
    }
}

void CustomMaterial::parsePass(const Properties& block, engine::Pass* pass) {
    pass->name = block.getId();
    for (const auto& child : block.getBlocks()) {
        const std::string& type = child->getNamespace();
        if (type == "shader")
            parseShader(*child, pass);
        else if (type == "renderState")
            parseRenderState(*child, &pass->stateBlock);
        else if (type == "editorUniforms")
            _parseEditorUniform(*child);
        else if (type == "uniforms")
            _parseUniformParams(*child, pass->getGLProgramState());
        else
            return;
    }
}

void CustomMaterial::parseShader(const Properties& block, engine::Pass* pass) {
    if (!block.exists("vertexShader") || !block.exists("fragmentShader"))
        return;
    const GLProgramState* const shared = GLProgramState::getOrCreateWithShaders(
        relativePath_ + block.getString("vertexShader"), relativePath_ + block.getString("fragmentShader"),
        block.getString("defines"));
    if (!shared) {
        engine::log("%s: the shaders of a pass cannot be used", fullPath_.c_str());
        return;
    }
    // Another material may use the same shaders with other values.
    GLProgramState* const state = GLProgramState::create(shared->getGLProgram());
    pass->setGLProgramState(state);
    for (const auto& [key, value] : block.getEntries()) {
        if (key != "vertexShader" && key != "fragmentShader" && key != "defines")
            setUniform(state, block, key);
    }
    for (const auto& child : block.getBlocks()) {
        if (child->getNamespace() == "sampler")
            parseSampler(*child, state);
    }
}

void CustomMaterial::parseSampler(const Properties& block, GLProgramState* state) {
    const std::string path = block.getString("path");
    const bool editorTexture = block.getBool("editorTexture");
    const Texture::TexParams params = readTexParams(block);
    if (editorTexture)
        textures_.push_back({block.getId(), params});
    if (path.empty())
        return;

    if (const SpriteFrame* const frame =
            engine::SpriteFrameCache::getInstance()->findSpriteFrameByName(path)) {
        if (frame->getTexture())
            setTexture(state, block.getId(), frame->getTexture(), params, frame->getTextureArea());
        return;
    }
    const std::string file = editorTexture ? path : relativePath_ + path;
    if (Texture* const texture = engine::Director::getInstance()->getTextureCache()->addImage(file))
        setTexture(state, block.getId(), texture, params, wholeTexture);
}

void CustomMaterial::parseRenderState(const Properties& block, engine::StateBlock* state) {
    for (const auto& [key, value] : block.getEntries()) {
        state->setState(key, value);
        if (key == "blend")
            useBlendFunc_ |= value == "true";
        else if (key == "blendSrc")
            blendFunc_.src = engine::blendFactorNamed(value);
        else if (key == "blendDst")
            blendFunc_.dst = engine::blendFactorNamed(value);
    }
}

void CustomMaterial::_parseEditorUniform(const Properties& block) {
    for (const auto& [name, value] : block.getEntries())
        editorUniforms_[name] = block.getBool(name);
}

void CustomMaterial::_parseUniformParams(const Properties& block, GLProgramState* state) {
    if (!state)
        return;
    for (const auto& [name, value] : block.getEntries()) {
        setUniform(state, block, name);
        const auto exposed = editorUniforms_.find(name);
        if (exposed != editorUniforms_.end() && exposed->second)
            addParam(block, name);
    }
}

void CustomMaterial::addParam(const Properties& block, const std::string& name) {
    switch (block.getType(name)) {
        case Properties::Type::Number:
            floats_.push_back({name, block.getFloat(name)});
            break;
        case Properties::Type::Vector2:
            vec2s_.push_back({name, read(block, name, &Properties::getVec2)});
            break;
        case Properties::Type::Vector3:
            vec3s_.push_back({name, read(block, name, &Properties::getVec3)});
            break;
        case Properties::Type::Vector4:
            vec4s_.push_back({name, read(block, name, &Properties::getVec4)});
            break;
        case Properties::Type::Matrix:
            mat4s_.push_back({name, read(block, name, &Properties::getMat4)});
            break;
        default:
            strings_.push_back({name, block.getString(name)});
    }
}

void CustomMaterial::setParamFloat(const std::string& name, float value) {
    setAll(&floats_, name, value);
    if (GLProgramState* const state = _getGLProgramState())
        state->setUniformFloat(name, value);
}

void CustomMaterial::setParamsVec2(const std::string& name, Vec2 value) {
    setAll(&vec2s_, name, value);
    if (GLProgramState* const state = _getGLProgramState())
        state->setUniformVec2(name, value);
}

void CustomMaterial::setParamsVec3(const std::string& name, engine::Vec3 value) {
    setAll(&vec3s_, name, value);
    if (GLProgramState* const state = _getGLProgramState())
        state->setUniformVec3(name, value);
}

void CustomMaterial::setParamsVec4(const std::string& name, engine::Vec4 value) {
    setAll(&vec4s_, name, value);
    if (GLProgramState* const state = _getGLProgramState())
        state->setUniformVec4(name, value);
}

void CustomMaterial::setParamsMat4(const std::string& name, const engine::Mat4& value) {
    setAll(&mat4s_, name, value);
    if (GLProgramState* const state = _getGLProgramState())
        state->setUniformMat4(name, value);
}

void CustomMaterial::setParamsString(const std::string& name, const std::string& value) {
    setAll(&strings_, name, value);
    if (GLProgramState* const state = _getGLProgramState())
        state->setParameterAutoBinding(name, value);
}

GLProgramState* CustomMaterial::_getGLProgramState() const {
    if (techniques_.empty() || techniques_.at(0)->passes.empty())
        return nullptr;
    return techniques_.at(0)->passes.at(0)->getGLProgramState();
}

void CustomMaterial::updateUniformTime(float dt) {
    time_ = time_ + dt < longestTime ? time_ + dt : 0;
    for (const engine::Technique* technique : techniques_) {
        for (const engine::Pass* pass : technique->passes) {
            if (GLProgramState* const state = pass->getGLProgramState())
                state->setUniformFloat("u_time", time_);
        }
    }
}

void CustomMaterial::setParamsTexture(SpriteFrame* frame) {
    GLProgramState* const state = _getGLProgramState();
    if (!state || !frame || !frame->getTexture())
        return;
    for (const UniformParamTexture& param : textures_)
        setTexture(state, param.name, frame->getTexture(), param.value, frame->getTextureArea());
}
