#include "host/Picture.h"

#include <GLES2/gl2.h>

#include <cstdio>

#include "offscreen/Pixels.h"

namespace {

/// Fills a part of the screen's width around its middle. The game sets the clear colour before it uses it.
void fillInMiddle(int screenWidth, int width, float bottom, float height, float brightness) {
    glEnable(GL_SCISSOR_TEST);
    glScissor((screenWidth - width) / 2, static_cast<int>(bottom), width, static_cast<int>(height));
    glClearColor(brightness, brightness, brightness, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace

void drawScreenEdges(const ScreenEdges& edges, int width, int height) {
    fillInMiddle(width, width / 3, static_cast<float>(height) - edges.notch, edges.notch, 0);
    fillInMiddle(width, width / 3, edges.gestureBar * 0.4f, edges.gestureBar * 0.2f, 1);
}

bool savePicture(const std::string& file, int width, int height) {
    const bool saved = offscreen::savePng(file, width, height);
    std::fprintf(stderr, saved ? "Picture: %s\n" : "Picture: cannot write %s\n", file.c_str());
    return saved;
}
