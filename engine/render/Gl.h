#pragma once

#define GL_GLEXT_PROTOTYPES 0
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

/// OpenGL ES 2, called through a table of function pointers so that the engine also runs without a GPU.
///
/// Until load() is called, every function is a stub that draws nothing and returns what a working driver
/// would: names are generated, shaders compile, framebuffers are complete. Call them as gl::DrawArrays(...).
namespace gl {

// Each entry is the function's name without "gl", then its type without "PFNGL" and "PROC".
#define ENGINE_GL_FUNCTIONS(X)                            \
    X(ActiveTexture, ACTIVETEXTURE)                       \
    X(AttachShader, ATTACHSHADER)                         \
    X(BindAttribLocation, BINDATTRIBLOCATION)             \
    X(BindBuffer, BINDBUFFER)                             \
    X(BindFramebuffer, BINDFRAMEBUFFER)                   \
    X(BindRenderbuffer, BINDRENDERBUFFER)                 \
    X(BindTexture, BINDTEXTURE)                           \
    X(BlendFunc, BLENDFUNC)                               \
    X(BufferData, BUFFERDATA)                             \
    X(CheckFramebufferStatus, CHECKFRAMEBUFFERSTATUS)     \
    X(Clear, CLEAR)                                       \
    X(ClearColor, CLEARCOLOR)                             \
    X(ClearDepthf, CLEARDEPTHF)                           \
    X(ClearStencil, CLEARSTENCIL)                         \
    X(ColorMask, COLORMASK)                               \
    X(CompileShader, COMPILESHADER)                       \
    X(CopyTexImage2D, COPYTEXIMAGE2D)                     \
    X(CreateProgram, CREATEPROGRAM)                       \
    X(CreateShader, CREATESHADER)                         \
    X(CullFace, CULLFACE)                                 \
    X(DeleteBuffers, DELETEBUFFERS)                       \
    X(DeleteFramebuffers, DELETEFRAMEBUFFERS)             \
    X(DeleteProgram, DELETEPROGRAM)                       \
    X(DeleteRenderbuffers, DELETERENDERBUFFERS)           \
    X(DeleteShader, DELETESHADER)                         \
    X(DeleteTextures, DELETETEXTURES)                     \
    X(DepthFunc, DEPTHFUNC)                               \
    X(DepthMask, DEPTHMASK)                               \
    X(Disable, DISABLE)                                   \
    X(DisableVertexAttribArray, DISABLEVERTEXATTRIBARRAY) \
    X(DrawArrays, DRAWARRAYS)                             \
    X(DrawElements, DRAWELEMENTS)                         \
    X(Enable, ENABLE)                                     \
    X(EnableVertexAttribArray, ENABLEVERTEXATTRIBARRAY)   \
    X(Finish, FINISH)                                     \
    X(FramebufferRenderbuffer, FRAMEBUFFERRENDERBUFFER)   \
    X(FramebufferTexture2D, FRAMEBUFFERTEXTURE2D)         \
    X(FrontFace, FRONTFACE)                               \
    X(GenBuffers, GENBUFFERS)                             \
    X(GenFramebuffers, GENFRAMEBUFFERS)                   \
    X(GenRenderbuffers, GENRENDERBUFFERS)                 \
    X(GenTextures, GENTEXTURES)                           \
    X(GenerateMipmap, GENERATEMIPMAP)                     \
    X(GetActiveUniform, GETACTIVEUNIFORM)                 \
    X(GetError, GETERROR)                                 \
    X(GetIntegerv, GETINTEGERV)                           \
    X(GetProgramInfoLog, GETPROGRAMINFOLOG)               \
    X(GetProgramiv, GETPROGRAMIV)                         \
    X(GetShaderInfoLog, GETSHADERINFOLOG)                 \
    X(GetShaderiv, GETSHADERIV)                           \
    X(GetString, GETSTRING)                               \
    X(GetUniformLocation, GETUNIFORMLOCATION)             \
    X(IsEnabled, ISENABLED)                               \
    X(LinkProgram, LINKPROGRAM)                           \
    X(PixelStorei, PIXELSTOREI)                           \
    X(ReadPixels, READPIXELS)                             \
    X(RenderbufferStorage, RENDERBUFFERSTORAGE)           \
    X(Scissor, SCISSOR)                                   \
    X(ShaderSource, SHADERSOURCE)                         \
    X(StencilFunc, STENCILFUNC)                           \
    X(StencilMask, STENCILMASK)                           \
    X(StencilOp, STENCILOP)                               \
    X(TexImage2D, TEXIMAGE2D)                             \
    X(TexParameteri, TEXPARAMETERI)                       \
    X(TexSubImage2D, TEXSUBIMAGE2D)                       \
    X(Uniform1f, UNIFORM1F)                               \
    X(Uniform1i, UNIFORM1I)                               \
    X(Uniform2f, UNIFORM2F)                               \
    X(Uniform3f, UNIFORM3F)                               \
    X(Uniform4f, UNIFORM4F)                               \
    X(UniformMatrix4fv, UNIFORMMATRIX4FV)                 \
    X(UseProgram, USEPROGRAM)                             \
    X(VertexAttribPointer, VERTEXATTRIBPOINTER)           \
    X(Viewport, VIEWPORT)

#define ENGINE_GL_DECLARE(name, type) extern PFNGL##type##PROC name;
ENGINE_GL_FUNCTIONS(ENGINE_GL_DECLARE)
#undef ENGINE_GL_DECLARE

/// Looks up a function by its full name ("glDrawArrays"). Returns null if the driver does not have it.
using Loader = void* (*)(const char* name);

/// Loads all functions from the driver whose context is current. Returns false and restores the stubs if one
/// is missing.
bool load(Loader loader);
/// Loads all functions from the system's OpenGL ES library. Returns false, and logs why, if there is no such
/// library or no context is current on the calling thread.
bool loadFromSystem();
/// Replaces all functions with the stubs.
void unload();

}  // namespace gl
