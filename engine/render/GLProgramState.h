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
    /// A fresh state of its own.
    static GLProgramState* create(GLProgram* program);
    /// The state that all users of the program share.
    static GLProgramState* getOrCreateWithGLProgram(GLProgram* program);
    /// The same for a program of the cache, by key.
    static GLProgramState* getOrCreateWithGLProgramName(std::string_view key);
    /// The shared state for two shader files and defines; null when they do not compile.
    static GLProgramState* getOrCreateWithShaders(const std::string& vertexFile,
                                                  const std::string& fragmentFile,
                                                  const std::string& defines);

    bool init(GLProgram* program);
    GLProgramState* clone() const;

    GLProgram* getGLProgram() const { return program_.get(); }
    /// Whether the program has a uniform of that name.
    bool hasUniform(std::string_view name) const { return program_->hasUniform(name); }

    // A name that the program does not have is ignored.
    void setUniformInt(std::string_view name, int value);
    void setUniformFloat(std::string_view name, float value);
    void setUniformVec2(std::string_view name, Vec2 value);
    void setUniformVec3(std::string_view name, Vec3 value);
    void setUniformVec4(std::string_view name, Vec4 value);
    void setUniformMat4(std::string_view name, const Mat4& value);
    /// The texture is retained.
    void setUniformTexture(std::string_view name, Texture* texture);
    /// Lets the engine fill the uniform with a value that it knows by name ("WORLD_VIEW_PROJECTION_MATRIX",
    /// "PROJECTION_MATRIX", "WORLD_VIEW_MATRIX").
    void setParameterAutoBinding(std::string_view name, std::string_view builtinValue);

    /// Uses the program with `modelView`, sets the uniforms and binds the textures from unit 1 upwards (unit
    /// 0 is the batch's own, unless a uniform names "u_texture").
    void apply(const Mat4& modelView);
    /// Whether two draws with this state can share one draw call: true while no uniform was set.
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
