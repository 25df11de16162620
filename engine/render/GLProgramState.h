#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"
#include "engine/math/Mat4.h"
#include "engine/render/GLProgram.h"
#include "engine/texture/Texture.h"

namespace engine {

/// A program together with the values of its uniforms.
class GLProgramState : public RefCounted {
public:
    /// Creates a new, unshared state. Returns null if `program` is null.
    static GLProgramState* create(GLProgram* program);
    /// Returns the state that all users of the program share, or null if `program` is null.
    static GLProgramState* getOrCreateWithGLProgram(GLProgram* program);
    /// Returns the shared state of the program cached under `key`, or null if there is no such program.
    static GLProgramState* getOrCreateWithGLProgramName(std::string_view key);
    /// Returns the shared state for two shader files and their defines, or null if the program
    /// cannot be built.
    static GLProgramState* getOrCreateWithShaders(const std::string& vertexFile,
                                                  const std::string& fragmentFile,
                                                  const std::string& defines);

    bool init(GLProgram* program);
    GLProgramState* clone() const;

    GLProgram* getGLProgram() const { return program_.get(); }
    /// Returns true if the program has a uniform with this name.
    bool hasUniform(std::string_view name) const { return program_->hasUniform(name); }

    // The setters ignore a name that is not a uniform of the program.
    void setUniformInt(std::string_view name, int value);
    void setUniformFloat(std::string_view name, float value);
    void setUniformVec2(std::string_view name, Vec2 value);
    void setUniformVec3(std::string_view name, Vec3 value);
    void setUniformVec4(std::string_view name, Vec4 value);
    void setUniformMat4(std::string_view name, const Mat4& value);
    /// Sets a sampler uniform and retains the texture.
    void setUniformTexture(std::string_view name, Texture* texture);
    /// Binds the uniform to a value that the engine supplies at each draw: "WORLD_VIEW_PROJECTION_MATRIX",
    /// "PROJECTION_MATRIX" or "WORLD_VIEW_MATRIX". Any other value is logged and ignored.
    void setParameterAutoBinding(std::string_view name, std::string_view builtinValue);

    /// Makes the program current with `modelView`, sets the uniforms and binds their textures from unit 1
    /// upwards. Unit 0 keeps the batch's texture, unless a texture was set for "u_texture".
    void apply(const Mat4& modelView);
    /// Returns true if no uniform has been set. Plain states of the same program can share a draw call.
    bool isPlain() const { return values_.empty(); }

protected:
    ~GLProgramState() override;

private:
    enum class Builtin { ModelViewProjection, Projection, ModelView };
    struct UniformValue {
        std::string name;
        std::variant<int, float, Vec2, Vec3, Vec4, Mat4, RefPtr<Texture>, Builtin> value;
    };
    template <typename T>
    void set(std::string_view name, T value);

    RefPtr<GLProgram> program_;
    std::vector<UniformValue> values_;
};

}  // namespace engine
