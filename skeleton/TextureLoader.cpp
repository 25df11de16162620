/*
 * Passes texture requests on to the director's texture cache, through one loader without state
 * that is created at the first call and then shared.
 */
#include "skeleton/TextureLoader.h"

#include "engine/app/Director.h"
#include "engine/texture/TextureCache.h"

namespace skeleton {

namespace {

class CacheTextureLoader : public TextureLoader {
public:
    engine::Texture* load(const std::string& path) override {
        return engine::Director::getInstance()->getTextureCache()->addImage(path);
    }
};

}  // namespace

TextureLoader& TextureLoader::fromCache() {
    static CacheTextureLoader loader;
    return loader;
}

}  // namespace skeleton
