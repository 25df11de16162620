#pragma once

#include <cstdint>
#include <vector>

#include "offscreen/Context.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestColors.h"

/// Makes a SteppedEngine draw its frames offscreen with OpenGL, so that a test can inspect the pixels. Only
/// one can exist at a time. Textures and nodes that were created before it stay valid.
class Picture {
public:
    /// Gives the engine a view of `width` x `height` pixels, one pixel per point. `stage` must outlive the
    /// picture. Throws, which fails the test, if the machine has no OpenGL driver.
    explicit Picture(SteppedEngine& stage, int width = SteppedEngine::viewSize.width,
                     int height = SteppedEngine::viewSize.height);

    /// Steps that many frames and keeps the pixels of the last one. An OpenGL error fails the test. With
    /// BRISVALE_PICTURES=DIR in the environment the picture is also saved in DIR, under the test's name.
    void take(int frames = 1);

    /// Returns the pixel at (x, y), from the lower left corner, of the picture that was taken last.
    engine::Color4B pixel(int x, int y) const;
    /// Returns the same as pixel(), without the alpha.
    engine::Color3B color(int x, int y) const;

private:
    SteppedEngine& stage_;
    offscreen::Context context_;
    std::vector<uint8_t> pixels_;
};
