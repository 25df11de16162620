#include "engine/render/StencilState.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/render/Gl.h"

namespace engine {

namespace {

// Each active clip owns one bit of the stencil buffer. A pixel is drawn only if the bits of all active
// clips are set.
constexpr int maxDepth = 8;
int depth = 0;

GLuint bitOf(int level) {
    return 1u << (level - 1);
}

// Sets the stencil test to pass only pixels that are inside all active clips.
void testOpenLevels() {
    if (depth == 0) {
        gl::Disable(GL_STENCIL_TEST);
        return;
    }
    const GLuint bits = (1u << (depth < maxDepth ? depth : maxDepth)) - 1;
    gl::Enable(GL_STENCIL_TEST);
    gl::StencilFunc(GL_EQUAL, static_cast<GLint>(bits), bits);
    gl::StencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

}  // namespace

void StencilState::onBeforeVisit() {
    ++depth;
    if (depth > maxDepth) {
        log("Clipping nests deeper than %d levels: the inner ones are ignored", maxDepth);
        gl::Enable(GL_STENCIL_TEST);
        gl::StencilFunc(GL_NEVER, 0, 0);
        gl::StencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
        return;
    }
    const GLuint bit = bitOf(depth);
    gl::Enable(GL_STENCIL_TEST);
    gl::StencilMask(bit);
    gl::ClearStencil(inverted_ ? static_cast<GLint>(bit) : 0);
    gl::Clear(GL_STENCIL_BUFFER_BIT);
    // The shape always fails the test, so it writes to the stencil buffer and nothing else.
    gl::StencilFunc(GL_NEVER, static_cast<GLint>(bit), bit);
    gl::StencilOp(inverted_ ? GL_ZERO : GL_REPLACE, GL_KEEP, GL_KEEP);
}

void StencilState::onAfterDrawStencil() {
    testOpenLevels();
}

void StencilState::onAfterVisit() {
    --depth;
    testOpenLevels();
}

int StencilState::suspend() {
    const int suspended = std::exchange(depth, 0);
    testOpenLevels();
    return suspended;
}

void StencilState::resume(int suspended) {
    depth = suspended;
    testOpenLevels();
}

}  // namespace engine
