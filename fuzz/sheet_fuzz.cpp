// Loads the input as a sprite sheet and draws each of its frames.

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"

using namespace engine;

namespace {

void drawFrame(SpriteFrame* frame) {
    Renderer* renderer = Director::getInstance()->getRenderer();
    for (const RefPtr<Node>& node : {RefPtr<Node>(Sprite::createWithSpriteFrame(frame)),
                                     RefPtr<Node>(Scale9Sprite::createWithSpriteFrame(frame))}) {
        node->visit(renderer, Mat4::identity, 0);
        renderer->render();
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    static const RefPtr<Texture> texture = [] {
        Director::getInstance()->setView(View::create({64, 64}));
        const RefPtr<Texture> made = adopt(new Texture());
        made->initWithData(nullptr, 16, 16, {16, 16});
        return made;
    }();

    const ValueMap sheet =
        FileUtils::getInstance()->getValueMapFromData(reinterpret_cast<const char*>(bytes), length);
    SpriteFrameCache* cache = SpriteFrameCache::getInstance();
    cache->addSpriteFramesWithDictionary(sheet, texture.get(), "sheet");
    if (const auto frames = sheet.find("frames"); frames != sheet.end()) {
        for (const auto& [name, description] : frames->second.asValueMap())
            drawFrame(cache->getSpriteFrameByName(name));
    }
    cache->removeSpriteFramesFromFile("sheet");
    ReleasePool::instance().drain();
    return 0;
}
