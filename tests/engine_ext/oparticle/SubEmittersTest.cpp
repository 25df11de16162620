/*
 * Plays a parent system together with children that emit from its particles, at their birth or
 * death, and checks where, when and with what properties the children's particles appear. The
 * parent's particle flies at 100 units per second for one second, so a place on the x axis also
 * tells a time. Children keep their particles still and alive for ten seconds, unless a test
 * changes that, so that the results can be read after the event. Frames of 0.02 seconds move the
 * particle by 2 units, from which many of the tolerances follow.
 */
#include "engine/particle/ParticleEmitter.h"
#include "tests/engine_ext/oparticle/ParticleSystemTest.h"

namespace OPX {
namespace {

using engine::Color4B;
using testing::Each;
using testing::ElementsAre;
using testing::FloatNear;

/// A parent with one particle per cycle, which flies for a second, and systems that emit from it.
class SubEmittersTest : public ParticleSystemTest {
protected:
    SubEmittersTest() {
        parent->setLooping(false);
        setBurst(parent, 1);
    }

    /// Adds a child whose particles stay where they start, for ten seconds.
    OParticleSystem* addSubEmitter(ParticleSystemSubType type) {
        OParticleSystem* const child = makeSystem();
        child->setUseLocalSpace(false);
        child->setVelocityModuleEnabled(false);
        child->setInitialModuleLifetime(always(10));
        child->setSubEmitterModuleEnabled(true);
        child->setSubEmitterModuleSubEmitterType(type);
        parent->addChild(child);
        return child;
    }

