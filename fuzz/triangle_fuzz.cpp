// Loads the input as the triangle file of a TiledPolygonSprite and draws the sprite.

#include <string>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/base/ReleasePool.h"
#include "engine/render/Renderer.h"
#include "engine/texture/SpriteFrame.h"
#include "engine_ext/sprite/TiledPolygonSprite.h"
#include "tests/tools/TemporaryFolder.h"

using namespace engine;

// The fuzzer calls this once, before the first input, so the log is silent and the view is in
// place for all of them.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
    setLogSink([](int, const char*, const char*) {});
    Director::getInstance()->setView(View::create({64, 64}));
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    static const TemporaryFolder folder;
    // The sprite takes a path, so the input has to go through a file.
    const std::string file = folder.write("input", {reinterpret_cast<const char*>(bytes), length});
    // adopt() takes over the reference that new created, so the texture goes when this call ends.
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(nullptr, 16, 16, {16, 16});
    TiledPolygonSprite* const sprite = TiledPolygonSprite::create();
    // The frame covers an 8 by 8 corner of the 16 by 16 texture, so the sprite's area and the
    // texture's differ. It is set before the triangles are loaded.
    sprite->setSpriteFrame(SpriteFrame::createWithTexture(texture.get(), {{0, 0}, {8, 8}}));
    sprite->setPbvertsFile(file);
    sprite->visit(Director::getInstance()->getRenderer(), Mat4::identity, 0);
    Director::getInstance()->getRenderer()->render();
    // Frees the pooled objects of this input, as no main loop does it here.
    ReleasePool::instance().drain();
    return 0;
}
