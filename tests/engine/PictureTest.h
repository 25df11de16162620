#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <memory>
#include <ostream>
#include <string>
#include <vector>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/RefPtr.h"
#include "engine/base/ReleasePool.h"
#include "engine/math/Color.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Texture.h"
#include "offscreen/Context.h"

namespace engine {

inline void PrintTo(Color4B c, std::ostream* out) {
    *out << "rgba(" << int(c.r) << ", " << int(c.g) << ", " << int(c.b) << ", " << int(c.a) << ")";
}
inline void PrintTo(Color3B c, std::ostream* out) {
    *out << "rgb(" << int(c.r) << ", " << int(c.g) << ", " << int(c.b) << ")";
}

/// A node that draws whatever a test wants.
class DrawingNode : public Node {
public:
    explicit DrawingNode(std::function<void(Renderer*, const Mat4&)> draw) : draw_(std::move(draw)) {}
    void draw(Renderer* renderer, const Mat4& transform, uint32_t) override { draw_(renderer, transform); }

private:
    std::function<void(Renderer*, const Mat4&)> draw_;
};

/// Draws nodes into a picture, without a display, and lets a test ask for pixels. With BRISVALE_PICTURES=DIR
/// in the environment each picture is also saved there, to be looked at.
class PictureTest : public ::testing::Test {
protected:
    ~PictureTest() override {
        if (scene_)
            scene_->removeAllChildren();
        Director::getInstance()->setView(nullptr);
        ReleasePool::instance().drain();
    }

    /// Makes the picture that later draw() calls fill: black, one pixel a point. Objects made before stay
    /// valid.
    void openPicture(int width, int height) {
        context_.reset();
        context_ = std::make_unique<offscreen::Context>(width, height);
        ASSERT_TRUE(context_->isValid());
        Director::getInstance()->setView(View::create({float(width), float(height)}));
    }

    /// Shows the node alone for some frames of 1/60 s.
    void draw(Node* node, int frames = 1) {
        ASSERT_TRUE(context_) << "openPicture() comes first";
        const RefPtr<Node> holder(node);
        scene_ = Scene::create();
        scene_->addChild(node);
        Director::getInstance()->runWithScene(scene_.get());
        if (frames > 0)
            drawFrames(frames);
    }

    /// Goes on with what draw() shows.
    void drawFrames(int frames = 1) {
        for (int i = 0; i < frames; ++i)
            Director::getInstance()->mainLoop(1.0f / 60);
        EXPECT_EQ(gl::GetError(), GLenum(GL_NO_ERROR));
        pixels_ = context_->readPixels();
        savePicture();
    }

    /// The pixel whose lower left corner is the world point (x, y).
    Color4B pixel(int x, int y) const {
        const int row = context_->getHeight() - 1 - y;
        const uint8_t* const p = &pixels_.at((size_t(row) * size_t(context_->getWidth()) + size_t(x)) * 4);
        return {p[0], p[1], p[2], p[3]};
    }
    Color3B color(int x, int y) const {
        const Color4B p = pixel(x, y);
        return {p.r, p.g, p.b};
    }

    /// A sprite of one colour, its lower left corner at (x, y). All share one texture.
    Sprite* makeSquare(float x, float y, float size, Color3B color) {
        if (!white_) {
            constexpr uint8_t pixel[4] = {255, 255, 255, 255};
            white_ = adopt(new Texture());
            white_->initWithData(pixel, 1, 1, {1, 1});
        }
        Sprite* const sprite = Sprite::createWithTexture(white_.get());
        sprite->setContentSize({size, size});
        sprite->setAnchorPoint({0, 0});
        sprite->setPosition(x, y);
        sprite->setColor(color);
        return sprite;
    }

    static constexpr Color3B black{0, 0, 0};
    static constexpr Color3B white{255, 255, 255};
    static constexpr Color3B red{255, 0, 0};
    static constexpr Color3B green{0, 255, 0};
    static constexpr Color3B blue{0, 0, 255};

    static Renderer* renderer() { return Director::getInstance()->getRenderer(); }

private:
    void savePicture() {
        const char* const folder = std::getenv("BRISVALE_PICTURES");
        if (!folder)
            return;
        const auto* const test = ::testing::UnitTest::GetInstance()->current_test_info();
        context_->savePng(std::string(folder) + "/" + test->test_suite_name() + "." + test->name() + "-" +
                          std::to_string(++pictures_) + ".png");
    }

    std::unique_ptr<offscreen::Context> context_;
    RefPtr<Scene> scene_;
    RefPtr<Texture> white_;
    std::vector<uint8_t> pixels_;
    int pictures_ = 0;
};

}  // namespace engine
