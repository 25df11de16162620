#pragma once

#include <functional>
#include <optional>

#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Texture.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/Picture.h"

namespace engine {

/// A node that draws by calling a function supplied by the test.
class DrawingNode : public Node {
public:
    explicit DrawingNode(std::function<void(Renderer*, const Mat4&)> draw) : draw_(std::move(draw)) {}
    void draw(Renderer* renderer, const Mat4& transform, uint32_t) override { draw_(renderer, transform); }

private:
    std::function<void(Renderer*, const Mat4&)> draw_;
};

/// An EngineTest with a Picture whose size the test chooses, for checking how single nodes are drawn.
class PictureTest : public EngineTest {
protected:
    /// Opens the picture that later calls of draw() fill, replacing the previous one.
    void openPicture(int width, int height) { picture_.emplace(stage, width, height); }

    /// Shows `node` alone in a new scene, and takes the picture after that many frames. With 0 frames it only
    /// replaces the scene.
    void draw(Node* node, int frames = 1) {
        Scene* const alone = Scene::create();
        alone->addChild(node);
        stage.replaceScene(alone);
        if (frames > 0)
            drawFrames(frames);
    }

    void drawFrames(int frames = 1) {
        ASSERT_TRUE(picture_) << "openPicture() comes first";
        picture_->take(frames);
    }
    Color4B pixel(int x, int y) const { return picture_.value().pixel(x, y); }
    Color3B color(int x, int y) const { return picture_.value().color(x, y); }

    /// Returns a sprite of one colour with its lower left corner at (x, y). All of them share one texture.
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

    /// A vertex shader for materials. It passes the texture coordinates on as `v_texCoord`.
    static constexpr const char* plainVertexShader = R"(
        attribute vec4 a_position;
        attribute vec2 a_texCoord;
        uniform mat4 u_projection;
        varying vec2 v_texCoord;
        void main() {
            gl_Position = u_projection * a_position;
            v_texCoord = a_texCoord;
        })";

    static Renderer* renderer() { return Director::getInstance()->getRenderer(); }

private:
    std::optional<Picture> picture_;
    RefPtr<Texture> white_;
};

}  // namespace engine
