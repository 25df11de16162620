/*
 * Tests the pool that lends out effects, skeletons, particle systems and score labels and takes
 * them back for reuse. Nothing is returned by hand except labels: an object becomes free by
 * leaving its parent. Whether an object was reused is checked by comparing pointers, and how many
 * layers exist by QCoreLayer's counter. The pool is a singleton, so the fixture empties it after
 * each test.
 */
#include "Classes/effects/CtlGamePool.h"

#include <nlohmann/json.hpp>

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/effects/particles/PyrelParticleSystemQuad.h"
#include "engine/files/FileUtils.h"
#include "engine/label/Label.h"
#include "engine/particle/ParticleSystem.h"
#include "tests/Classes/ScreenTest.h"
#include "tests/skeleton/SkeletonFiles.h"

namespace {

using engine::Node;
using engine::RefPtr;
using lumora::SceneBuilder;

class CtlGamePoolTest : public ScreenTest {
protected:
    // Assigning a new pool drops what this test left in the singleton, including its record of
    // loaded stages.
    ~CtlGamePoolTest() override { pool = CtlGamePool(); }

    /// Saves an effect with a half-second timeline named "impact".
    void saveEffect(const std::string& file) {
        SceneBuilder effect;
        const lumora::SceneSequence impact = effect.sequence("impact", 0.5f);
        addWalk(impact, effect.root("QCoreLayer").child("CCNode"), 0.5f);
        save(file, effect);
    }

    /// Takes an effect from the pool and adds it to `parent`.
    QCoreLayer* use(const std::string& file, Node* parent) {
        QCoreLayer* const layer = pool.getEfx(file);
        parent->addChild(layer);
        return layer;
    }

