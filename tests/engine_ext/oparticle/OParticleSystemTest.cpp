/*
 * Runs complete particle systems in a scene and checks how many particles they hold and where
 * these are. A typical test configures a system, advances the scene with step() and then reads the
 * count, the places or the particle data. Unless a test changes it, a particle lives for one
 * second and moves 100 units per second along x, and many expected numbers follow from that. A
 * burst appears at the end of a step, so its particles start moving in the next one. Loops remove
 * their system before they add another, and the last tests use a small tree of systems to see
 * which of them share controls.
 */
#include <cmath>
#include <map>

#include "tests/engine_ext/oparticle/ParticleSystemTest.h"

namespace OPX {
namespace {

using engine::Vec3;
using testing::Each;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

class OParticleSystemTest : public ParticleSystemTest {};

// ---- Time

TEST_F(OParticleSystemTest, StartsAndEndsParticles) {
    OParticleSystem* const system = addSystem();
    system->setEmissionModuleRate(always(10));
    step(30);
    EXPECT_NEAR(system->GetParticleCount(), 5, 1);
    step(120);
    // After a second, births and deaths balance: ten particles a second that live one second each
    // make ten.
    EXPECT_NEAR(system->GetParticleCount(), 10, 1);
}

// A rate of 100 gives a birth every 0.01 seconds, in which a particle moves one unit. A frame of
// 0.2 seconds has to start twenty particles, so they must be placed as if born at different
// moments within it.
TEST_F(OParticleSystemTest, SpacesParticlesEvenlyHoweverLongTheFrames) {
    for (const float frame : {0.005f, 0.02f, 0.06f, 0.2f}) {
        OParticleSystem* const system = addSystem();
        system->setEmissionModuleRate(always(100));
        step(static_cast<int>(std::lround(0.6f / frame)), frame);
        const std::vector<float> places = placesOf(system);
        ASSERT_GE(places.size(), 55u) << frame;
        for (size_t i = 1; i < places.size(); i++)
            EXPECT_NEAR(places[i] - places[i - 1], 1, 0.01f) << frame;
        system->removeFromParent();
    }
}

TEST_F(OParticleSystemTest, SomeParticlesDieInTheStepOfTheirBirth) {
    OParticleSystem* const system = addSystem();
    system->setInitialModuleLifetime(always(0.01f));
    system->setEmissionModuleRate(always(1000));
    setBurst(system, 5);
    // Twenty particles are born during the step, and the ten from its first half are already older
    // than 0.01 seconds. The burst adds five more.
    step(1, 0.02f);
    // The burst comes at the end of the step, and half of the others were born early in it.
    EXPECT_NEAR(system->GetParticleCount(), 15, 1);
    // The oldest survivor has lived for almost 0.01 seconds, which at 100 units per second is one
    // unit.
    EXPECT_NEAR(placesOf(system).back(), 1, 0.1f);
}

TEST_F(OParticleSystemTest, ItsSpeedScalesTime) {
    struct {
        float speed;
        float place;
    } const cases[] = {{1, 20}, {2, 40}, {0.5f, 10}, {0, 0}, {-1, 0}};
    for (const auto& [speed, place] : cases) {
        OParticleSystem* const system = addSystem();
        setBurst(system, 1);
        // The burst is released at normal speed first, so that even a system with speed 0 has a
        // particle to look at.
        step(1, 0.02f);
        system->setSpeed(speed);
        step(10, 0.02f);
        // Ten steps make 0.2 seconds, hence 20 units at speed 1. A negative speed holds the
        // particle still and does not run it backwards.
        EXPECT_THAT(placesOf(system), ElementsAre(FloatNear(place, 0.01f))) << speed;
        system->removeFromParent();
    }
}

TEST_F(OParticleSystemTest, WaitsForItsStartDelay) {
    OParticleSystem* const system = addSystem();
    system->setStartDelay(1);
    system->AwakeFromLoad();
    setBurst(system, 1);
    // These steps add up to 0.98 seconds, just short of the delay; the next twelve lead to 1.22.
    step(49, 0.02f);
    EXPECT_EQ(system->GetParticleCount(), 0u);
    step(12, 0.02f);
    // The tolerance leaves room for one step of 0.02 seconds, in which the particle covers 2
    // units.
    EXPECT_THAT(placesOf(system), ElementsAre(FloatNear(20, 2.1f)));

    // A prewarmed system does not wait again.
    system->setPrewarm(true);
    system->Play();
    step(1, 0.02f);
    // The first particle is still alive, and the second one shows that the burst came at once.
    EXPECT_EQ(system->GetParticleCount(), 2u);
}

TEST_F(OParticleSystemTest, PlaysOneCycleOrLoops) {
    for (const bool looping : {false, true}) {
        OParticleSystem* const system = addSystem();
        system->setLooping(looping);
        system->setLengthInSec(0.51f);
        system->setInitialModuleLifetime(always(0.4f));
        setBurst(system, 3);
        step(10);
        EXPECT_EQ(system->GetParticleCount(), 3u);
        // By now about 0.58 seconds have passed. The first burst is dead after 0.4, and the cycle
        // of 0.51 has ended, so a looping system has released its second burst.
        step(25);
        EXPECT_EQ(system->GetParticleCount(), looping ? 3u : 0u);
        EXPECT_EQ(system->IsPlaying(), looping);
        EXPECT_EQ(system->GetState().numLoops, looping ? 1u : 0u);
        system->removeFromParent();
    }
}

TEST_F(OParticleSystemTest, NeverExceedsItsMaximum) {
    OParticleSystem* const system = addSystem();
    system->setInitialModuleMaxNumParticles(10);
    setBurst(system, 8);
    step();
    system->Play();
    step();
    // Playing again repeats the burst, but of its eight particles only two still fit.
    EXPECT_EQ(system->GetParticleCount(), 10u);
    system->setInitialModuleMaxNumParticles(-5);
    system->Play();
    step();
    // After a negative maximum the count stays as it was: living particles are kept and no new
    // ones join them.
    EXPECT_EQ(system->GetParticleCount(), 10u);
}

TEST_F(OParticleSystemTest, RepeatsItselfForTheSameSeed) {
    const auto play = [this](uint32_t seed) {
        OParticleSystem* const system = makeSystem();
        // Seed and shape are set before the system joins the scene, where it may start to play.
        system->setRandomSeed(seed);
        system->setShapeModuleEnabled(true);
        system->setEmissionModuleRate(always(50));
        scene->addChild(system);
        step(30);
        const std::vector<float> places = placesOf(system);
        system->removeFromParent();
        return places;
    };
    EXPECT_EQ(play(7), play(7));
    EXPECT_NE(play(7), play(8));
    // Seed 0 does not stand for a fixed sequence: two runs with it differ.
    EXPECT_NE(play(0), play(0));
}

// ---- Space

TEST_F(OParticleSystemTest, ParticlesMoveWithTheNodeOrStayInTheWorld) {
    for (const bool local : {true, false}) {
        OParticleSystem* const system = addSystem();
        system->setUseLocalSpace(local);
        // Without the velocity module the particle keeps its position, so a change of place can
        // come only from the node.
        system->setVelocityModuleEnabled(false);
        setBurst(system, 1);
        step();
        system->setPositionX(300);
        step();
        // Places are given in the space of the particles. The same 0 means that a local particle
        // went along to 300 and that a world particle stayed behind.
        EXPECT_THAT(placesOf(system), ElementsAre(0));
        // The quad is what the player sees.
        system->Play();
        step();
        EXPECT_THAT(placesOf(system), ElementsAre(0, local ? 0 : 300));
        system->removeFromParent();
    }
}

TEST_F(OParticleSystemTest, ItsNodeTurnsAndScalesTheMotion) {
    OParticleSystem* const system = addSystem();
    system->setUseLocalSpace(false);
    system->setScale(2);
    system->setRotation(90);
    setBurst(system, 1);
    step(2, 0.02f);
    step(5, 0.02f);
    const Vec3 position = system->GetParticles().position[0];
    EXPECT_NEAR(position.x, 0, 0.01f);
    // The clockwise turn points x downwards and the scale doubles the speed to 200. Of the seven
    // steps the first only releases the particle, which leaves 0.12 seconds and 24 units.
    EXPECT_NEAR(position.y, -24, 0.01f);
}

TEST_F(OParticleSystemTest, FlippingItsNodeFlipsTheMotion) {
    for (const bool local : {true, false}) {
        for (const auto& [x, y] : {std::pair(-1, 1), {1, -1}, {-1, -1}}) {
            OParticleSystem* const system = addSystem();
            system->setUseLocalSpace(local);
            system->setScale(static_cast<float>(x), static_cast<float>(y));
            system->setVelocityModuleYCurve(always(50));
            setBurst(system, 1);
            step(6, 0.02f);
            // World particles can be compared as they are, while local ones must first pass
            // through the node's matrix, which holds the flip.
            Vec3 position = system->GetParticles().position[0];
            if (local)
                position = system->GetState().localToWorld.transformPoint(position);
            // Five of the six steps move the particle, so 0.1 seconds at speeds of 100 and 50 give
            // 10 and 5, with the signs of the scale.
            EXPECT_NEAR(position.x, 10 * x, 0.01f) << x << " " << y;
            EXPECT_NEAR(position.y, 5 * y, 0.01f) << x << " " << y;
            system->removeFromParent();
        }
    }
}

TEST_F(OParticleSystemTest, FlippingItsParentFlipsTheStartSpeeds) {
    for (const bool local : {true, false}) {
        engine::Node* const parent = engine::Node::create();
        parent->setScaleX(-1);
        scene->addChild(parent);
        OParticleSystem* const system = makeSystem();
        parent->addChild(system);
        system->setUseLocalSpace(local);
        system->setVelocityModuleEnabled(false);
        // The particles leave along the z axis, which points to the right for the parent.
        system->setRotation3D({0, 90, 0});
        system->setInitialModuleSpeed(always(100));
        setBurst(system, 1);
        step(6, 0.02f);
        Vec3 position = system->GetParticles().position[0];
        if (local)
            position = system->GetState().localToWorld.transformPoint(position);
        // The start speed of 100 carries the particle 10 units in 0.1 seconds, and the parent's
        // mirror turns right into left.
        EXPECT_NEAR(position.x, -10, 0.01f) << local;
        parent->removeFromParent();
    }
}

TEST_F(OParticleSystemTest, NewParticlesTakeOverTheEmittersVelocity) {
    OParticleSystem* const system = addSystem();
    system->setUseLocalSpace(false);
    system->setVelocityModuleEnabled(false);
    system->setInitialModuleInheritVelocity(0.5f);
    // This step lets the system settle at its old position, from which the move is then measured.
    step();
    system->setPositionX(10);
    setBurst(system, 1);
    system->Play();
    step(1, 0.1f);
    // Ten units in a step of 0.1 seconds are 100 per second, and half of that is inherited.
    EXPECT_THAT(system->GetParticles().velocity, ElementsAre(Vec3(50, 0, 0)));
}

TEST_F(OParticleSystemTest, EmitsByDistance) {
    OParticleSystem* const system = addSystem();
    system->setUseLocalSpace(false);
    system->setEmissionModuleType(EmissionModule::overDistance);
    system->setEmissionModuleRate(always(0.1f));
    step(10);
    // Time alone releases nothing in this mode; the node has to move.
    EXPECT_EQ(system->GetParticleCount(), 0u);
    for (float x = 10; x <= 100; x += 10) {
        system->setPositionX(x);
        step();
    }
    // A tenth of a particle per unit over 100 units makes ten.
    EXPECT_NEAR(system->GetParticleCount(), 10, 1);
}

TEST_F(OParticleSystemTest, MayBeMovedWhileItRests) {
    OParticleSystem* const system = addSystem();
    system->setUseLocalSpace(false);
    system->setEmissionModuleType(EmissionModule::overDistance);
    step();
    system->PauseTree();
    system->setPositionX(1000);
    system->ResumeTree();
    step();
    // The jump of 1000 units happened while the system was paused, and it must not be taken for
    // distance travelled on the first step afterwards.
    EXPECT_EQ(system->GetParticleCount(), 0u);

    system->Stop();
    // The step lets the stopped system come to rest before it is moved, which the next line
    // confirms.
    step();
    EXPECT_FALSE(system->IsPlaying());
    system->setPositionX(2000);
    system->Play();
    step();
    EXPECT_EQ(system->GetParticleCount(), 0u);
}

TEST_F(OParticleSystemTest, ItsBoundsContainTheParticles) {
    OParticleSystem* const system = addSystem();
    // Without particles the box must still be finite, so it collapses to the origin.
    EXPECT_EQ(system->UpdateBounds().max, Vec3());
    system->setShapeModuleEnabled(true);
    system->setInitialModuleSpeed(always(50));
    system->setInitialModuleGravityModifier(10);
    system->setEmissionModuleRate(always(100));
    step(60);
    const AABB box = system->UpdateBounds();
    for (const Vec3 position : system->GetParticles().position) {
        for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
            EXPECT_GE(position.*axis, box.min.*axis);
            EXPECT_LE(position.*axis, box.max.*axis);
        }
    }
    // An enormous box would pass the checks above, so its height is limited as well.
    EXPECT_LT(box.max.y, 200);
}

// ---- Controls

TEST_F(OParticleSystemTest, PlaysOnlyWhenToldIfNotSetToPlayOnAwake) {
    OParticleSystem* const system = makeSystem();
    // This has to be set before the system enters the scene, since entering is what would start
    // it.
    system->setPlayOnAwake(false);
    setBurst(system, 1);
    scene->addChild(system);
    step(5);
    EXPECT_EQ(system->GetParticleCount(), 0u);
    system->Play();
    step(5);
    EXPECT_EQ(system->GetParticleCount(), 1u);
    system->Stop();
    system->Clear();
    EXPECT_EQ(system->GetParticleCount(), 0u);
    EXPECT_FALSE(system->IsPlaying());
}

TEST_F(OParticleSystemTest, ACulledSystemComputesTheSameParticles) {
    OParticleSystem* const culled = addSystem();
    OParticleSystem* const simulated = addSystem();
    culled->Cull();
    step(5);
    EXPECT_EQ(culled->GetParticleCount(), 0u);
    for (OParticleSystem* const system : {culled, simulated}) {
        system->setInitialModuleGravityModifier(5);
        system->setEmissionModuleRate(always(20));
        system->Play();
    }
    step(200, 0.01f);
    // A tolerance of 0.1 units is a thousandth of a second of motion, so both systems must agree
    // on the birth times too.
    EXPECT_THAT(placesOf(culled), Pointwise(FloatNear(0.1f), placesOf(simulated)));
    // After two seconds, a rate of 20 and a life of one second leave twenty particles.
    EXPECT_EQ(culled->GetParticleCount(), 20u);
}

TEST_F(OParticleSystemTest, TheParticlesOfACulledSystemKeepTheirDirections) {
    OParticleSystem* const system = addSystem();
    system->Cull();
    system->setShapeModuleEnabled(true);
    system->setInitialModuleSpeed(always(10));
    MinMaxCurveData anyTime = always(1);
    anyTime.minMaxState = MinMaxCurve::randomBetweenConstants;
    // Lifetimes are spread between 0.1 and 1 second, so that after about half a second some
    // particles are gone and others remain.
    anyTime.maxCurve.keyframes = {{0, 1}};
    anyTime.minCurve.keyframes = {{0, 0.1f}};
    system->setInitialModuleLifetime(anyTime);
    setBurst(system, 20);
    system->Play();
    step();
    std::map<uint32_t, Vec3> velocities;
    // The reference keeps showing the system's current particles, so the counts below are those
    // after the later steps.
    const ParticleSystemParticles& particles = system->GetParticles();
    for (size_t i = 0; i < particles.array_size(); i++)
        velocities[particles.randomSeed[i]] = particles.velocity[i];
    // Twenty entries prove that the seeds are distinct and can identify a particle.
    EXPECT_EQ(velocities.size(), 20u);

    step(30);
    EXPECT_GT(particles.array_size(), 0u);
    EXPECT_LT(particles.array_size(), 20u) << "some have died";
    // Indices may change as particles die, so they are matched by seed. An unknown seed would
    // yield a zero vector from the map and fail, because the start speed is 10.
    for (size_t i = 0; i < particles.array_size(); i++)
        EXPECT_EQ(particles.velocity[i], velocities[particles.randomSeed[i]]);
}

/// A system, a child, and a grandchild below a plain node.
class ParticleGroupTest : public ParticleSystemTest {
protected:
    ParticleGroupTest() {
        child->setPlayOnAwake(false);
        engine::Node* const plain = engine::Node::create();
        root->addChild(child);
        root->addChild(plain);
        plain->addChild(apart);
        for (OParticleSystem* const system : {root, child, apart}) {
            // Ten seconds outlast these tests, so a particle can disappear only because it was
            // cleared.
            system->setInitialModuleLifetime(always(10));
            setBurst(system, 1);
        }
        step();
    }

