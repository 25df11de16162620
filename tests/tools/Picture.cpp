/*
 * Steps the engine with an offscreen OpenGL context in place, then copies the pixels so that tests
 * can look at them. pixel() and color() read that copy, so they need a take() first and don't
 * change until the next one.
 */
#include "tests/tools/Picture.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/render/Gl.h"

namespace {

constexpr size_t bytesPerPixel = 4;

/// Returns "Suite.Test-1.png" for the running test's first picture, and so on.
std::string nextFileName() {
    static std::map<std::string, int> picturesOfTest;
    const testing::TestInfo* const test = testing::UnitTest::GetInstance()->current_test_info();
    std::string name = std::string(test->test_suite_name()) + "." + test->name();
    // The name of a test with a parameter has slashes.
    std::replace(name.begin(), name.end(), '/', '.');
    // The counters outlive each Picture, so a test that makes several still gets a new file name
    // each time.
    return name + "-" + std::to_string(++picturesOfTest[name]) + ".png";
}

}  // namespace

Picture::Picture(SteppedEngine& stage, int width, int height) : stage_(stage), context_(width, height) {
    if (!context_.isValid())
        throw std::runtime_error("there is no OpenGL context to draw with");
    engine::Director::getInstance()->setView(engine::View::create({float(width), float(height)}));
}

void Picture::take(int frames) {
    stage_.step(frames);
    EXPECT_EQ(gl::GetError(), GLenum(GL_NO_ERROR));
    pixels_ = context_.readPixels();
    if (const char* const folder = std::getenv("BRISVALE_PICTURES")) {
        std::filesystem::create_directories(folder);
        EXPECT_TRUE(context_.savePng(std::string(folder) + "/" + nextFileName()));
    }
}

engine::Color4B Picture::pixel(int x, int y) const {
    const int row = context_.getHeight() - 1 - y;
    // The rows of `pixels_` begin at the top, while y counts from the bottom. In a picture of 4 x
    // 3, pixel (1, 0) is in row 2 and starts at byte (2 * 4 + 1) * 4 = 36.
    const uint8_t* const rgba = &pixels_.at(size_t(row * context_.getWidth() + x) * bytesPerPixel);
    return {rgba[0], rgba[1], rgba[2], rgba[3]};
}

engine::Color3B Picture::color(int x, int y) const {
    const engine::Color4B rgba = pixel(x, y);
    return {rgba.r, rgba.g, rgba.b};
}
