// Loads the input as a material file and draws a sprite with it. It may refer to the shaders "a" and "b".

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine_ext/sprite/CustomMaterial.h"
#include "tests/tools/TemporaryFolder.h"

using namespace engine;

// Constructed before LLVMFuzzerInitialize() runs. Its path becomes the only search path, so the
// shaders and the material are found by bare names.
static const TemporaryFolder folder;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    setLogSink([](int, const char*, const char*) {});
    FileUtils::getInstance()->setSearchPaths({folder.path()});
    for (const char* shader : {"a", "b"})
        folder.write(shader, "void main() {}");
    Director::getInstance()->setView(View::create({64, 64}));
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    folder.write("material", {reinterpret_cast<const char*>(bytes), length});
    const RefPtr<Texture> texture = adopt(new Texture());
    // The texture has a size but no pixels. The sprite's frame covers 8 by 8 of its 16 by 16, so
    // texture coordinates differ from those of a full texture.
    texture->initWithData(nullptr, 16, 16, {16, 16});
    Sprite* const sprite = Sprite::create();
    sprite->setCustomMaterial(CustomMaterial::createWithFilename("material"));
    sprite->setMaterialEnable(true);
    sprite->setSpriteFrame(SpriteFrame::createWithTexture(texture.get(), {{0, 0}, {8, 8}}));
    sprite->visit(Director::getInstance()->getRenderer(), Mat4::identity, 0);
    Director::getInstance()->getRenderer()->render();
    // The sprite is known here only by a raw pointer, so the pool must not be drained before the
    // last use of it.
    ReleasePool::instance().drain();
    return 0;
}
