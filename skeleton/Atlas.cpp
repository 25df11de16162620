#include "skeleton/Atlas.h"

#include <sstream>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "skeleton/TextureLoader.h"

namespace skeleton {

namespace {

bool readSize(std::istream& line, engine::Size* size) {
    return line >> size->width >> size->height && size->width > 0 && size->height > 0;
}

// Names run to the end of the line, spaces included.
bool readName(std::istream& line, std::string* name) {
    return static_cast<bool>(std::getline(line >> std::ws, *name));
}

}  // namespace

Atlas* Atlas::create(const std::string& file, TextureLoader& loader) {
    return engine::create<Atlas>(file, loader);
}

Atlas* Atlas::create(const std::string& file) {
    return create(file, TextureLoader::fromCache());
}

bool Atlas::init(const std::string& file, TextureLoader& loader) {
    return initWithText(engine::FileUtils::getInstance()->getStringFromFile(file), file, loader);
}

bool Atlas::initWithText(std::string_view text, const std::string& file, TextureLoader& loader) {
    pages_.clear();
    regions_.clear();
    places_.clear();
    std::istringstream lines{std::string(text)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.ends_with('\r'))
            line.pop_back();
        if (!readLine(line)) {
            engine::log("Atlas %s: line %d cannot be understood", file.c_str(), number);
            return false;
        }
    }
    if (pages_.empty()) {
        engine::log("Atlas %s: missing or without pages", file.c_str());
        return false;
    }
    for (AtlasPage& page : pages_) {
        page.texture =
            loader.load(engine::FileUtils::getInstance()->fullPathFromRelativeFile(page.name, file));
    }
    return true;
}

bool Atlas::readLine(std::string_view text) {
    std::istringstream line{std::string(text)};
    std::string kind;
    if (!(line >> kind) || kind.starts_with('#'))
        return true;
    if (kind == "page") {
        AtlasPage& page = pages_.emplace_back();
        return readSize(line, &page.size) && readName(line, &page.name);
    }
    if (pages_.empty())
        return false;
    if (kind == "region") {
        AtlasRegion& region = regions_.emplace_back();
        region.page = pages_.size() - 1;
        engine::Size size;
        if (!(line >> region.x >> region.y) || !readSize(line, &size) || !readName(line, &region.name))
            return false;
        region.width = size.width;
        region.height = size.height;
        region.originalSize = size;
        places_.try_emplace(region.name, regions_.size() - 1);
        return true;
    }
    if (regions_.empty())
        return false;
    AtlasRegion& region = regions_.back();
    if (kind == "rotated") {
        region.rotated = true;
        region.originalSize = region.getTrimmedSize();
        return true;
    }
    if (kind == "trimmed")
        return line >> region.offset.x >> region.offset.y && readSize(line, &region.originalSize);
    return false;
}

const AtlasRegion* Atlas::findRegion(std::string_view name) const {
    const auto found = places_.find(name);
    return found == places_.end() ? nullptr : &regions_[found->second];
}

void Atlas::createSpriteFrame() const {
    for (const AtlasRegion& region : regions_) {
        const engine::Rect rect({region.x, region.y}, region.getTrimmedSize());
        if (engine::Texture* const texture = getPageOf(region).texture.get()) {
            engine::SpriteFrameCache::getInstance()->addSpriteFrame(
                engine::SpriteFrame::createWithTexture(texture, rect, region.rotated, region.offset,
                                                       region.originalSize),
                region.name + ".png");
        }
    }
}

}  // namespace skeleton
