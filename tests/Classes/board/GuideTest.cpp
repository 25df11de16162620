/*
 * Saves three small scenes among the test's assets and checks how CtlGameGuide picks a level's
 * guide and plays its scenes. findGuide selects an entry of the table, showGuideCCB starts it, and
 * a click on the shown scene's button leads to the next one until EVENT_GUIDE_EXIT is sent. The
 * tests observe the level screen's children by tag and count the exit events, so the constructor
 * starts a level before it adds the listener.
 */
#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGameGuide.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/ui/Control.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/SceneFiles.h"

namespace {

/// The scenes "1.lumora" and "2.lumora" have a button, and "3.lumora" has none.
class GuideTest : public BoardTest, public engine::Trackable {
protected:
    GuideTest() {
        for (int number = 1; number <= sceneCount; number++) {
            lumora::SceneBuilder scene;
            auto root = scene.root("QCoreLayer");
            // The tag is how findScene recognises a scene later: scene 2 gets 7002.
            root.set("tag", lumora::values::integer(firstTag + number));
            if (number < sceneCount)
                root.child("QCoreBtn").member("callbackBtn", lumora::TargetType::DocumentRoot);
            scenes.save(std::to_string(number) + ".lumora", scene);
        }
        start("r r");
        engine::Director::getInstance()->getEventDispatcher()->addCustomEventListener(
            EVENT_GUIDE_EXIT, this, [this](engine::EventCustom*) { exits++; });
    }

    static QCoreLayer* findScene(int number) {
        return static_cast<QCoreLayer*>(game::_lyGame->getChildByTag(firstTag + number));
    }

    /// Returns the numbers of the scenes that are on the level screen.
    static std::string shown() {
        std::string numbers;
        for (int number = 1; number <= sceneCount; number++)
            numbers += findScene(number) ? std::to_string(number) : "";
        return numbers;
    }

    // The scene must be on the screen, because the result of findScene is used unchecked. A press
    // followed by a release inside makes up the click, and the short wait lets the guide move on
    // before the caller looks again.
    void close(int number) {
        QCoreBtn* const button = findScene(number)->getMember<QCoreBtn>("callbackBtn");
        button->OnClickCCBButton(nullptr, engine::ControlEvent::touchDown);
        button->OnClickCCBButton(nullptr, engine::ControlEvent::touchUpInside);
        wait(0.2f);
    }

    static constexpr int sceneCount = 3;
    static constexpr int firstTag = 7000;
    // Level 5 is listed twice on purpose: findGuide must return the address of the later entry.
    const std::vector<s_guide_info> guides = {
        {5, "", {{0, "1.lumora"}}},
        {5, "", {{0, "2.lumora"}, {0, "1.lumora"}}},
        {6, "", {{0, "missing.lumora"}, {0, "3.lumora"}, {0, "1.lumora"}}},
    };
    SceneFiles scenes{assets};
    CtlGameGuide& guide = *CtlGameGuide::getInstance();
    int exits = 0;
};

TEST_F(GuideTest, TheLevelsLastGuideShowsItsScenesOneByOneAndThenAnnouncesItsEnd) {
    EXPECT_EQ(guide.findGuide(5, guides), &guides[1]);
    guide.showGuideCCB();
    ASSERT_EQ(shown(), "2");
    close(2);
    ASSERT_EQ(shown(), "1");
    EXPECT_EQ(exits, 0);
    close(1);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(exits, 1);

    // Finding the guide again rewinds it, so scene 2 comes first once more although both scenes
    // were closed before.
    guide.findGuide(5, guides);
    guide.showGuideCCB();
    EXPECT_EQ(shown(), "2");
}

TEST_F(GuideTest, ALevelWithoutAGuideForgetsTheOneBeforeAndEndsAtOnce) {
    guide.findGuide(5, guides);
    EXPECT_EQ(guide.findGuide(7, guides), nullptr);
    guide.showGuideCCB();
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(exits, 1);
}

TEST_F(GuideTest, ScenesThatCouldNotBeClosedAreSkipped) {
    // The missing file and the scene without a button are passed over, which leaves "1.lumora" as
    // the first scene shown.
    guide.findGuide(6, guides);
    guide.showGuideCCB();
    EXPECT_EQ(shown(), "1");
}

}  // namespace