    // Initialized before the constructor's body, which already changes its settings.
    OParticleSystem* const parent = addSystem();
};

TEST_F(SubEmittersTest, EmitWhereAParticleDies) {
    parent->setPosition(50, 20);
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    setBurst(child, 5);
    // 50 frames of 0.02 seconds are the particle's whole second, after which the child is still
    // empty. Within the next two frames the particle dies at 50 + 100 = 150, and the burst appears
    // there.
    step(50, 0.02f);
    EXPECT_EQ(child->GetParticleCount(), 0u);
    step(2, 0.02f);
    EXPECT_THAT(placesOf(child), Each(FloatNear(150, 2.1f)));
    EXPECT_EQ(child->GetParticleCount(), 5u);

    // Only the parent's particles feed the child.
    step(100);
    EXPECT_EQ(child->GetParticleCount(), 5u);
}

TEST_F(SubEmittersTest, EmitFromAParticleOnItsWay) {
    OParticleSystem* const child = addSubEmitter(subTypeBirth);
    child->setEmissionModuleRate(always(100));
    child->setStartDelay(0.25f);
    child->setLengthInSec(0.5f);
    child->setLooping(false);
    step(60, 0.02f);
    // The child emits from 0.25 to 0.75 seconds, which gives 100 * 0.5 = 50 particles between x =
    // 25 and x = 75.
    const std::vector<float> places = placesOf(child);
    EXPECT_NEAR(places.size(), 50, 2);
    EXPECT_NEAR(places.front(), 25, 3);
    EXPECT_NEAR(places.back(), 75, 3);
}

TEST_F(SubEmittersTest, BeginWithABurstAfterTheirDelay) {
    // With frames of 0.02 seconds, some of these delays end between two frames.
    for (const float delay : {0.0f, 0.02f, 0.2f, 0.25f, 0.3f, 0.5f}) {
        OParticleSystem* const child = addSubEmitter(subTypeBirth);
        child->setStartDelay(delay);
        setBurst(child, 5);
        // Each round needs a new particle of the parent, as the 1.2 seconds of a round outlast the
        // previous one.
        parent->Play();
        step(60, 0.02f);
        EXPECT_EQ(child->GetParticleCount(), 5u) << delay;
        EXPECT_THAT(placesOf(child), Each(FloatNear(delay * 100, 2.1f))) << delay;
        // The child has to go before the next round, or it would emit again beside the next child
        // and take one of the places at the particle.
        child->removeFromParent();
    }
}

TEST_F(SubEmittersTest, LoopWhileTheParticleLives) {
    OParticleSystem* const child = addSubEmitter(subTypeBirth);
    child->setEmissionModuleRate(always(100));
    child->setLengthInSec(0.1f);
    step(60, 0.02f);
    // A single cycle would give only 100 * 0.1 = 10 particles; repeated for the particle's whole
    // second, it gives 100.
    EXPECT_NEAR(child->GetParticleCount(), 100, 2);
}

TEST_F(SubEmittersTest, EmitFromTheParentsPlaceInTheirOwnSpaceToo) {
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    child->setUseLocalSpace(true);
    child->setPositionX(30);
    setBurst(child, 1);
    step(60, 0.02f);
    // The particle dies at 100, which is 100 - 30 = 70 as seen from the child's node.
    EXPECT_THAT(placesOf(child), ElementsAre(FloatNear(70, 2.1f)));
}

TEST_F(SubEmittersTest, InheritWhatTheySay) {
    MinMaxGradientData red;
    red.maxColor = {255, 0, 0, 255};
    parent->setInitialModuleColor(red);
    parent->setInitialModuleSize(always(3));
    parent->setInitialModuleRotation(always(30));
    parent->setSizeModuleEnabled(true);
    parent->setSizeModuleCurve(always(2));
    OParticleSystem* const heir = addSubEmitter(subTypeDeath);
    heir->setSubEmitterModuleInheritColor(true);
    heir->setSubEmitterModuleInheritSize(true);
    heir->setSubEmitterModuleInheritRotation(true);
    OParticleSystem* const other = addSubEmitter(subTypeDeath);
    for (OParticleSystem* const child : {heir, other}) {
        child->setInitialModuleSize(always(10));
        child->setInitialModuleRotation(always(5));
        setBurst(child, 1);
    }
    step(60, 0.02f);
    EXPECT_THAT(heir->GetParticles().color, ElementsAre(Color4B{255, 0, 0, 255}));
    // The inherited size is a factor and includes the parent's size module: 10 * 3 * 2 = 60. The
    // rotation is added instead: 5 + 30 = 35.
    EXPECT_THAT(heir->GetParticles().size, ElementsAre(60));
    EXPECT_THAT(heir->GetParticles().rotation, ElementsAre(35));
    EXPECT_THAT(other->GetParticles().color, ElementsAre(Color4B{255, 255, 255, 255}));
    EXPECT_THAT(other->GetParticles().size, ElementsAre(10));
    EXPECT_THAT(other->GetParticles().rotation, ElementsAre(5));
}

TEST_F(SubEmittersTest, InheritNoSizeFromAParentWithoutScale) {
    parent->setRendererScale(0);
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    child->setSubEmitterModuleInheritSize(true);
    setBurst(child, 1);
    step(70);
    // The particle is still emitted, with a size of exactly 0. This rules out NaN as well, since
    // NaN equals nothing.
    EXPECT_THAT(child->GetParticles().size, ElementsAre(0));
}

TEST_F(SubEmittersTest, InheritNoLifeFromTheDead) {
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    child->setSubEmitterModuleInheritLifetime(true);
    setBurst(child, 5);
    // Looks after each frame, as particles without a lifetime might otherwise appear and vanish
    // unnoticed.
    while (parent->IsPlaying()) {
        step();
        ASSERT_EQ(child->GetParticleCount(), 0u);
    }
}

TEST_F(SubEmittersTest, MayHaveBegunAsOrdinarySystems) {
    OParticleSystem* const child = makeSystem();
    child->setStartDelay(0.5f);
    child->setInitialModuleLifetime(always(10));
    child->setEmissionModuleRate(always(100));
    // The child joins the parent while it is still an ordinary system with a delay of its own.
    // Only then does it become a sub-emitter, so it must take its delay from the particle's life
    // from now on.
    parent->addChild(child);
    child->setSubEmitterModuleEnabled(true);
    step(40, 0.02f);
    // The first particle has started at 50 and has moved on for 0.3 seconds.
    EXPECT_NEAR(placesOf(child).back(), 80, 5);
}

TEST_F(SubEmittersTest, NeverPlayByThemselves) {
    parent->Stop();
    parent->Clear();
    OParticleSystem* const child = addSubEmitter(subTypeBirth);
    child->setEmissionModuleRate(always(100));
    // Even when it is told to start like a loaded system, a sub-emitter needs a particle of the
    // parent, and there is none.
    child->AwakeFromLoad();
    step(10);
    EXPECT_EQ(child->GetParticleCount(), 0u);
}

TEST_F(SubEmittersTest, EmitNothingAtOtherEvents) {
    OParticleSystem* const atCollisions = addSubEmitter(subTypeCollision);
    OParticleSystem* const never = addSubEmitter(static_cast<ParticleSystemSubType>(7));
    for (OParticleSystem* const child : {atCollisions, never})
        child->setEmissionModuleRate(always(100));
    step(100);
    EXPECT_EQ(atCollisions->GetParticleCount() + never->GetParticleCount(), 0u);
}

TEST_F(SubEmittersTest, EmitOnlyWhileTheyAreVisible) {
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    setBurst(child, 1);
    child->setVisible(false);
    step(60, 0.02f);
    EXPECT_EQ(child->GetParticleCount(), 0u);
}

TEST_F(SubEmittersTest, OnlyTwoEmitFromTheSameParticle) {
    OParticleSystem* children[3];
    // The reference stores each new child in the array. The order in which they are added decides
    // which two of them emit.
    for (OParticleSystem*& child : children) {
        child = addSubEmitter(subTypeBirth);
        child->setEmissionModuleRate(always(100));
    }
    step(10);
    EXPECT_GT(children[0]->GetParticleCount(), 0u);
    EXPECT_GT(children[1]->GetParticleCount(), 0u);
    EXPECT_EQ(children[2]->GetParticleCount(), 0u);
}

TEST_F(SubEmittersTest, FirstEmitAtTheParentsPresentPlace) {
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    child->setUseLocalSpace(true);
    child->setPlayOnAwake(false);
    child->setInitialModuleSpeed(always(100));
    child->setShapeModuleEnabled(true);
    child->setShapeModuleType(ShapeModule::circle);
    child->setShapeModuleRadius(0);
    setBurst(child, 1);
    step(10);
    // The parent moves before the child has emitted for the first time. In the child's space the
    // particle still dies near (100, 0); a transform from before the move would place it about
    // 1000 units away.
    parent->setPosition(1000, 1000);
    step(60, 0.02f);
    const engine::Vec3 start = child->GetParticles().position[0];
    // The tolerance leaves room for the flight since the start, which goes in a random direction
    // on the circle.
    EXPECT_NEAR(start.x, 100, 50);
    EXPECT_NEAR(start.y, 0, 50);
    EXPECT_GT(child->GetParticles().velocity[0].length(), 99);
}

TEST_F(SubEmittersTest, GoOnInTheParticlesDirectionInAFlippedNodeToo) {
    parent->setScaleX(-1);
    for (const bool local : {true, false}) {
        OParticleSystem* const child = addSubEmitter(subTypeDeath);
        child->setUseLocalSpace(local);
        child->setInitialModuleSpeed(always(100));
        setBurst(child, 1);
    }
    // In the flipped node the particle flies to the left and dies at -100 after one second. The
    // child's particle takes over its direction and covers another 100 units in the remaining
    // second.
    step(100, 0.02f);
    for (engine::Node* const node : parent->getChildren()) {
        auto* const child = static_cast<OParticleSystem*>(node);
        engine::Vec3 position = child->GetParticles().position[0];
        // Positions in the node's space have to be brought into the world before both children can
        // be compared.
        if (child->getUseLocalSpace())
            position = child->GetState().localToWorld.transformPoint(position);
        EXPECT_NEAR(position.x, -200, 5);
    }
}

TEST_F(SubEmittersTest, HaveALimitedNumberOfParticles) {
    // With no lifetime, the parent's particles die at once, and each death starts 5000 particles.
    // Their number has to stop exactly at the maximum.
    parent->setInitialModuleLifetime(always(0));
    parent->setEmissionModuleRate(always(60));
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    child->setInitialModuleMaxNumParticles(engine::ParticleEmitter::maxParticles);
    setBurst(child, 5000);
    step(10);
    EXPECT_EQ(child->GetParticleCount(), static_cast<size_t>(engine::ParticleEmitter::maxParticles));
}

TEST_F(SubEmittersTest, MayDisappearAtAnyTime) {
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    setBurst(child, 1);
    step(5);
    // Frames without time surround the removal, so that the parent updates both before and after
    // it while its particle is still flying. Afterwards only the parent is examined, as the child
    // may no longer exist.
    step(1, 0);
    child->removeFromParent();
    step(1, 0);
    step(100);
    EXPECT_EQ(parent->GetParticleCount(), 0u);
}

TEST_F(SubEmittersTest, FeedOthers) {
    OParticleSystem* const child = addSubEmitter(subTypeDeath);
    child->setInitialModuleLifetime(always(0.1f));
    setBurst(child, 2);
    OParticleSystem* const grandchild = addSubEmitter(subTypeDeath);
    // The helper has made it a child of the parent, but it shall emit from the child's particles.
    grandchild->removeFromParent();
    child->addChild(grandchild);
    setBurst(grandchild, 3);
    step(70, 0.02f);
    EXPECT_EQ(child->GetParticleCount(), 0u);
    // The child's 2 particles die after 0.1 seconds, and each of them starts 3: 2 * 3 = 6. The 1.4
    // seconds leave time for both deaths in a row.
    EXPECT_EQ(grandchild->GetParticleCount(), 6u);
}

}  // namespace
}  // namespace OPX