    CtlGamePool& pool = *CtlGamePool::getInstance();
    // Layers that exist before the test are counted too, so the tests compare with this number
    // plus their own.
    const int othersCount = QCoreLayer::_count;
};

TEST_F(CtlGamePoolTest, EffectIsReadyAgainOnceItLeft) {
    saveEffect("hit.lumora");
    QCoreLayer* const layer = use("hit.lumora", scene.get());
    // With `true`, the pool gives only a layer that is free and loads no new one. The only layer
    // is in use here, so the result is null.
    EXPECT_FALSE(pool.getEfx("hit.lumora", true));
    layer->setVisible(false);
    layer->setScale(3);
    layer->iPlayAnimOnce("impact");
    // 40 frames are about 0.67 s, more than the half second of the timeline, after which the layer
    // removes itself.
    step(40);
    ASSERT_FALSE(layer->getParent());

    ASSERT_EQ(layer, pool.getEfx("hit.lumora", true));
    // The changes made by the previous user must not reach the next one.
    EXPECT_TRUE(layer->isVisible());
    EXPECT_EQ(1, layer->getScale());
    EXPECT_EQ(0, layer->getNumberOfRunningActions());

    // The previous user's completion callback must have been cleared.
    scene->addChild(layer);
    layer->iPlayAnim("impact");
    step(40);
    EXPECT_TRUE(layer->getParent());
}

TEST_F(CtlGamePoolTest, UnknownEffectsGiveNull) {
    EXPECT_FALSE(pool.getEfx("missing.lumora"));
    EXPECT_FALSE(pool.getEfx("hit"));
    EXPECT_FALSE(pool.getSpine("missing", "missing"));
    EXPECT_FALSE(pool.getParticleSys("missing.plist"));
    EXPECT_FALSE(pool.getPyrelParticleSys("missing.json"));
}

TEST_F(CtlGamePoolTest, KeepsNoMoreThanItsLimitBetweenLevels) {
    saveEffect("hit.lumora");
    for (int i = 0; i < 5; ++i)
        use("hit.lumora", scene.get());
    scene->removeAllChildren();
    EXPECT_EQ(othersCount + 5, QCoreLayer::_count);
    pool.endStat();
    step();
    // Five layers were free, and the pool keeps three of them.
    EXPECT_EQ(othersCount + 3, QCoreLayer::_count);
}

TEST_F(CtlGamePoolTest, EffectBelowAMovedScreenStaysInUse) {
    saveEffect("hit.lumora");
    SceneBuilder builder;
    builder.root("QCoreLayer");
    save("screen.lumora", builder);
    QCoreLayer* const screen = show("screen.lumora");
    QCoreLayer* const shown = use("hit.lumora", screen);
    Node* const other = Node::create();
    scene->addChild(other);

    // The effect stays a child of the screen during the move. If the pool took the move for a
    // removal, it would lend the effect out a second time.
    screen->changeToOtherParent(other);
    QCoreLayer* const second = use("hit.lumora", scene.get());
    EXPECT_NE(shown, second);
    EXPECT_EQ(screen, shown->getParent());

    screen->changeToOtherParent(scene.get());
    shown->removeFromParent();
    EXPECT_EQ(shown, pool.getEfx("hit.lumora", true));
    // One layer was just lent out again and the other is still in the scene, so none is free. This
    // also shows that the moved layer was not listed as free twice.
    EXPECT_FALSE(pool.getEfx("hit.lumora", true));
}

TEST_F(CtlGamePoolTest, EffectsLeftInARemovedScreenAreTakenOutOfIt) {
    saveEffect("hit.lumora");
    // The reference keeps the screen alive after its removal, and with it the link between the
    // screen and its effect.
    const RefPtr<Node> screen = Node::create();
    scene->addChild(screen.get());
    QCoreLayer* const layer = use("hit.lumora", screen.get());
    screen->removeFromParent();
    EXPECT_EQ(screen.get(), layer->getParent());
    // The effect never left its own parent, but that parent is no longer shown. The pool may reuse
    // it and detaches it first, because a node can have only one parent.
    EXPECT_EQ(layer, pool.getEfx("hit.lumora"));
    EXPECT_FALSE(layer->getParent());
}

TEST_F(CtlGamePoolTest, LevelEffectsGoWithTheLevel) {
    saveEffect("goal_coin.lumora");
    use("goal_coin.lumora", scene.get())->removeFromParent();
    // Gets the layer that was just freed, so the next call has to load a second one.
    const RefPtr<QCoreLayer> used = use("goal_coin.lumora", scene.get());
    QCoreLayer* const second = use("goal_coin.lumora", used.get());
    second->removeFromParent();
    pool.cleanLevelSpec();
    step();
    // The free layer is gone, while the one in use is left alone.
    EXPECT_EQ(othersCount + 1, QCoreLayer::_count);
    EXPECT_TRUE(used->getParent());
    used->removeFromParent();
    // Only the test's own reference remains: the pool does not take the layer back after the
    // level's effects were dropped.
    EXPECT_EQ(1, used->getReferenceCount());
}

TEST_F(CtlGamePoolTest, AHotUpdateReplacesWhatIsFreeAndWhatComesBackLater) {
    pool = CtlGamePool();
    saveEffect("hit.lumora");
    use("hit.lumora", scene.get())->removeFromParent();
    EXPECT_FALSE(pool.dropReplaced());
    EXPECT_TRUE(pool.getEfx("hit.lumora", true));
    const RefPtr<QCoreLayer> shown = use("hit.lumora", scene.get());
    use("hit.lumora", scene.get())->removeFromParent();

    // The new folder is searched before the others, as it is after an update.
    engine::FileUtils::getInstance()->addSearchPath(folder.makeFolder("patch"), true);
    EXPECT_TRUE(pool.dropReplaced());
    // The change is reported once; without a further one there is nothing to drop.
    EXPECT_FALSE(pool.dropReplaced());
    EXPECT_FALSE(pool.getEfx("hit.lumora", true));
    // Registers the effect again without loading a layer, so the last check could only find the
    // old one.
    pool.initQCoreLayers("hit.lumora", 0, 3);
    shown->removeFromParent();
    EXPECT_FALSE(pool.getEfx("hit.lumora", true));
}

TEST_F(CtlGamePoolTest, StagesLoadTheirEffectsOnce) {
    for (int color = 1; color <= 6; ++color)
        saveEffect("efx_die_Candy_1_" + std::to_string(color) + ".lumora");
    saveEffect("efxCrush_S_Bomb.lumora");
    constexpr int perColor = 24;
    pool.initPool(0);
    EXPECT_EQ(othersCount + 6 * perColor, QCoreLayer::_count);
    pool.initPool(1);
    // Repeating a stage must not load its five bomb effects again.
    pool.initPool(1);
    EXPECT_EQ(othersCount + 6 * perColor + 5, QCoreLayer::_count);

    // There are six colors, and both 7 and 0 fall back to color 1, as the pointers below show.
    QCoreLayer* const first = pool.getCandyNormalDieEfx(7);
    ASSERT_TRUE(first);
    scene->addChild(first);
    first->removeFromParent();
    // The returned layer joins the end of the queue, so the other 23 of its color are handed out
    // before it.
    for (int i = 0; i < perColor - 1; ++i)
        EXPECT_NE(first, pool.getCandyNormalDieEfx(1));
    EXPECT_EQ(first, pool.getCandyNormalDieEfx(0));
}

TEST_F(CtlGamePoolTest, NothingIsLoadedAfterTheLastStage) {
    auto& descriptions = PyrelParticleSystem::s_mapJson;
    writeSkeleton(folder, "Candy_Init_6");
    folder.write("boom.json", R"({"life": 1})");
    folder.write("lboom.json", "{");
    pool.initPool();
    EXPECT_TRUE(descriptions.find("boom.json"));
    EXPECT_FALSE(descriptions.find("lboom.json")) << "broken";

    // The file is valid now and the effect exists, yet neither may be loaded, since the call
    // without a stage has already gone through all of them.
    folder.write("lboom.json", "{}");
    saveEffect("efxCrush_S_Bomb.lumora");
    pool.initPool();
    pool.initPool(1);
    EXPECT_FALSE(descriptions.find("lboom.json"));
    EXPECT_EQ(othersCount, QCoreLayer::_count);
}

TEST_F(CtlGamePoolTest, SkeletonsAndParticlesComeBack) {
    writeSkeleton(folder, "bee");
    QCoreSpine* const bee = pool.getSpine("bee", "bee");
    ASSERT_TRUE(bee);
    scene->addChild(bee);
    bee->setAnimation(0, "walk", true);
    step();
    bee->removeFromParent();
    EXPECT_EQ(bee, pool.getSpine("bee", "bee"));
    // The skeleton comes back without the looping animation of its last user.
    EXPECT_FALSE(bee->getState().getCurrent(0));

    folder.write("burst.plist", "<plist><dict/></plist>");
    pool.initPartSyss("burst.plist", 1, 1);
    engine::ParticleSystem* const burst = pool.getParticleSys("burst.plist");
    ASSERT_TRUE(burst);
    // The single particle system is in use and the limit is 1, so no other is created.
    EXPECT_FALSE(pool.getParticleSys("burst.plist"));
    scene->addChild(burst);
    burst->removeFromParent();
    EXPECT_EQ(burst, pool.getParticleSys("burst.plist"));
}

TEST_F(CtlGamePoolTest, AScoreLabelThatCouldNotBeMadeIsNotKept) {
    // The font is missing, so the label handed back here is null.
    pool.collectScoreLabel(pool.getScoreLabel());
    EXPECT_FALSE(pool.getScoreLabel());
}

TEST_F(CtlGamePoolTest, ScoreLabelsComeBackLastFirst) {
    // Holds the labels that the pool turns away as well, so no address can be reused and confuse
    // the comparison.
    std::vector<RefPtr<engine::Label>> labels;
    for (int i = 0; i < 27; ++i) {
        labels.emplace_back(engine::Label::create());
        pool.collectScoreLabel(labels.back().get());
    }
    // The pool keeps 25 of the 27 labels. Numbers 25 and 26 were refused, so the first to come
    // back is number 24.
    for (int i = 24; i >= 0; --i)
        ASSERT_EQ(labels[i].get(), pool.getScoreLabel());
    EXPECT_FALSE(pool.getScoreLabel()) << "the font is missing";
}

}  // namespace
