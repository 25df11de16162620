// Any bytes as a material file, with which a sprite is then drawn. "a" and "b" are shaders.

#include <stdlib.h>

#include <string>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine_ext/sprite/CustomMaterial.h"

using namespace engine;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    char folder[] = "/tmp/brisvale-material-fuzz-XXXXXX";
    if (!::mkdtemp(folder))
        abort();
    setLogSink([](int, const char*, const char*) {});
    FileUtils::getInstance()->setSearchPaths({folder});
    for (const char* shader : {"/a", "/b"})
        FileUtils::getInstance()->writeStringToFile("void main() {}", std::string(folder) + shader);
    Director::getInstance()->setView(View::create({64, 64}));
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    static const std::string file = FileUtils::getInstance()->getSearchPaths().front() + "material";
    FileUtils::getInstance()->writeStringToFile({reinterpret_cast<const char*>(bytes), length}, file);
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(nullptr, 16, 16, {16, 16});
    Sprite* const sprite = Sprite::create();
    sprite->setCustomMaterial(CustomMaterial::createWithFilename("material"));
    sprite->setMaterialEnable(true);
    sprite->setSpriteFrame(SpriteFrame::createWithTexture(texture.get(), {{0, 0}, {8, 8}}));
    sprite->visit(Director::getInstance()->getRenderer(), Mat4::identity, 0);
    Director::getInstance()->getRenderer()->render();
    ReleasePool::instance().drain();
    return 0;
}
