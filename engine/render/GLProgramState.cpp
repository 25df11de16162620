/*
 * Stores uniform values for a shader program and uploads them when the program is about to draw.
 * The setters only edit a list with one entry per name; apply() makes the program current and then
 * walks that list. Because the values live here and not in GL, they can be sent again after the
 * program has been rebuilt. A table gives each program one shared state, while states made
 * directly by create() or clone() stay outside it.
 */
#include "engine/render/GLProgramState.h"

#include <algorithm>
#include <type_traits>
#include <unordered_map>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/render/Gl.h"

namespace engine {

namespace {

// The shared state of each program. The table does not own the states: their users keep them alive, and a
// state removes itself when it is destroyed.
std::unordered_map<const GLProgram*, GLProgramState*>& sharedStates() {
    static auto* const states = new std::unordered_map<const GLProgram*, GLProgramState*>();
    return *states;
}

}  // namespace

GLProgramState* GLProgramState::create(GLProgram* program) {
    return engine::create<GLProgramState>(program);
}

GLProgramState* GLProgramState::getOrCreateWithGLProgram(GLProgram* program) {
    if (!program)
        return nullptr;
    // The reference points into the table, so the new state fills the slot without a second
    // lookup. The table takes no reference of its own; a caller that keeps the state must retain
    // it.
    GLProgramState*& state = sharedStates()[program];
    if (!state)
        state = create(program);
    return state;
}

GLProgramState* GLProgramState::getOrCreateWithGLProgramName(std::string_view key) {
    return getOrCreateWithGLProgram(GLProgramCache::getInstance()->getGLProgram(key));
}

GLProgramState* GLProgramState::getOrCreateWithShaders(const std::string& vertexFile,
                                                       const std::string& fragmentFile,
                                                       const std::string& defines) {
    // The line breaks keep different pairs apart: "ab" with "c" and "a" with "bc" would otherwise
    // give the same key.
    const std::string key = vertexFile + "\n" + fragmentFile + "\n" + defines;
    GLProgramCache* const cache = GLProgramCache::getInstance();
    // If the build fails, nothing is cached, the lookup below finds no program and the result is
    // null. A later call tries the files again.
    if (!cache->getGLProgram(key))
        cache->addGLProgram(GLProgram::createWithFilenames(vertexFile, fragmentFile, defines), key);
    return getOrCreateWithGLProgramName(key);
}

GLProgramState::~GLProgramState() {
    const auto found = sharedStates().find(program_.get());
    // An unshared state or a clone can have the same program as the shared state. Without the
    // identity test, destroying it would remove the entry of a state still in use.
    if (found != sharedStates().end() && found->second == this)
        sharedStates().erase(found);
}

bool GLProgramState::init(GLProgram* program) {
    program_ = program;
    return program != nullptr;
}

// The copy has its own list, so later changes to either state do not affect the other. Textures
// are not duplicated; both states hold references to the same ones.
GLProgramState* GLProgramState::clone() const {
    GLProgramState* const copy = create(program_.get());
    copy->values_ = values_;
    return copy;
}

template <typename T>
void GLProgramState::set(std::string_view name, T value) {
    // Dropping unknown names here also keeps isPlain() true for a state whose setters matched
    // nothing.
    if (!hasUniform(name))
        return;
    const auto found = std::find_if(values_.begin(), values_.end(),
                                    [&](const UniformValue& uniform) { return uniform.name == name; });
    // Replacing in place keeps the order in which names were first set, and apply() hands out
    // texture units in that order.
    if (found == values_.end())
        values_.push_back({std::string(name), std::move(value)});
    else
        found->value = std::move(value);
}

void GLProgramState::setUniformInt(std::string_view name, int value) {
    set(name, value);
}
void GLProgramState::setUniformFloat(std::string_view name, float value) {
    set(name, value);
}
void GLProgramState::setUniformVec2(std::string_view name, Vec2 value) {
    set(name, value);
}
void GLProgramState::setUniformVec3(std::string_view name, Vec3 value) {
    set(name, value);
}
void GLProgramState::setUniformVec4(std::string_view name, Vec4 value) {
    set(name, value);
}
void GLProgramState::setUniformMat4(std::string_view name, const Mat4& value) {
    set(name, value);
}
// The RefPtr selects the texture alternative of the variant and keeps the texture alive. A null
// texture is stored too; apply() then binds name 0.
void GLProgramState::setUniformTexture(std::string_view name, Texture* texture) {
    set(name, RefPtr<Texture>(texture));
}

// Stores a marker instead of a matrix, so apply() can use the matrices current at that moment. A
// later setter call for the same name replaces the marker.
void GLProgramState::setParameterAutoBinding(std::string_view name, std::string_view builtinValue) {
    if (builtinValue == "WORLD_VIEW_PROJECTION_MATRIX")
        set(name, Builtin::ModelViewProjection);
    else if (builtinValue == "PROJECTION_MATRIX")
        set(name, Builtin::Projection);
    else if (builtinValue == "WORLD_VIEW_MATRIX")
        set(name, Builtin::ModelView);
    else
        log("Shader uniform %s: there is no built-in value \"%s\"", std::string(name).c_str(),
            std::string(builtinValue).c_str());
}

void GLProgramState::apply(const Mat4& modelView) {
    gl::UseProgram(program_->getProgram());
    // Runs before the stored values, so a value set explicitly for "u_mvp" or "u_projection"
    // overrides the automatic one.
    program_->setUniformsForBuiltins(modelView.m);

    int textureUnit = 1;
    for (const UniformValue& uniform : values_) {
        // Looked up by name each time, because rebuilding the program may change its locations.
        const GLint location = program_->getUniformLocation(uniform.name);
        const auto setMatrix = [&](const Mat4& matrix) {
            gl::UniformMatrix4fv(location, 1, GL_FALSE, matrix.m);
        };
        const auto setTexture = [&](Texture* texture) {
            // With textures set for "u_mask", "u_texture" and "u_noise" in that order, the units
            // are 1, 0 and 2.
            const int unit = uniform.name == "u_texture" ? 0 : textureUnit++;
            gl::ActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
            gl::BindTexture(GL_TEXTURE_2D, texture ? texture->getName() : 0);
            gl::Uniform1i(location, unit);
        };
        // The visitor is compiled once per alternative, and if constexpr discards the branches of
        // other types. The comparisons with Builtin at the end are therefore compiled for that
        // type alone.
        std::visit(
            [&](const auto& value) {
                using T = std::decay_t<decltype(value)>;
                if constexpr (std::is_same_v<T, int>)
                    gl::Uniform1i(location, value);
                else if constexpr (std::is_same_v<T, float>)
                    gl::Uniform1f(location, value);
                else if constexpr (std::is_same_v<T, Vec2>)
                    gl::Uniform2f(location, value.x, value.y);
                else if constexpr (std::is_same_v<T, Vec3>)
                    gl::Uniform3f(location, value.x, value.y, value.z);
                else if constexpr (std::is_same_v<T, Vec4>)
                    gl::Uniform4f(location, value.x, value.y, value.z, value.w);
                else if constexpr (std::is_same_v<T, Mat4>)
                    setMatrix(value);
                else if constexpr (std::is_same_v<T, RefPtr<Texture>>)
                    setTexture(value.get());
                else if (value == Builtin::Projection)
                    setMatrix(Director::getInstance()->getProjection());
                else if (value == Builtin::ModelView)
                    setMatrix(modelView);
                else
                    setMatrix(Director::getInstance()->getProjection() * modelView);
            },
            uniform.value);
    }
    // Later texture binds that do not choose a unit then go to unit 0, not to the last one used
    // here.
    gl::ActiveTexture(GL_TEXTURE0);
}

}  // namespace engine
