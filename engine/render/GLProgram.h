#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefMap.h"
#include "engine/render/ContextResource.h"

namespace engine {

/// A linked shader program. Attribute 0 is "a_position", 1 "a_color", 2 "a_texCoord".
///
/// Uniforms that the engine fills by itself, where a program declares them: "u_projection" (mat4), "u_mvp"
/// (mat4: projection times model-view) and "u_texture" (sampler2D, unit 0). The varyings of the built-in
/// vertex shaders are "v_color" and "v_texCoord".
///
/// Sources are compiled as they stand: a fragment shader states its own precision. `defines` is a list like
/// "SOFT;STEPS 4", each entry a "#define" in front of both sources.
class GLProgram : public RefCounted, public ContextResource {
public:
    static constexpr uint32_t attributePosition = 0;
    static constexpr uint32_t attributeColor = 1;
    static constexpr uint32_t attributeTexCoord = 2;

    // Keys of the built-in programs in the program cache.
    /// Position, texture and colour, vertices already in view points: the standard program of batches.
    static const char* const positionTextureColorNoMVP;
    static const char* const positionTextureColor;
    static const char* const positionTexture;
    static const char* const positionColor;

    /// All return null, with a log line, when a text does not compile or a file is missing.
    static GLProgram* createWithByteArrays(std::string_view vertexSource, std::string_view fragmentSource,
                                           std::string_view defines = {});
    static GLProgram* createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile,
                                          std::string_view defines = {});
    /// With the built-in vertex shader that takes vertices in view points.
    static GLProgram* createWithFragment(std::string_view fragmentSource);

    uint32_t getProgram() const { return program_; }
    /// The place of a uniform, or -1.
    int getUniformLocation(std::string_view name) const;
    bool hasUniform(std::string_view name) const { return getUniformLocation(name) >= 0; }

    /// Makes the program current and fills the built-in uniforms, with the director's current model-view
    /// matrix.
    void use();
    /// Fills the built-in uniforms. The program must be current.
    void setUniformsForBuiltins(const float* modelView);

    /// Compiles the same sources again, after a lost context.
    void recreate() override;

protected:
    ~GLProgram() override;

private:
    struct Uniform {
        std::string name;
        int location;
    };

    bool build();
    void findUniforms();

    std::string vertexSource_;
    std::string fragmentSource_;
    uint32_t program_ = 0;
    std::vector<Uniform> uniforms_;
    int projectionLocation_ = -1;
    int modelViewProjectionLocation_ = -1;
};

/// Programs by key. The built-in ones are there from the start.
class GLProgramCache {
public:
    static GLProgramCache* getInstance();

    /// The program, or null. It belongs to the cache.
    GLProgram* getGLProgram(std::string_view key);
    /// Replaces what stood under the key.
    void addGLProgram(GLProgram* program, std::string_view key);

private:
    GLProgramCache() = default;

    RefMap<GLProgram> programs_;
};

}  // namespace engine
