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
/// The engine sets these uniforms automatically if a program declares them: "u_projection" (mat4), "u_mvp"
/// (mat4: projection times model-view) and "u_texture" (sampler2D, unit 0). The varyings of the built-in
/// vertex shaders are "v_color" and "v_texCoord".
///
/// Sources get no standard preamble, so a fragment shader must declare its own precision. `defines` is a list
/// like "SOFT;STEPS 4"; each entry is prepended to both sources as a "#define".
class GLProgram : public RefCounted, public ContextResource {
public:
    static constexpr uint32_t attributePosition = 0;
    static constexpr uint32_t attributeColor = 1;
    static constexpr uint32_t attributeTexCoord = 2;

    // Keys of the built-in programs in the program cache.
    /// The default program for batches: textured, coloured vertices that are already in view space.
    static const char* const positionTextureColorNoMVP;
    static const char* const positionTextureColor;
    static const char* const positionTexture;
    static const char* const positionColor;

    /// Compiles and links a program. Each of these functions logs the reason and returns null if a shader
    /// does not compile or link, or if a file is missing or empty.
    static GLProgram* createWithByteArrays(std::string_view vertexSource, std::string_view fragmentSource,
                                           std::string_view defines = {});
    static GLProgram* createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile,
                                          std::string_view defines = {});
    /// Creates a program from a fragment shader and the built-in vertex shader for view-space vertices.
    static GLProgram* createWithFragment(std::string_view fragmentSource);

    uint32_t getProgram() const { return program_; }
    /// Returns the location of a uniform, or -1 if the program has no such uniform.
    int getUniformLocation(std::string_view name) const;
    bool hasUniform(std::string_view name) const { return getUniformLocation(name) >= 0; }

    /// Makes the program current and sets the built-in uniforms, using the director's model-view matrix.
    void use();
    /// Sets the built-in uniforms. The program must be current.
    void setUniformsForBuiltins(const float* modelView);

    /// Recompiles the same sources after a context loss.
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

/// A cache of shader programs by key. The built-in programs are always available.
class GLProgramCache {
public:
    static GLProgramCache* getInstance();

    /// Returns the program, or null if the key is unknown. The cache owns the program.
    GLProgram* getGLProgram(std::string_view key);
    /// Retains `program` under `key`, replacing any previous entry. Does nothing if `program` is null.
    void addGLProgram(GLProgram* program, std::string_view key);

private:
    GLProgramCache() = default;

    RefMap<GLProgram> programs_;
};

}  // namespace engine
