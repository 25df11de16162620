/*
 * Sets up EGL in the order it demands: display, configuration, surface and context, and then makes
 * them current. A failing step ends the setup, and the destructor releases whatever handles exist
 * by then.
 */
#include "offscreen/Surface.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <stdlib.h>

#include <cstdio>

namespace offscreen {

// The handles are declared before valid_, so they are already null when create() fills them. In
// the other order their initializers would wipe the result.
Surface::Surface(int width, int height) : valid_(create(width, height)) {
    if (!valid_)
        std::fprintf(stderr, "No OpenGL ES 2 without a display here (EGL error 0x%x)\n", eglGetError());
}

// The last argument of setenv() is 0, so a value that the environment already has is kept.
bool Surface::create(int width, int height) {
    // Software rendering produces the same images on every machine.
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    display_ = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!display_ || !eglInitialize(display_, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API))
        return false;

    // The sizes are minimums, and a configuration may offer more.
    constexpr EGLint wanted[] = {EGL_SURFACE_TYPE,
                                 EGL_PBUFFER_BIT,
                                 EGL_RENDERABLE_TYPE,
                                 EGL_OPENGL_ES2_BIT,
                                 EGL_RED_SIZE,
                                 8,
                                 EGL_GREEN_SIZE,
                                 8,
                                 EGL_BLUE_SIZE,
                                 8,
                                 EGL_ALPHA_SIZE,
                                 8,
                                 EGL_DEPTH_SIZE,
                                 24,
                                 EGL_STENCIL_SIZE,
                                 8,
                                 EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // EGL reports success even if nothing matches, so the count is checked as well.
    if (!eglChooseConfig(display_, wanted, &config, 1, &count) || count == 0)
        return false;

    const EGLint size[] = {EGL_WIDTH, width, EGL_HEIGHT, height, EGL_NONE};
    constexpr EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    surface_ = eglCreatePbufferSurface(display_, config, size);
    context_ = eglCreateContext(display_, config, EGL_NO_CONTEXT, version);
    return surface_ && context_ && eglMakeCurrent(display_, surface_, surface_, context_);
}

Surface::~Surface() {
    if (!display_)
        return;
    // A current context would only be marked for deletion, so it is released first.
    eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context_)
        eglDestroyContext(display_, context_);
    if (surface_)
        eglDestroySurface(display_, surface_);
}

}  // namespace offscreen
