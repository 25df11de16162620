/*
 * Checks that pictures in a scene switch to the merged page once their area's merge is announced.
 * The fixture loads the source sheets and the page, and describes the area "map" as already
 * merged, so no test has to run a merge. A test builds nodes under a root that follows the area,
 * dispatches the finish event and then looks at which sheet each picture's frame comes from.
 * Pictures that only share a name with a merged one, or show just a part of it, have to stay as
 * they are.
 */
#include "engine_ext/texmerge/MergeRoot.h"

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/TestAssets.h"

namespace mtp {
namespace {

using engine::Node;
using engine::Sprite;

/// The area "map" has one merged page with the images "candy.png", of the sheet "source.plist", and
/// "ui/icon.png", of 8 x 8 points.
class MergeRootTest : public engine::EngineTest {
protected:
    // "candy.png" is in all three sheets, so the name alone does not identify a picture; only the
    // plist of its frame does.
    MergeRootTest() {
        for (const char* const name : {"source.png", "page.png", "other.png", "ui/icon.png", "map/icon.png"})
            assets.paint(name, 16, 16, [](int, int) { return engine::red; });
        assets.write("source.plist", sheet(frame("candy.png")));
        assets.write("other.plist", sheet(frame("candy.png")));
        assets.write("page.plist", sheet(frame("candy.png") + frame("icon.png")));
        for (const char* const name : {"source.plist", "other.plist", "page.plist"})
            frames.addSpriteFramesWithFile(name);
        ModAreaDat& dat = TexBatchService::getInstance()->getArea("map")->getData();
        dat.status = AreaStatus::Merged;
        dat.plist = {"page.plist"};
        // Frames are listed under the sheet they came from, and single image files under the empty
        // key with their path. The page itself holds such a file by its bare name, here
        // "icon.png".
        dat.rawPlistInfo = {{"source.plist", {"candy.png"}}, {"", {"ui/icon.png"}}};
        dat.sigleFrameNames = {"ui/icon.png"};
    }

    static std::string frame(const std::string& name) {
        return "<key>" + name +
               "</key><dict><key>textureRect</key><string>{{0,0},{8,8}}</string>"
               "<key>spriteSourceSize</key><string>{8,8}</string></dict>";
    }
    static std::string sheet(const std::string& frames) {
        return "<plist><dict><key>frames</key><dict>" + frames + "</dict></dict></plist>";
    }

    /// Adds a scene's root, which uses the area.
    static Node* addRoot(Node* parent, const std::string& areaId) {
        Node* const root = Node::create();
        root->isMergeRoot = true;
        root->setMergeID(areaId);
        followMerges(root);
        parent->addChild(root);
        return root;
    }
    static Sprite* addSprite(Node* parent, Sprite* sprite) {
        parent->addChild(sprite);
        return sprite;
    }
    static Sprite* addCandy(Node* parent) {
        return addSprite(parent, Sprite::createWithSpriteFrameName("candy.png"));
    }

    // The event carries a pointer to this by-value parameter, so listeners can use the id only
    // while the event is being dispatched.
    static void announceMerge(std::string areaId) {
        engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(mergeFinishEvent, &areaId);
    }
    template <typename Picture>
    static bool isMerged(const Picture* sprite) {
        // A picture without a frame counts as not merged.
        return sprite->getSpriteFrame() && sprite->getSpriteFrame()->getPlist() == "page.plist";
    }

