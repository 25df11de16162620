/*
 * Defines the table of GL function pointers and switches it between stubs and a real driver. The
 * pointers start with a generic stub, and a static initialiser then calls unload() to add the
 * stubs whose results matter. load() fills the table through a lookup callback and returns to the
 * stubs if a function is missing. loadFromSystem() supplies a callback based on the system
 * libraries and also checks for a current context. The table is global and has no lock, so it must
 * not be switched while another thread makes GL calls.
 */
#include "engine/render/Gl.h"

#include <dlfcn.h>

#include <algorithm>
#include <vector>

#include "engine/base/Log.h"

namespace gl {

namespace {

// ---- Stubs used without a driver. Most do nothing; a few return values that callers depend on.

// The state that callers set and read back.
struct IdleState {
    // One counter serves all kinds of objects, so no two share a name.
    GLuint lastName = 0;
    GLuint frameBuffer = 0;
    GLint viewport[4] = {};
    GLint scissor[4] = {};
    std::vector<GLenum> enabled;
};
IdleState& idleState() {
    static auto* const state = new IdleState();
    return *state;
}

// The specialisation takes a function pointer type apart to build a stub with the same signature.
// Result() yields zero or null, and is also valid for void.
template <typename Function>
struct Idle;
template <typename Result, typename... Arguments>
struct Idle<Result(GL_APIENTRYP)(Arguments...)> {
    static Result GL_APIENTRY call(Arguments...) { return Result(); }
};

void GL_APIENTRY idleGen(GLsizei count, GLuint* names) {
    // Increments before returning, so the first name is 1; GL reserves 0 for "no object". If 2
    // names exist, a request for 3 yields 3, 4 and 5.
    std::generate_n(names, count, [] { return ++idleState().lastName; });
}
GLuint GL_APIENTRY idleCreateProgram() {
    return ++idleState().lastName;
}
GLuint GL_APIENTRY idleCreateShader(GLenum) {
    return ++idleState().lastName;
}
// Reports success for compiling and linking, and 0 for anything else. The active uniform count is
// thus 0, which leaves a program's uniform list empty.
void GL_APIENTRY idleGetStatus(GLuint, GLenum what, GLint* value) {
    *value = what == GL_COMPILE_STATUS || what == GL_LINK_STATUS;
}
GLint GL_APIENTRY idleGetLocation(GLuint, const GLchar*) {
    return -1;
}
GLenum GL_APIENTRY idleCheckFramebufferStatus(GLenum) {
    return GL_FRAMEBUFFER_COMPLETE;
}
const GLubyte* GL_APIENTRY idleGetString(GLenum) {
    return reinterpret_cast<const GLubyte*>("");
}
GLboolean GL_APIENTRY idleIsEnabled(GLenum capability) {
    const std::vector<GLenum>& enabled = idleState().enabled;
    return std::find(enabled.begin(), enabled.end(), capability) != enabled.end();
}
void GL_APIENTRY idleDisable(GLenum capability) {
    std::erase(idleState().enabled, capability);
}
void GL_APIENTRY idleEnable(GLenum capability) {
    // Removing the capability first keeps a single entry however often it is enabled.
    idleDisable(capability);
    idleState().enabled.push_back(capability);
}
void GL_APIENTRY idleBindFramebuffer(GLenum, GLuint name) {
    idleState().frameBuffer = name;
}
void GL_APIENTRY idleViewport(GLint x, GLint y, GLsizei width, GLsizei height) {
    const GLint box[4] = {x, y, width, height};
    std::copy_n(box, 4, idleState().viewport);
}
void GL_APIENTRY idleScissor(GLint x, GLint y, GLsizei width, GLsizei height) {
    const GLint box[4] = {x, y, width, height};
    std::copy_n(box, 4, idleState().scissor);
}
// The two boxes fill four elements of the caller's array; the other queries write one.
void GL_APIENTRY idleGetIntegerv(GLenum what, GLint* values) {
    switch (what) {
        case GL_VIEWPORT:
            std::copy_n(idleState().viewport, 4, values);
            break;
        case GL_SCISSOR_BOX:
            std::copy_n(idleState().scissor, 4, values);
            break;
        case GL_FRAMEBUFFER_BINDING:
            *values = static_cast<GLint>(idleState().frameBuffer);
            break;
        case GL_MAX_TEXTURE_SIZE:
            *values = 4096;
            break;
        default:
            *values = 0;
    }
}

// Opens a system library by its name on Android or, failing that, on a desktop. It is never closed.
void* openLibrary(const char* androidName, const char* desktopName) {
    void* const library = ::dlopen(androidName, RTLD_NOW);
    return library ? library : ::dlopen(desktopName, RTLD_NOW);
}

// The OpenGL ES library exports the core functions. Extension functions have to be looked up through EGL.
void* findSystemFunction(const char* name) {
    // Function-local statics open each library once, at the first lookup, and reuse the handle for
    // the remaining names.
    static void* const gles = openLibrary("libGLESv2.so", "libGLESv2.so.2");
    static void* const egl = openLibrary("libEGL.so", "libEGL.so.1");
    static const auto getProcAddress =
        reinterpret_cast<Loader>(egl ? ::dlsym(egl, "eglGetProcAddress") : nullptr);

    if (void* const function = gles ? ::dlsym(gles, name) : nullptr)
        return function;
    return getProcAddress ? getProcAddress(name) : nullptr;
}

}  // namespace

// The address of a static function is a constant, so the pointers are valid before any dynamic
// initialiser runs.
#define ENGINE_GL_DEFINE(name, type) PFNGL##type##PROC name = Idle<PFNGL##type##PROC>::call;
ENGINE_GL_FUNCTIONS(ENGINE_GL_DEFINE)
#undef ENGINE_GL_DEFINE

void unload() {
// The generic stubs go in first and the special ones replace some of them afterwards. In the
// opposite order the special stubs would be lost.
#define ENGINE_GL_RESET(name, type) name = Idle<PFNGL##type##PROC>::call;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_RESET)
#undef ENGINE_GL_RESET
    GenBuffers = GenFramebuffers = GenRenderbuffers = GenTextures = idleGen;
    CreateProgram = idleCreateProgram;
    CreateShader = idleCreateShader;
    GetProgramiv = GetShaderiv = idleGetStatus;
    GetUniformLocation = idleGetLocation;
    CheckFramebufferStatus = idleCheckFramebufferStatus;
    GetString = idleGetString;
    IsEnabled = idleIsEnabled;
    Enable = idleEnable;
    Disable = idleDisable;
    BindFramebuffer = idleBindFramebuffer;
    Viewport = idleViewport;
    Scissor = idleScissor;
    GetIntegerv = idleGetIntegerv;
}

namespace {
// Installs the stubs at startup, because static initialisers in other files may need their results. Until
// this initialiser has run, every call does nothing and returns zero.
const bool idleFromTheStart = (unload(), true);
}  // namespace

bool load(Loader loader) {
    const char* missing = nullptr;
// For DrawArrays this looks up "glDrawArrays" and casts the result to PFNGLDRAWARRAYSPROC. The
// loop continues after a failure but remembers only the first missing name for the log.
#define ENGINE_GL_LOAD(name, type)                            \
    if (void* const function = loader("gl" #name))            \
        name = reinterpret_cast<PFNGL##type##PROC>(function); \
    else if (!missing)                                        \
        missing = "gl" #name;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_LOAD)
#undef ENGINE_GL_LOAD
    if (missing) {
        engine::log("The GL driver has no %s", missing);
        // Some pointers may already lead to the driver, so the whole table is reset rather than
        // left mixed.
        unload();
        return false;
    }
    return true;
}

bool loadFromSystem() {
    if (!load(findSystemFunction))
        return false;
    // The libraries can supply every function without a context, so a successful load() proves
    // little. GetString returns null when no context is current.
    if (GetString(GL_VERSION))
        return true;
    engine::log("No GL context is current on this thread");
    unload();
    return false;
}

}  // namespace gl
