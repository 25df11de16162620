/*
 * Tests how skeleton nodes are built from a skeleton file and an atlas, when their loaded data is
 * shared, and when it is loaded anew because a file or picture has been replaced. Each test writes
 * its own files into the fixture's folder and compares data or atlas pointers to tell sharing from
 * reloading. The last test follows one playing node through a change of parent and then out of the
 * scene.
 */
#include "Classes/DarvCore/QCoreSpine.h"

#include "engine/files/FileUtils.h"
#include "tests/engine/EngineTest.h"
#include "tests/skeleton/SkeletonFiles.h"
#include "tests/tools/RecordingBridge.h"

namespace {

using engine::Node;

class QCoreSpineTest : public engine::EngineTest {
protected:
    TestAssets folder;
};

TEST_F(QCoreSpineTest, SharesWhatItReadAndTriesAgainWhatItCouldNotRead) {
    // The cache lasts as long as the process, so the test uses names that no other run has.
    const std::string skeleton = folder.path("shared.skel");
    const std::string atlas = folder.path("shared.atlas");
    // The files do not exist yet, so both calls fail. The failure must not be cached, or the
    // creations after writeSkeleton would return null too.
    EXPECT_FALSE(QCoreSpine::createWithBinaryFileAndCache(skeleton, atlas));
    EXPECT_FALSE(QCoreSpine::createWithBinaryFile(skeleton, atlas));
    writeSkeleton(folder, "shared");
    QCoreSpine* const first = QCoreSpine::createWithBinaryFileAndCache(skeleton, atlas, 2);
    // No scale is given here, yet the data is the same as for the first node, so nodes with
    // different scales can share one entry.
    QCoreSpine* const second = QCoreSpine::createWithBinaryFileAndCache(skeleton, atlas);

    ASSERT_TRUE(first);
    ASSERT_TRUE(second);
    EXPECT_EQ(2, first->getScale());
    EXPECT_EQ(first->getSkeletonData(), second->getSkeletonData());
    EXPECT_NE(first->getSkeletonData(), QCoreSpine::createWithBinaryFile(skeleton, atlas)->getSkeletonData());
    EXPECT_EQ(1, first->getTimeLineDuration("walk"));
    EXPECT_EQ(0, first->getTimeLineDuration("fly"));
}

TEST_F(QCoreSpineTest, ShowsTheFilesThatAHotUpdateHasReplaced) {
    writeSkeleton(folder, "updated");
    const auto create = [] {
        return QCoreSpine::createWithBinaryFileAndCache("updated.skel", "updated.atlas");
    };
    // The old objects are held so that their memory cannot be reused, which could make a new
    // object compare equal to an old one.
    const engine::RefPtr<QCoreSpine> old = create();
    const engine::RefPtr<skeleton::Atlas> oldAtlas = QCoreSpine::getAtlasByName("updated.atlas");
    // The patch has the same bytes as the original, so only the place where the file is found
    // tells them apart.
    folder.write("patch/updated.atlas", folder.read("updated.atlas"));
    engine::FileUtils::getInstance()->addSearchPath(folder.path("patch"), true);
    const engine::RefPtr<QCoreSpine> next = create();
    EXPECT_NE(QCoreSpine::getAtlasByName("updated.atlas"), oldAtlas.get());
    EXPECT_NE(next->getSkeletonData(), old->getSkeletonData()) << "It shows the pictures of its atlas.";
    EXPECT_EQ(create()->getSkeletonData(), next->getSkeletonData());
}

TEST_F(QCoreSpineTest, ShowsThePictureThatIsThereNowOrThatAHotUpdateHasReplaced) {
    folder.write("painted.atlas", "page 8 8 painted.png\nregion 0 0 8 8 all\n");
    EXPECT_FALSE(QCoreSpine::getAtlasByName("painted.atlas")->getPages()[0].texture);
    folder.paint("painted.png", 8, 8, [](int, int) { return engine::white; });
    const engine::RefPtr<skeleton::Atlas> old = QCoreSpine::getAtlasByName("painted.atlas");
    // The atlas was first loaded without its picture. Asking again once the picture exists must
    // give an atlas that has the texture.
    EXPECT_TRUE(old->getPages()[0].texture);
    EXPECT_EQ(QCoreSpine::getAtlasByName("painted.atlas"), old.get());
    engine::FileUtils::getInstance()->addSearchPath(folder.makeFolder("patch"), true);
    folder.paint("patch/painted.png", 8, 8, [](int, int) { return engine::red; });
    // Only the picture is new here, while the atlas file stays where it was, so checking the atlas
    // path alone would not be enough.
    EXPECT_NE(QCoreSpine::getAtlasByName("painted.atlas"), old.get());
}

TEST_F(QCoreSpineTest, ReportsLeavingUnderItsDataNameButNotMoving) {
    writeSkeleton(folder, "animals/bee.idle");
    std::vector<std::string> left;
    QCoreSpine* const bee =
        QCoreSpine::createWithBinaryFile("animals/bee.idle.skel", "animals/bee.idle.atlas");
    ASSERT_TRUE(bee);
    bee->setName("Maya");
    bee->setCbOnExit([&](const std::string& name, QCoreSpine*) { left.push_back(name); });
    bee->setAnimation(0, "walk", false);
    scene->addChild(bee);
    step(31);
    Node* const other = Node::create();
    scene->addChild(other);
    const RecordingBridge java;

    bee->setLocalZOrder(3);
    bee->setTag(7);
    bee->changeToOtherParent(other);
    EXPECT_EQ(0, bee->getLocalZOrder());
    EXPECT_EQ(Node::invalidTag, bee->getTag());
    step(15);
    EXPECT_EQ(other, bee->getParent());
    // The 31 steps before the move count as well as the 15 after it. An animation restarted by the
    // move would have reached only about a third of this time.
    EXPECT_NEAR(0.75f, bee->getState().getTrackTime(0), 0.04f);
    EXPECT_TRUE(left.empty());
    ASSERT_EQ(2, java.calls().size());
    EXPECT_EQ("QCoreSpine changeToOtherParent startMaya",
              std::get<std::string>(java.calls()[0].arguments[0]));

    bee->removeFromParent();
    // The name comes from the skeleton file without ".idle.skel", not from setName, and the
    // earlier move has added no entry.
    EXPECT_EQ(std::vector<std::string>{"animals/bee"}, left);
}

}  // namespace
