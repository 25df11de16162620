/*
 * Builds a small interactive scene from code and a few asset files and hands it to the director.
 * Launching installs the engine hooks, then the view with its design size, and then the scene,
 * whose layer positions its parts by its content size while it initializes. After that, touches
 * add short-lived nodes that remove themselves. If the figure, the burst or the candy cannot be
 * loaded, only that part is left out.
 */
#include "host/DemoApplication.h"

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/app/View.h"
#include "engine/events/Event.h"
#include "engine/events/Touch.h"
#include "engine/label/Label.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/scene/Layer.h"
#include "engine/scene/Scene.h"
#include "engine/sprite/ClippingNode.h"
#include "engine/sprite/DrawNode.h"
#include "engine/sprite/LayerGradient.h"
#include "engine/sprite/Sprite.h"
#include "engine_ext/Hooks.h"
#include "skeleton/SkeletonNode.h"

using namespace engine;

namespace {

constexpr Size designSize(640, 1136);

/// Candies jump out of a burst of stars where a finger lands; the back key ends the program.
class DemoLayer : public Layer {
public:
    bool init() override {
        if (!Layer::init())
            return false;
        // The handlers below depend on these two switches.
        setTouchEnabled(true);
        setKeyboardEnabled(true);
        // The z orders fix what covers what, whatever the order of these calls: the background is
        // at -10, the figure at 1, bursts at 9 and candies at 10.
        addBackground();
        addTitle();
        addWindow();
        addFigure();
        return true;
    }

    bool onTouchBegan(Touch* touch, Event*) override {
        // Children are placed in the layer's own coordinates, so the touch is converted first.
        const Vec2 point = convertToNodeSpace(touch->getLocation());
        addBurst(point);
        Sprite* const candy = Sprite::create("jelly.png");
        if (!candy)
            return true;
        // The figure's body alone.
        candy->setTextureRect({4, 4, 120, 132});
        candy->setPosition(point);
        // Starts at nothing so that the first action makes the candy pop up.
        candy->setScale(0);
        // The candy grows to 0.4 of its size in 0.3 seconds, overshooting a little, then jumps for
        // 0.8 seconds to 100 units below the bottom edge. It is removed after 1.1 seconds, when it
        // is out of sight; without that step each touch would leave a node behind.
        candy->runAction(
            Sequence::create({EaseBackOut::create(ScaleTo::create(0.3f, 0.4f)),
                              JumpTo::create(0.8f, {point.x, -100}, 160, 1), RemoveSelf::create()}));
        addChild(candy, 10);
        return true;
    }

    void onKeyReleased(int keyCode, Event*) override {
        if (keyCode == KeyCode::back)
            Director::getInstance()->end();
    }

private:
    void addBackground() { addChild(LayerGradient::create({255, 214, 224, 255}, {172, 218, 255, 255}), -10); }

    void addTitle() {
        Label* const title = Label::createWithSystemFont("Brisvale", "sans", 84);
        title->setPosition(getContentSize().width / 2, getContentSize().height - 140);
        title->setTextColor({214, 64, 110, 255});
        title->enableOutline({255, 255, 255, 255}, 4);
        // Fading in raises the opacity from zero, so the title must not be visible before the
        // action starts.
        title->setOpacity(0);
        title->runAction(FadeIn::create(0.6f));
        addChild(title);
    }

    /// A striped field that shows only inside a round window.
    void addWindow() {
        DrawNode* const shape = DrawNode::create();
        // 48 corners at steps of 7.5 degrees make 360. The last one is at 352.5 degrees, so the
        // first corner is not repeated.
        std::vector<Vec2> circle;
        for (int i = 0; i < 48; i++)
            circle.push_back(Vec2(150, 0).rotated(degreesToRadians(static_cast<float>(i) * 7.5f)));
        shape->drawSolidPoly(circle, {1, 1, 1, 1});

        DrawNode* const stripes = DrawNode::create();
        // Twenty stripes, each 20 wide with a gap of 20, span -400 to 380.
        for (int i = -10; i < 10; i++) {
            const float x = static_cast<float>(i) * 40;
            stripes->drawSolidRect({x, -200}, {x + 20, 200}, {1, 1, 1, 0.6f});
        }
        // After moving 200 to the right, the stripes span -200 to 580. The window reaches from
        // -150 to 150, so it stays filled during the whole move.
        stripes->runAction(MoveTo::create(6, {200, 0}));

        // The circle serves as the stencil and is not a visible child itself. Only the stripes are
        // added as content.
        ClippingNode* const window = ClippingNode::create(shape);
        window->setPosition(getContentSize().width / 2, getContentSize().height / 2);
        window->addChild(stripes);
        addChild(window);
    }

    void addBurst(Vec2 point) {
        ParticleSystemQuad* const burst = ParticleSystemQuad::create("burst.plist");
        if (!burst)
            return;
        burst->setPosition(point);
        burst->setEmitFirstFrameEnabled(true);
        // Nothing keeps a pointer to the burst, so it has to remove itself once its particles are
        // gone.
        burst->setAutoRemoveOnFinish(true);
        addChild(burst, 9);
    }

    void addFigure() {
        skeleton::SkeletonNode* const jelly =
            skeleton::SkeletonNode::createWithBinaryFile("jelly.skel", "jelly.atlas");
        if (!jelly)
            return;
        jelly->setPosition(getContentSize().width / 2, getContentSize().height / 2 - 110);
        jelly->setAnimation(0, "wave", true);
        addChild(jelly, 1);
    }
};

}  // namespace

// The scene has to come last: creating the layer runs its init(), which reads sizes that depend on
// the view.
bool DemoApplication::applicationDidFinishLaunching() {
    installEngineHooks();
    Director* const director = Director::getInstance();
    View* const view = View::create(Platform::getSurfaceSize());
    director->setView(view);
    // With the width fixed, the height is left to the surface's shape. This is why the layer uses
    // its content size instead of the design height.
    view->setDesignResolutionSize(designSize.width, designSize.height, ResolutionPolicy::FixedWidth);

    Scene* const scene = Scene::create();
    scene->addChild(create<DemoLayer>());
    director->runWithScene(scene);
    return true;
}

// Pairs with applicationWillEnterForeground(), which starts the animation again.
void DemoApplication::applicationDidEnterBackground() {
    Director::getInstance()->stopAnimation();
}

void DemoApplication::applicationWillEnterForeground() {
    Director::getInstance()->startAnimation();
}
