/*
 * Builds GL shader programs from source text and keeps them usable across context losses. Creation
 * ends in build(), which compiles two shaders, links them with fixed attribute slots and records
 * the uniform locations that later lookups read. The final sources, defines included, stay in the
 * object so that recreate() can run the same build in a new context. Matrices come from the
 * Director and are uploaded just to the uniforms a program declares. The cache at the end holds
 * programs by key and builds the built-in ones on demand.
 */
#include "engine/render/GLProgram.h"

#include <algorithm>
#include <iterator>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Gl.h"

namespace engine {

const char* const GLProgram::positionTextureColorNoMVP = "positionTextureColorNoMVP";
const char* const GLProgram::positionTextureColor = "positionTextureColor";
const char* const GLProgram::positionTexture = "positionTexture";
const char* const GLProgram::positionColor = "positionColor";

namespace {

// Applies just the projection, so a position has to be in view space before it reaches this
// shader.
constexpr std::string_view textureColorNoMVPVertex = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_projection;
varying lowp vec4 v_color;
varying vec2 v_texCoord;
void main() {
    gl_Position = u_projection * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
}
)";

constexpr std::string_view textureColorVertex = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_mvp;
varying lowp vec4 v_color;
varying vec2 v_texCoord;
void main() {
    gl_Position = u_mvp * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
}
)";

constexpr std::string_view textureVertex = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
uniform mat4 u_mvp;
varying vec2 v_texCoord;
void main() {
    gl_Position = u_mvp * a_position;
    v_texCoord = a_texCoord;
}
)";

constexpr std::string_view colorVertex = R"(
attribute vec4 a_position;
attribute vec4 a_color;
uniform mat4 u_mvp;
varying lowp vec4 v_color;
void main() {
    gl_Position = u_mvp * a_position;
    v_color = a_color;
}
)";

// GLSL ES gives fragment shaders no default float precision, and highp is optional there. The
// macro is defined where highp is supported; other devices fall back to mediump.
constexpr std::string_view textureColorFragment = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    gl_FragColor = v_color * texture2D(u_texture, v_texCoord);
}
)";

constexpr std::string_view textureFragment = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    gl_FragColor = texture2D(u_texture, v_texCoord);
}
)";

// Needs no default precision, because its one float variable carries its own lowp qualifier.
constexpr std::string_view colorFragment = R"(
varying lowp vec4 v_color;
void main() {
    gl_FragColor = v_color;
}
)";

struct BuiltinProgram {
    std::string_view key;
    std::string_view vertexSource;
    std::string_view fragmentSource;
};
// Returns the built-in program with this key, or null.
const BuiltinProgram* findBuiltinProgram(std::string_view key) {
    static const BuiltinProgram programs[] = {
        {GLProgram::positionTextureColorNoMVP, textureColorNoMVPVertex, textureColorFragment},
        {GLProgram::positionTextureColor, textureColorVertex, textureColorFragment},
        {GLProgram::positionTexture, textureVertex, textureFragment},
        {GLProgram::positionColor, colorVertex, colorFragment},
    };
    // Compares the text of the keys, not their pointers, so a key assembled at run time also
    // matches.
    const auto* const found = std::find_if(std::begin(programs), std::end(programs),
                                           [&](const BuiltinProgram& program) { return program.key == key; });
    return found == std::end(programs) ? nullptr : found;
}

// Turns "SOFT;STEPS 4" into the lines "#define SOFT" and "#define STEPS 4", followed by the
// source. Without defines the source comes back unchanged.
std::string withDefines(std::string_view source, std::string_view defines) {
    std::string text;
    for (const std::string& define : split(defines, ';')) {
        // A trailing or doubled semicolon would otherwise leave a bare "#define", which does not
        // compile.
        if (!define.empty())
            text += "#define " + define + "\n";
    }
    return text.append(source);
}

// Returns the shader's GL name. Logs the error and returns 0 if it does not compile.
GLuint compile(GLenum type, const std::string& source) {
    const GLuint shader = gl::CreateShader(type);
    const char* const text = source.c_str();
    // The null length array tells GL to read up to the terminator, so the text has to be
    // null-terminated. That is why the source arrives as a std::string and not as a view.
    gl::ShaderSource(shader, 1, &text, nullptr);
    gl::CompileShader(shader);
    // Starts at 0, so a query that writes nothing counts as a failure.
    GLint compiled = 0;
    gl::GetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled)
        return shader;

    char reason[1024] = "";
    gl::GetShaderInfoLog(shader, sizeof(reason), nullptr, reason);
    log("A %s shader does not compile: %s", type == GL_VERTEX_SHADER ? "vertex" : "fragment", reason);
    gl::DeleteShader(shader);
    return 0;
}

}  // namespace

// The local RefPtr owns the new object until the build has succeeded. After a failed build,
// leaving the function drops that reference, and the destructor finds program_ at 0.
GLProgram* GLProgram::createWithByteArrays(std::string_view vertexSource, std::string_view fragmentSource,
                                           std::string_view defines) {
    const RefPtr<GLProgram> program = adopt(new GLProgram());
    program->vertexSource_ = withDefines(vertexSource, defines);
    program->fragmentSource_ = withDefines(fragmentSource, defines);
    if (!program->build())
        return nullptr;
    // This second reference is the one that autorelease() gives up later, so the object outlives
    // the local RefPtr. A caller that keeps the program must retain it.
    program->retain();
    program->autorelease();
    return program.get();
}