    // These initializers run before the constructor's body, so the root is already in the scene
    // when the others are attached.
    OParticleSystem* const root = addSystem();
    OParticleSystem* const child = makeSystem();
    OParticleSystem* const apart = makeSystem();
};

TEST_F(ParticleGroupTest, TimelineEventsReachTheWholeGroupFromAnyMember) {
    // The events are plain numbers from 1 to 4 in this order.
    enum { clearAndPlay = 1, clear, pause, resume };
    EXPECT_TRUE(child->getLumoraTimelineEvent());
    child->triggerLumoraTimelineEvent(clearAndPlay);
    step(2, 0.02f);
    // The single place shows that the root's old particle was cleared. The new one appears in the
    // first step and moves 2 units in the second.
    EXPECT_THAT(placesOf(root), ElementsAre(2));
    EXPECT_THAT(placesOf(child), ElementsAre(2));

    child->triggerLumoraTimelineEvent(pause);
    step(10, 0.02f);
    EXPECT_THAT(placesOf(root), ElementsAre(2));
    EXPECT_THAT(placesOf(child), ElementsAre(2));
    // The plain node between them separates this system from the group, so it runs on through the
    // pause and reaches 24.
    EXPECT_GT(placesOf(apart).at(0), 20);

    child->triggerLumoraTimelineEvent(resume);
    step(1, 0.02f);
    EXPECT_THAT(placesOf(root), ElementsAre(4));
    EXPECT_THAT(placesOf(child), ElementsAre(4));

    child->triggerLumoraTimelineEvent(clear);
    EXPECT_EQ(root->GetParticleCount() + child->GetParticleCount(), 0u);
    EXPECT_EQ(apart->GetParticleCount(), 1u);
    // An unknown number is accepted without clearing the separate system.
    child->triggerLumoraTimelineEvent(99);
    EXPECT_EQ(apart->GetParticleCount(), 1u);
}

TEST_F(ParticleGroupTest, AStoppedGroupPlaysUntilItsParticlesAreGone) {
    child->PlayTree();
    step();
    root->StopTree();
    step(10);
    // Stopping ends emission but not the particles: with one still alive, the child counts as
    // playing.
    EXPECT_TRUE(child->IsPlaying());
    EXPECT_EQ(child->GetParticleCount(), 1u);
    root->ClearTree();
    // Clearing removes the last particles, so the stopped systems end at once, without another
    // step.
    EXPECT_FALSE(root->IsPlaying());
    EXPECT_FALSE(child->IsPlaying());
    EXPECT_TRUE(apart->IsPlaying());
}

}  // namespace
}  // namespace OPX
