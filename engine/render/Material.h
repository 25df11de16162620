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

/// Returns the GL constant for a blend factor's name, such as "ONE_MINUS_SRC_ALPHA", ignoring case. Returns
/// GL_ONE for an unknown name.
uint32_t blendFactorNamed(std::string_view name);

/// Blend, cull and depth state, set by the keys of a material file: "blend", "blendSrc", "blendDst",
/// "cullFace", "cullFaceSide", "frontFace", "depthTest", "depthWrite", "depthFunc". Unknown keys are ignored.
class StateBlock {
public:
    void setState(const std::string& key, const std::string& value);

    /// Applies this state to GL.
    void bind() const;
    /// Restores the engine's default state: blending and depth writes on, culling and the depth test off.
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
    /// Returns a copy with a program state of its own.
    Pass* clone() const;

    GLProgramState* getGLProgramState() const { return programState_.get(); }
    void setGLProgramState(GLProgramState* state) { programState_ = state; }

    /// Applies the state block and the program, for an object that draws its own mesh. Call unbind()
    /// afterwards to restore the default state.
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
    /// Returns a copy with passes of its own.
    Technique* clone() const;

    std::string name;
    RefVector<Pass> passes;
    StateBlock stateBlock;
};

/// Describes how to draw something, as a list of techniques that each consist of passes. The first technique
/// is current by default.
class Material : public RefCounted {
public:
    /// Loads a material file. Returns null if it is missing or cannot be parsed.
    static Material* createWithFilename(const std::string& path);
    static Material* createWithProperties(const Properties& root);

    /// Returns a copy whose uniforms can be set without affecting this material.
    virtual Material* clone() const;

    const std::string& getName() const { return name_; }
    const RefVector<Technique>& getTechniques() const { return techniques_; }
    Technique* getTechnique() const { return current_; }
    /// Returns the technique with this name, or null. The material owns it.
    Technique* getTechniqueByName(const std::string& name) const;
    /// Makes the named technique current. Does nothing if there is no such technique.
    void setTechnique(const std::string& name);
    StateBlock& getStateBlock() { return stateBlock_; }

    // Hooks that a sprite calls on its material.

    /// Called once for each pass whenever the sprite is drawn.
    virtual void updateUniformTime(float /*dt*/) {}
    /// Called when the material is assigned to a sprite that has a frame, and whenever that frame is set.
    virtual void setParamsTexture(SpriteFrame* /*frame*/) {}
    virtual bool useBlendFunc() const { return false; }
    virtual BlendFunc getBlendFunc() const { return {}; }
    /// Records the path that a sprite used to load this material.
    void setMaterialPath(const std::string& path) { materialPath_ = path; }
    const std::string& getMaterialPath() const { return materialPath_; }

protected:
    Material() = default;
    Material(const Material& other);

    /// Appends a technique and makes it current when it is the first.
    void addTechnique(Technique* technique);

    // Steps of reading a material file.

    /// Sets the uniform named `key` to the value that `block` has for that key.
    static void setUniform(GLProgramState* state, const Properties& block, const std::string& key);
    /// Reads the texture parameters of a "sampler" block: "wrapS", "wrapT",
    /// "minFilter", "magFilter", "mipmap".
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
