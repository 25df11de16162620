#pragma once

#include <string>
#include <string_view>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"
#include "engine/math/Color.h"
#include "engine/render/GLProgramState.h"

namespace engine {

class Properties;
class SpriteFrame;

/// The GL constant of a blend factor's name, such as "ONE_MINUS_SRC_ALPHA", in any case; ONE for others.
uint32_t blendFactorNamed(std::string_view name);

/// Blend, cull and depth switches, set by the keys of a material file: "blend", "blendSrc", "blendDst",
/// "cullFace", "cullFaceSide", "frontFace", "depthTest", "depthWrite", "depthFunc". Unknown keys are ignored.
class StateBlock {
public:
    void setState(const std::string& key, const std::string& value);

    /// Brings GL into this state, or back to the engine's usual one.
    void bind() const;
    static void restore();

    bool blend = false;
    BlendFunc blendFunc{1, 0};
    bool cullFace = false;
    uint32_t cullSide = 0x0405;
    uint32_t frontFace = 0x0901;
    bool depthTest = false;
    bool depthWrite = true;
    uint32_t depthFunc = 0x0201;
};

class Pass : public RefCounted {
public:
    static Pass* create();

    GLProgramState* getGLProgramState() const { return programState_.get(); }
    void setGLProgramState(GLProgramState* state) { programState_ = state; }

    /// For objects that draw a mesh of their own: applies state block and program, and restores the state.
    void bind(const Mat4& modelView);
    void unbind();

    std::string name;
    StateBlock stateBlock;

private:
    RefPtr<GLProgramState> programState_;
};

class Technique : public RefCounted {
public:
    static Technique* create(const std::string& name);

    std::string name;
    RefVector<Pass> passes;
    StateBlock stateBlock;
};

/// Ways to draw something: techniques of passes. The first technique is current unless another is chosen.
class Material : public RefCounted {
public:
    /// Reads a material file; null when it is missing or cannot be parsed.
    static Material* createWithFilename(const std::string& path);
    static Material* createWithProperties(const Properties& root);

    const std::string& getName() const { return name_; }
    const RefVector<Technique>& getTechniques() const { return techniques_; }
    Technique* getTechnique() const { return current_; }
    Technique* getTechniqueByName(const std::string& name) const;
    void setTechnique(const std::string& name);
    StateBlock& getStateBlock() { return stateBlock_; }

    // What a sprite asks of its material.

    /// Called for every pass of every frame drawn.
    virtual void updateUniformTime(float /*dt*/) {}
    /// The sprite shows another frame.
    virtual void setParamsTexture(SpriteFrame* /*frame*/) {}
    virtual bool useBlendFunc() const { return false; }
    virtual BlendFunc getBlendFunc() const { return {}; }
    /// The path under which a sprite asked for this material.
    void setMaterialPath(const std::string& path) { materialPath_ = path; }
    const std::string& getMaterialPath() const { return materialPath_; }

protected:
    /// Appends a technique and makes it current when it is the first.
    void addTechnique(Technique* technique);

    // Steps of reading a material file.

    /// Sets the uniform `key` of the program to the value under that key.
    static void setUniform(GLProgramState* state, const Properties& block, const std::string& key);
    /// How a "sampler" block wants its texture read: "wrapS", "wrapT", "minFilter", "magFilter", "mipmap".
    static Texture::TexParams readTexParams(const Properties& sampler);

    std::string name_;
    RefVector<Technique> techniques_;
    Technique* current_ = nullptr;
    StateBlock stateBlock_;

private:
    void readTechnique(const Properties& block);
    static void readPass(const Properties& block, Pass* pass);
    static void readShader(const Properties& block, Pass* pass);
    static void readSampler(const Properties& block, GLProgramState* state);

    std::string materialPath_;
};

}  // namespace engine
