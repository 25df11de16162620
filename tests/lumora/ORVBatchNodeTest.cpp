/*
 * Checks how the batch node on the root of a scene from a .batchlumora file renews sprites,
 * progress timers and particle systems when a frame name gets a new picture. The tests put a frame
 * into the shared cache, read the scene, add nodes that use the frame and then call mergeFinish,
 * or send the file name through the manager. Sprites keep the old frame until one of these calls.
 */
#include "lumora/nodes/ORVBatchNode.h"

#include "engine/particle/ParticleSystemQuad.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using engine::Node;
using engine::Sprite;
using engine::SpriteFrame;

class ORVBatchNodeTest : public SceneTest {
protected:
    ORVBatchNodeTest() {
        folder.paint("a.png", 4, 4, [](int, int) { return engine::red; });
    }

    /// Caches a frame of that width under `name`, replacing the previous one.
    void registerFrame(const std::string& name, float width) {
        frames.removeSpriteFrameByName(name);
        SpriteFrame* const picture = SpriteFrame::create("a.png");
        // Only the width differs between frames, so a node's content width tells which one it
        // shows. The picture is 4 wide, which is the limit for `width`.
        SpriteFrame* const frame = SpriteFrame::createWithTexture(picture->getTexture(), {0, 0, width, 1});
        frame->setName(name);
        frames.addSpriteFrame(frame, name);
    }

    Node* readBatchedScene() {
        SceneBuilder scene;
        scene.batchFrames("sheet", {"x", "y"}).batchPicture("single").root("CCNode");
        save("batched.batchlumora", scene);
        return read("batched.batchlumora");
    }

    engine::SpriteFrameCache& frames = *engine::SpriteFrameCache::getInstance();
};

TEST_F(ORVBatchNodeTest, BelongsToTheRootOfABatchedScene) {
    Node* const root = readBatchedScene();

    auto* const batchNode = dynamic_cast<ORVBatchNode*>(root->getBatchNode());
    ASSERT_TRUE(batchNode);
    // A batched picture counts as a sheet of its own name with itself as the only frame.
    EXPECT_EQ((ORVBatchNode::SheetTable{{"sheet", {"x", "y"}}, {"single", {"single"}}}),
              batchNode->getBatchPlistSpriteNames());
    EXPECT_TRUE(root->isMergeRoot);

    SceneBuilder plain;
    plain.root("CCNode");
    EXPECT_FALSE(read(plain)->getBatchNode());
}

TEST_F(ORVBatchNodeTest, ShowsWhatTheFrameNamesStandForNow) {
    registerFrame("x", 1);
    Node* const root = readBatchedScene();
    Sprite* const sprite = Sprite::createWithSpriteFrameName("x");
    // Set to see that renewing the frame leaves the blend function alone.
    sprite->setBlendFunc(engine::BlendFunc::additive);
    engine::ProgressTimer* const timer =
        engine::ProgressTimer::create(Sprite::createWithSpriteFrameName("x"));
    // Read from the same file but with its own batch node, so the mergeFinish of the outer root
    // must stop here.
    Node* const otherScene = readBatchedScene();
    Sprite* const inOtherScene = Sprite::createWithSpriteFrameName("x");
    otherScene->addChild(inOtherScene);
    for (Node* child : {static_cast<Node*>(sprite), static_cast<Node*>(timer), otherScene})
        root->addChild(child);
    registerFrame("x", 3);

    // A cast to a reference throws on a wrong class, where a pointer would be null.
    dynamic_cast<ORVBatchNode&>(*root->getBatchNode()).mergeFinish();

    EXPECT_EQ(3, sprite->getContentSize().width);
    EXPECT_EQ(engine::BlendFunc::additive, sprite->getBlendFunc());
    EXPECT_EQ(3, timer->getSprite()->getContentSize().width);
    EXPECT_EQ(1, inOtherScene->getContentSize().width) << "it has a batch node of its own";

    // The manager reaches batch nodes by file name, so the sprite in the nested scene now goes
    // from width 1 to 3 as well.
    ORVBatchNodeManager::getInstance()->dispatchEvent("batched.batchlumora");
    EXPECT_EQ(3, inOtherScene->getContentSize().width);
}

TEST_F(ORVBatchNodeTest, ParticlesFollowTheirFrameAndKeepTheirBlendFunction) {
    registerFrame("x", 1);
    Node* const root = readBatchedScene();
    const auto addSystem = [&](auto* system) {
        system->setParticlyKeyInfo(true, "x", {});
        system->setBlendFunc(engine::BlendFunc::additive);
        root->addChild(system);
        return system;
    };
    auto* const stock = addSystem(engine::ParticleSystemQuad::create());
    auto* const editors = addSystem(PyrelEngineParticleSystemQuad::create());

    dynamic_cast<ORVBatchNode&>(*root->getBatchNode()).mergeFinish();

    EXPECT_TRUE(stock->getTexture());
    EXPECT_TRUE(stock->isBlendAdditive());
    EXPECT_TRUE(editors->getTexture());
    EXPECT_TRUE(editors->isBlendAdditive());
}

TEST_F(ORVBatchNodeTest, DestroyedScenesAreNotTold) {
    // The weak pointer does not keep the tree alive, so the step frees it. The dispatches must
    // then find no batch node and simply return.
    const engine::WeakPtr<Node> scene(readBatchedScene());
    step();
    ASSERT_FALSE(scene);
    ORVBatchNodeManager::getInstance()->dispatchEvent("batched.batchlumora");
    ORVBatchNodeManager::getInstance()->dispatchEvent("unknown");
}

}  // namespace
}  // namespace lumora
