#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/render/Material.h"

/// A material parameter that the scene editor exposes.
template <typename T>
struct UniformParam {
    std::string name;
    T value;
};
using UniformParamFloat = UniformParam<float>;
using UniformParamVec2 = UniformParam<engine::Vec2>;
using UniformParamVec3 = UniformParam<engine::Vec3>;
using UniformParamVec4 = UniformParam<engine::Vec4>;
using UniformParamMat4 = UniformParam<engine::Mat4>;
/// An auto-bound uniform: the string names a value that the engine supplies.
using UniformParamString = UniformParam<std::string>;
/// A sampler that is bound to the texture of the sprite's own frame, with its filter and wrap modes.
using UniformParamTexture = UniformParam<engine::Texture::TexParams>;

/// A material authored in the scene editor. Paths in its file are relative to that file's folder.
///
/// Besides its own uniforms, a shader may declare "u_time", the number of seconds for which the material
/// has been drawn, and "u_texRectOffset" and "u_texRectSize", the sprite frame's rectangle in normalized
/// texture coordinates.
class CustomMaterial : public engine::Material {
public:
    /// Loads a material. Logs an error and returns null if the file is missing or malformed. A pass whose
    /// shaders cannot be used is left without a program state.
    static CustomMaterial* createWithFilename(const std::string& path);
    CustomMaterial* clone() const override;

    /// Sets the base folder for paths in the material file: `path` up to and including its last separator.
    void setRelativePath(const std::string& path);
    const std::string& getRelativePath() const { return relativePath_; }
    bool initWithFile(const std::string& fullPath);

    /// These return the parameters that the editor exposes, in file order.
    const std::vector<UniformParamFloat>& getParamsFloat() const { return floats_; }
    const std::vector<UniformParamVec2>& getParamsVec2() const { return vec2s_; }
    const std::vector<UniformParamVec3>& getParamsVec3() const { return vec3s_; }
    const std::vector<UniformParamVec4>& getParamsVec4() const { return vec4s_; }
    const std::vector<UniformParamMat4>& getParamsMat4() const { return mat4s_; }
    const std::vector<UniformParamString>& getParamsString() const { return strings_; }

    // These set a uniform of the first pass, whether or not the editor exposes it.
    void setParamFloat(const std::string& name, float value);
    void setParamsVec2(const std::string& name, engine::Vec2 value);
    void setParamsVec3(const std::string& name, engine::Vec3 value);
    void setParamsVec4(const std::string& name, engine::Vec4 value);
    void setParamsMat4(const std::string& name, const engine::Mat4& value);
    void setParamsString(const std::string& name, const std::string& value);

    /// Returns the program state of the first pass, or null if there is none.
    engine::GLProgramState* _getGLProgramState() const;

    /// Advances "u_time", which wraps to 0 after 10,000 seconds.
    void updateUniformTime(float dt) override;
    void setParamsTexture(engine::SpriteFrame* frame) override;
    bool useBlendFunc() const override { return useBlendFunc_; }
    engine::BlendFunc getBlendFunc() const override { return blendFunc_; }

private:
    CustomMaterial() = default;
    CustomMaterial(const CustomMaterial& other) = default;

    void parseTechnique(const engine::Properties& block);
    void parsePass(const engine::Properties& block, engine::Pass* pass);
    void parseShader(const engine::Properties& block, engine::Pass* pass);
    void parseSampler(const engine::Properties& block, engine::GLProgramState* state);
    void parseRenderState(const engine::Properties& block, engine::StateBlock* state);
    void _parseEditorUniform(const engine::Properties& block);
    void _parseUniformParams(const engine::Properties& block, engine::GLProgramState* state);
    void addParam(const engine::Properties& block, const std::string& name);

    std::string relativePath_;
    std::string fullPath_;
    std::vector<UniformParamFloat> floats_;
    std::vector<UniformParamVec2> vec2s_;
    std::vector<UniformParamVec3> vec3s_;
    std::vector<UniformParamVec4> vec4s_;
    std::vector<UniformParamMat4> mat4s_;
    std::vector<UniformParamString> strings_;
    std::vector<UniformParamTexture> textures_;
    // Which uniforms the editor exposes, by name.
    std::map<std::string, bool> editorUniforms_;
    engine::BlendFunc blendFunc_;
    bool useBlendFunc_ = false;
    float time_ = 0;
};
