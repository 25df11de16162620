/*
 * Proves that particle systems which have warmed up play without allocating memory. The replaced
 * operators count what passes through them, and the test compares the counter over a stretch of
 * frames. Allocation and release are replaced together, since memory from malloc has to go back
 * through free.
 */
#include <cstdlib>
#include <new>

#include "engine/texture/Texture.h"
#include "tests/engine_ext/oparticle/ParticleSystemTest.h"

namespace {

int allocations = 0;

}  // namespace

// These replace the operators of the whole test program.
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    allocations++;
    return std::malloc(size);
}
// Passes through the nothrow form, so an allocation is counted once whichever of the two is
// called.
void* operator new(size_t size) {
    if (void* const memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace OPX {
namespace {

class ParticleMemoryTest : public ParticleSystemTest {};

TEST_F(ParticleMemoryTest, PlayingAllocatesNothing) {
    const engine::RefPtr<engine::Texture> texture = engine::adopt(new engine::Texture());
    OParticleSystem* const parent = addSystem();
    OParticleSystem* const trail = makeSystem();
    OParticleSystem* const blast = makeSystem();
    blast->setSubEmitterModuleSubEmitterType(subTypeDeath);
    for (OParticleSystem* const system : {parent, trail, blast}) {
        system->setTexture(texture.get());
        system->setEmissionModuleRate(always(10));
        setBurst(system, 3);
        system->setColorModuleEnabled(true);
        system->setSizeModuleEnabled(true);
        system->setRotationModuleEnabled(true);
        system->setForceModuleEnabled(true);
        system->setUVModuleEnabled(true);
        system->setRendererSortMode(SortYoungestFirst);
        if (system != parent) {
            system->setSubEmitterModuleEnabled(true);
            system->setSubEmitterModuleInheritColor(true);
            parent->addChild(system);
        }
    }
    // The first frames may allocate while the arrays grow to the sizes they need. The counter
    // restarts only after that.
    step(600);
    allocations = 0;
    step(600);
    // Particles of the system that emits at deaths show that the whole chain was at work, so that
    // the zero below does not come from idleness.
    EXPECT_GT(blast->GetParticleCount(), 0u);
    EXPECT_EQ(allocations, 0);
}

}  // namespace
}  // namespace OPX
