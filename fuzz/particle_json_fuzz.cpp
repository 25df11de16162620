// Loads the input as a JSON particle description, then updates and draws the particle system.

#include "Classes/effects/particles/PyrelParticleSystemQuad.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/ReleasePool.h"
#include "engine/render/Renderer.h"
#include "engine/texture/Image.h"
#include "engine/texture/TextureCache.h"

using namespace engine;

namespace {

// Provides the picture "dot.png" that the seeds name.
bool setUp() {
    constexpr uint8_t pixel[4] = {255, 255, 255, 255};
    const RefPtr<Image> image = adopt(new Image());
    // A single white pixel is enough, because only the lookup by name matters.
    image->initWithRawData(pixel, 1, 1, true);
    Director::getInstance()->setView(View::create({64, 64}));
    return Director::getInstance()->getTextureCache()->addImage(image.get(), "dot.png") != nullptr;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    // Runs once per process. The texture cache is not emptied between inputs, so the picture stays
    // available to later ones.
    static const bool isSetUp = setUp();
    if (!isSetUp)
        std::abort();

    Renderer* const renderer = Director::getInstance()->getRenderer();
    // A rejected description gives null and is skipped. The system is held by a raw pointer, so it
    // may be used only until the pool is drained.
    if (auto* const system = PyrelParticleSystemQuad::createWithJsonString({bytes, bytes + length})) {
        system->autoUpdateTexture();
        for (const float dt : {0.0f, 0.016f, 0.5f}) {
            system->update(dt);
            // Moves the emitter between updates, to 0, 1.6 and then 50.
            system->setPositionX(dt * 100);
        }
        system->visit(renderer, Mat4::identity, 0);
        renderer->render();
        // One more than the current total makes the system grow after it has run, before a short
        // and a very long update.
        system->setTotalParticles(system->getTotalParticles() + 1);
        system->update(0.1f);
        system->update(1000);
    }
    ReleasePool::instance().drain();
    return 0;
}
