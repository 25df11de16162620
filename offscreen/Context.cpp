/*
 * Binds the engine's GL functions to an offscreen surface: they are loaded only once the surface
 * is valid, and unloaded before the surface member is destroyed.
 */
#include "offscreen/Context.h"

#include "engine/app/Platform.h"
#include "engine/render/Gl.h"
#include "offscreen/Pixels.h"

namespace offscreen {

Context::Context(int width, int height)
    : width_(width),
      height_(height),
      surface_(width, height),
      valid_(surface_.isValid() && gl::loadFromSystem()) {
    if (!valid_)
        return;
    // Recreated resources need the loaded functions and the current context, so this comes last.
    gl::Viewport(0, 0, width, height);
    // Resources that exist already are recreated, as after a lost context.
    engine::Platform::contextRecreated();
}

Context::~Context() {
    gl::unload();
}

std::vector<uint8_t> Context::readPixels() const {
    return offscreen::readPixels(width_, height_);
}

bool Context::savePng(const std::string& path) const {
    return offscreen::savePng(path, width_, height_);
}

}  // namespace offscreen