GLProgram* GLProgram::createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile,
                                          std::string_view defines) {
    const std::string vertexSource = FileUtils::getInstance()->getStringFromFile(vertexFile);
    const std::string fragmentSource = FileUtils::getInstance()->getStringFromFile(fragmentFile);
    // An empty string stands for both a missing and an empty file, hence the wording of the
    // message.
    if (vertexSource.empty() || fragmentSource.empty()) {
        log("No shader program of %s and %s: a file is missing or empty", vertexFile.c_str(),
            fragmentFile.c_str());
        return nullptr;
    }
    return createWithByteArrays(vertexSource, fragmentSource, defines);
}

GLProgram* GLProgram::createWithFragment(std::string_view fragmentSource) {
    return createWithByteArrays(textureColorNoMVPVertex, fragmentSource);
}

GLProgram::~GLProgram() {
    if (program_)
        gl::DeleteProgram(program_);
}

// Searches the list recorded at link time and makes no GL call. Arrays are listed without their
// "[0]" suffix.
int GLProgram::getUniformLocation(std::string_view name) const {
    for (const Uniform& uniform : uniforms_) {
        if (uniform.name == name)
            return uniform.location;
    }
    return -1;
}

void GLProgram::use() {
    gl::UseProgram(program_);
    setUniformsForBuiltins(Director::getInstance()->getMatrix().m);
}

void GLProgram::setUniformsForBuiltins(const float* modelView) {
    const Mat4& projection = Director::getInstance()->getProjection();
    // A negative location means that the program does not declare the uniform. For "u_mvp" the
    // test below also saves the matrix product.
    if (projectionLocation_ >= 0)
        gl::UniformMatrix4fv(projectionLocation_, 1, GL_FALSE, projection.m);
    if (modelViewProjectionLocation_ >= 0) {
        Mat4 matrix;
        // The parameter is a bare pointer and must address 16 floats. They go into a Mat4 because
        // the multiplication needs one.
        std::copy_n(modelView, 16, matrix.m);
        // The projection stands on the left, so a vertex is transformed by the model-view matrix
        // first. GL_FALSE means the floats are passed in column-major order; ES 2 accepts no other
        // value.
        gl::UniformMatrix4fv(modelViewProjectionLocation_, 1, GL_FALSE, (projection * matrix).m);
    }
}

void GLProgram::recreate() {
    build();
}

bool GLProgram::build() {
    // Forgets an earlier name without deleting it: after a context loss the same number may belong
    // to a different object.
    program_ = 0;
    const GLuint vertexShader = compile(GL_VERTEX_SHADER, vertexSource_);
    // The fragment shader is compiled only if the vertex shader was, so a zero here covers a
    // failure of either one. GL ignores the deletion of shader 0 below.
    const GLuint fragmentShader = vertexShader ? compile(GL_FRAGMENT_SHADER, fragmentSource_) : 0;
    if (!fragmentShader) {
        gl::DeleteShader(vertexShader);
        return false;
    }

    program_ = gl::CreateProgram();
    gl::AttachShader(program_, vertexShader);
    gl::AttachShader(program_, fragmentShader);
    // Bindings take effect at the next link, so they must come before LinkProgram. Naming an
    // attribute that the shader does not declare is allowed, which lets one set of slots serve
    // every program.
    gl::BindAttribLocation(program_, attributePosition, "a_position");
    gl::BindAttribLocation(program_, attributeColor, "a_color");
    gl::BindAttribLocation(program_, attributeTexCoord, "a_texCoord");
    gl::LinkProgram(program_);
    // GL keeps the shaders alive while they are attached to the program.
    gl::DeleteShader(vertexShader);
    gl::DeleteShader(fragmentShader);

    GLint linked = 0;
    gl::GetProgramiv(program_, GL_LINK_STATUS, &linked);
    if (!linked) {
        char reason[1024] = "";
        gl::GetProgramInfoLog(program_, sizeof(reason), nullptr, reason);
        log("A shader program does not link: %s", reason);
        gl::DeleteProgram(program_);
        // Keeps the destructor from deleting the same name again.
        program_ = 0;
        return false;
    }
    findUniforms();
    return true;
}

// Needs a linked program, since GL assigns locations at link time. The list is rebuilt from
// scratch because a new link may assign different ones.
void GLProgram::findUniforms() {
    uniforms_.clear();
    GLint count = 0;
    gl::GetProgramiv(program_, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[256] = "";
        GLint size = 0;
        GLenum type = 0;
        gl::GetActiveUniform(program_, static_cast<GLuint>(i), sizeof(text), nullptr, &size, &type, text);
        std::string name = text;
        // GL reports an array by its first element. "u_steps[0]" has 10 characters and is cut to
        // 7, leaving "u_steps", the name callers use.
        if (name.ends_with("[0]"))
            name.resize(name.size() - 3);
        uniforms_.push_back({name, gl::GetUniformLocation(program_, text)});
    }
    // Kept apart from the list because they are needed whenever the program is made current; this
    // avoids two searches by name each time.
    projectionLocation_ = getUniformLocation("u_projection");
    modelViewProjectionLocation_ = getUniformLocation("u_mvp");
}

GLProgramCache* GLProgramCache::getInstance() {
    static auto* const cache = new GLProgramCache();
    return cache;
}

GLProgram* GLProgramCache::getGLProgram(std::string_view key) {
    // Built-in programs are compiled on first use.
    if (!programs_.at(key)) {
        // A built-in program that fails to build is not stored, so this call returns null and the
        // next request tries again.
        if (const BuiltinProgram* const builtin = findBuiltinProgram(key))
            addGLProgram(GLProgram::createWithByteArrays(builtin->vertexSource, builtin->fragmentSource),
                         key);
    }
    return programs_.at(key);
}

// The null check lets callers pass the result of a creation function straight in, even when it
// failed.
void GLProgramCache::addGLProgram(GLProgram* program, std::string_view key) {
    if (program)
        programs_.insert(key, program);
}

}  // namespace engine
