#include "offscreen/Context.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <stdlib.h>

#include <algorithm>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/texture/Image.h"

namespace offscreen {

namespace {

void* findFunction(const char* name) {
    return reinterpret_cast<void*>(eglGetProcAddress(name));
}

}  // namespace

Context::Context(int width, int height) : width_(width), height_(height), valid_(create()) {
    if (!valid_) {
        engine::log("No OpenGL ES 2 without a display here (EGL error 0x%x)", eglGetError());
        return;
    }
    gl::Viewport(0, 0, width, height);
    // To what lives already this is a context that comes after a lost one.
    engine::Director::getInstance()->getRenderer()->handleContextLost();
}

bool Context::create() {
    // The same pictures on every machine.
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    display_ = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!display_ || !eglInitialize(display_, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API))
        return false;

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
    if (!eglChooseConfig(display_, wanted, &config, 1, &count) || count == 0)
        return false;

    const EGLint size[] = {EGL_WIDTH, width_, EGL_HEIGHT, height_, EGL_NONE};
    constexpr EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    surface_ = eglCreatePbufferSurface(display_, config, size);
    context_ = eglCreateContext(display_, config, EGL_NO_CONTEXT, version);
    return surface_ && context_ && eglMakeCurrent(display_, surface_, surface_, context_) &&
           gl::load(findFunction);
}

Context::~Context() {
    gl::unload();
    if (!display_)
        return;
    eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context_)
        eglDestroyContext(display_, context_);
    if (surface_)
        eglDestroySurface(display_, surface_);
}

std::vector<uint8_t> Context::readPixels() const {
    const size_t rowBytes = size_t(width_) * 4;
    std::vector<uint8_t> lowestFirst(rowBytes * size_t(height_));
    gl::PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl::ReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, lowestFirst.data());

    std::vector<uint8_t> pixels;
    pixels.reserve(lowestFirst.size());
    for (size_t end = lowestFirst.size(); end > 0; end -= rowBytes)
        pixels.insert(pixels.end(), &lowestFirst[end - rowBytes], &lowestFirst[end - rowBytes] + rowBytes);
    return pixels;
}

bool Context::savePng(const std::string& path) const {
    std::vector<uint8_t> pixels = readPixels();
    for (size_t alpha = 3; alpha < pixels.size(); alpha += 4)
        pixels[alpha] = 255;
    const engine::RefPtr<engine::Image> image = engine::adopt(new engine::Image());
    return image->initWithRawData(pixels.data(), width_, height_, false) && image->saveToFile(path);
}

}  // namespace offscreen