    LogCapture log;
    FakeDevice device;
    MemorySettings settings;
    TestAssets assets;
    engine::SpriteFrameCache& frames = *engine::SpriteFrameCache::getInstance();
};

TEST_F(MergeRootTest, MovesTheWholeTreeUpToOtherRoots) {
    Node* const root = addRoot(scene.get(), "map");
    Sprite* const own = addCandy(addCandy(root));
    // This root is nested in the first one but follows another area, so the walk from "map" must
    // stop at it.
    Sprite* const others = addCandy(addRoot(root, "shop"));
    announceMerge("shop");
    EXPECT_FALSE(isMerged(own));

    announceMerge("map");
    EXPECT_TRUE(isMerged(own));
    EXPECT_FALSE(isMerged(others));
}

TEST_F(MergeRootTest, SpritesKeepTheirLooks) {
    Node* const root = addRoot(scene.get(), "map");
    Sprite* const stretched = addCandy(root);
    // The size differs from the 8 x 8 of the frame, so a change of frame that resets the size
    // would show up below.
    stretched->setContentSize({20, 30});
    stretched->setFlippedX(true);
    stretched->setBlendFunc(engine::BlendFunc::additive);
    auto* const timer = engine::ProgressTimer::create(Sprite::createWithSpriteFrameName("candy.png"));
    timer->setPercentage(40);
    root->addChild(timer);
    auto* const panel = engine::Scale9Sprite::createWithSpriteFrameName("candy.png");
    panel->setContentSize({50, 40});
    root->addChild(panel);

    announceMerge("map");
    EXPECT_TRUE(isMerged(stretched));
    EXPECT_EQ(engine::Size(20, 30), stretched->getContentSize());
    EXPECT_TRUE(stretched->isFlippedX());
    EXPECT_EQ(engine::BlendFunc::additive, stretched->getBlendFunc());
    // The timer's picture belongs to its inner sprite, so that is where the new frame has to
    // arrive.
    EXPECT_TRUE(isMerged(timer->getSprite()));
    EXPECT_EQ(40, timer->getPercentage());
    EXPECT_TRUE(isMerged(panel));
    EXPECT_EQ(engine::Size(50, 40), panel->getContentSize());
}

TEST_F(MergeRootTest, ImageFilesAreFoundByTheirName) {
    Node* const root = addRoot(scene.get(), "map");
    Sprite* const whole = addSprite(root, Sprite::create("ui/icon.png"));
    // This sprite shows only a quarter of each side of the 16 x 16 image. Giving it the whole
    // merged frame would change what is seen, so it has to stay.
    Sprite* const part =
        addSprite(root, Sprite::createWithTexture(whole->getTexture(), engine::Rect(0, 0, 4, 4)));
    Sprite* const notMerged = addSprite(root, Sprite::create("source.png"));
    Sprite* const partOfFrame = addCandy(root);
    // The frame is a merged one, but the sprite now shows only 4 x 4 of its 8 x 8 points and must
    // not be switched either.
    partOfFrame->setTextureRect({0, 0, 4, 4});

    announceMerge("map");
    EXPECT_TRUE(isMerged(whole));
    // The frame on the page is 8 x 8, yet the sprite keeps the 16 x 16 of its file.
    EXPECT_EQ(engine::Size(16, 16), whole->getContentSize());
    EXPECT_FALSE(isMerged(part));
    EXPECT_FALSE(isMerged(partOfFrame));
    EXPECT_FALSE(isMerged(notMerged));
}

TEST_F(MergeRootTest, PicturesOfThePreviousPagesMoveToTheNewOnes) {
    assets.paint("mergetexture_map-1.png", 16, 16, [](int, int) { return engine::red; });
    assets.write("mergetexture_map-1.plist", sheet(frame("icon.png")));
    frames.addSpriteFramesWithFile("mergetexture_map-1.plist");
    Node* const root = addRoot(scene.get(), "map");
    // The area's data does not list this sheet; its name, made of the area's prefix and "-1",
    // marks it as one of the area's own pages. "icon.png" is then looked up on the current page.
    Sprite* const sprite = addSprite(root, Sprite::createWithSpriteFrame(frames.findSpriteFrameByName(
                                               "icon.png", "mergetexture_map-1.plist")));
    announceMerge("map");
    EXPECT_TRUE(isMerged(sprite));
}

TEST_F(MergeRootTest, OtherPicturesOfTheSameNameStay) {
    Node* const root = addRoot(scene.get(), "map");
    engine::SpriteFrame* const other = frames.findSpriteFrameByName("candy.png", "other.plist");
    Sprite* const sprite = addSprite(root, Sprite::createWithSpriteFrame(other));
    auto* const timer = engine::ProgressTimer::create(Sprite::createWithSpriteFrame(other));
    root->addChild(timer);
    auto* const panel = engine::Scale9Sprite::createWithSpriteFrame(other);
    root->addChild(panel);
    auto* const particles = engine::ParticleSystemQuad::create();
    // The key info names "candy.png", but the frame shown is from a sheet that was not merged. The
    // frame has to decide, not the recorded name.
    particles->setParticlyKeyInfo(true, "candy.png", {});
    particles->setDisplayFrame(other);
    root->addChild(particles);
    // Its bare name equals that of the merged "ui/icon.png", so only the full path tells them
    // apart.
    Sprite* const file = addSprite(root, Sprite::create("map/icon.png"));

    announceMerge("map");
    EXPECT_EQ(other, sprite->getSpriteFrame());
    EXPECT_EQ(other, timer->getSprite()->getSpriteFrame());
    EXPECT_EQ(other, panel->getSpriteFrame());
    EXPECT_EQ(other->getTexture(), particles->getTexture());
    EXPECT_FALSE(isMerged(file));

    // Now the particles show the frame that was merged, so a repeated announcement moves them
    // although the first did not.
    particles->setDisplayFrame(frames.findSpriteFrameByName("candy.png", "source.plist"));
    announceMerge("map");
    EXPECT_EQ("page.plist", particles->getDisplayFrame()->getPlist());
}

// The previous page stays loaded if it has another name, as when the area did not fit on one page any more.
TEST_F(MergeRootTest, FontsFindTheirLettersOnTheNewestPage) {
    for (const std::string name : {"old", "new"}) {
        assets.paint(name + ".png", 8, 8, [](int, int) { return engine::red; });
        assets.write(name + ".plist", sheet(frame("letters.png")));
        frames.addSpriteFramesWithFile(name + ".plist");
    }
    ModArea& area = *TexBatchService::getInstance()->getArea("map");
    area.getData().newFntInfo["letters.fnt"] = {true, {U'A'}};
    area.finishLoadMergePlist({"new.plist"});
    EXPECT_TRUE(area.getData().newFntInfo["letters.fnt"].isMerged);
    // Both sheets have "letters.png" and "old.plist" was loaded first, so a lookup by name alone
    // must give the frame of the page that was just finished.
    EXPECT_EQ("new.plist", frames.getSpriteFrameByName("letters.png")->getPlist());
}

}  // namespace
}  // namespace mtp
