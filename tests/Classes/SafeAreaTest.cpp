/*
 * Opens the game's screens and dialogs on four phone shapes and expects the texts and controls
 * shown in place to stay clear of the covered edges. The fixture sets the view, the layout and the
 * insets before a test opens anything. The tests then open one screen after another and pass each
 * to expectAllInside, which compares node corners with the view's safe area.
 */
#include "Classes/DarvCore/ScreenLayout.h"
#include "Classes/UI/WylMainLayer.h"
#include "engine/app/Platform.h"
#include "engine/app/View.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/ui/Control.h"
#include "tests/Classes/dialogs/DialogTest.h"
#include "tests/tools/PlayedLevel.h"

namespace {

using engine::Director;
using engine::Node;
using engine::Platform;
using engine::Rect;
using engine::View;

struct Phone {
    // Becomes the suffix of the test's name, so it must be unique and hold only letters, digits or
    // underscores.
    const char* name;
    engine::Size pixels;
    Platform::Insets covered;
};

/// Shows the game on screens whose edges are covered by a camera or a gesture bar.
class SafeAreaTest : public DialogTest, public testing::WithParamInterface<Phone> {
protected:
    SafeAreaTest() {
        View* const view = View::create(GetParam().pixels);
        ScreenLayout::apply(view);
        Director::getInstance()->setView(view);
        Platform::setSafeAreaInsets(GetParam().covered);
        stage.clear();
    }
    // The insets are static state and would otherwise carry over into the next test.
    ~SafeAreaTest() override { Platform::setSafeAreaInsets({}); }

    /// Returns whether the node is shown in a fixed place. The map's levels scroll.
    static bool isShownInPlace(const Node* node) {
        // One hidden, flattened or scrolling ancestor is enough to rule the node out, so the walk
        // goes up to the root.
        for (; node; node = node->getParent()) {
            if (!node->isVisible() || node->getScaleX() == 0 || node == map())
                return false;
        }
        return true;
    }

    /// Expects all texts and buttons of the scene to lie in the safe area.
    void expectAllInside(const std::string& screen) const {
        std::vector<Node*> nodes;
        for (Node* const text : findAll<engine::Label>())
            nodes.push_back(text);
        for (Node* const button : findAll<engine::Control>())
            nodes.push_back(button);

        const Rect safe = Director::getInstance()->getView()->getSafeAreaRect();
        int checked = 0;
        for (const Node* const node : nodes) {
            if (!isShownInPlace(node))
                continue;
            checked++;
            const auto [width, height] = node->getContentSize();
            // The corners are taken in the node's own space and then converted, so that the scale
            // and position of all its parents count.
            const Vec2 low = node->convertToWorldSpace({});
            const Vec2 high = node->convertToWorldSpace({width, height});
            EXPECT_TRUE(safe.containsPoint(low) && safe.containsPoint(high))
                << screen << ": from " << low.x << ", " << low.y << " to " << high.x << ", " << high.y;
        }
        // Without this, a screen on which no text or button was found would pass.
        EXPECT_GT(checked, 0) << screen;
    }
};

TEST_P(SafeAreaTest, HoldsAllTextsAndButtonsOfTheScreens) {
    PlayedLevel level(stage);
    level.open(1);
    level.skipIntro();
    wait(1);
    expectAllInside("level with tutorial");

    // The first screen sends new players straight to level 1.
    reach(2);
    stage.clear();
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_login.plist");
    stage.scene()->addChild(WylMainLayer::Layer());
    // The button is not visible at once, so the test steps until it is and then waits on before
    // measuring.
    ASSERT_TRUE(stage.stepUntil([this] { return find<WylMainLayer>()->getByName("btnNd")->isVisible(); }));
    wait(2);
    expectAllInside("start");

    stage.clear();
    showMap();
    wait(1);
    expectAllInside("map");
}

TEST_P(SafeAreaTest, HoldsAllTextsAndButtonsOfTheDialogs) {
    for (const char* const name :
         {"lyPopupLevel", "lySettingsOut", "lySettings", "lyConfirm", "lyMark", "lyExitGame", "lyGameWin",
          "lyGameLose", "lyGameRevive", "lyBoostColorShow", "lyBoostHeartShow", "lyPower", "lyMemCheck"}) {
        // Clears away the previous dialog, whose texts and buttons would otherwise be checked
        // again under the wrong name.
        stage.clear();
        open(QCoreLayer::Layer(std::string(name) + ".lumora"));
        expectAllInside(name);
    }
}

// The shapes run from narrow, 1080 / 2340 = 0.46, to wide, 1812 / 2176 = 0.83, with the top, the
// bottom or both covered. Insets that are not named are zero.
INSTANTIATE_TEST_SUITE_P(, SafeAreaTest,
                         testing::Values(Phone{"Tall", {1080, 2340}, {.bottom = 63, .top = 110}},
                                         Phone{"Short", {480, 800}, {.top = 36}},
                                         Phone{"Tablet", {1536, 2048}, {.bottom = 96}},
                                         Phone{"Unfolded", {1812, 2176}, {.bottom = 60, .top = 80}}),
                         [](const auto& phone) { return phone.param.name; });

}  // namespace
