// Loads the input as a particle property list, then updates and draws the particle system.

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/render/Renderer.h"
#include "engine/texture/TextureCache.h"

using namespace engine;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    Director* const director = Director::getInstance();
    if (!director->getView())
        director->setView(View::create({64, 64}));

    const ValueMap list =
        FileUtils::getInstance()->getValueMapFromData(reinterpret_cast<const char*>(bytes), length);
    if (const RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::create(list)) {
        // The steps go from no time at all, over a usual frame, to one far longer than a particle
        // is likely to live.
        for (const float dt : {0.0f, 0.016f, 0.5f, 1000.0f}) {
            system->update(dt);
            system->visit(director->getRenderer(), Mat4::identity, 0);
            director->getRenderer()->render();
        }
        // Changes the capacity of a system that has already run, then updates it once more with
        // the new size.
        system->setTotalParticles(system->getTotalParticles() * 2);
        system->update(0.1f);
    }
    // Textures that one input loaded must not be found by the next, or a failure would depend on
    // the inputs before it. The system has been released by now.
    director->getTextureCache()->removeAllTextures();
    ReleasePool::instance().drain();
    return 0;
}
