/*
 * Saves described scenes as files and reads them through the real scene reader. Delegates and
 * extra node types must be set before read(), which hands them to a new reader each time.
 */
#include "tests/tools/SceneFiles.h"

#include "lumora/reader/LumoraProtobufCache.h"

using namespace lumora;

SceneFiles::SceneFiles(const TestAssets& folder)
    : library(NodeLoaderLibrary::newDefaultNodeLoaderLibrary()), folder_(folder) {}

SceneFiles::~SceneFiles() {
    // The reader is let go before the cache of parsed files is emptied.
    reader = nullptr;
    LumoraProtobufCache::getInstance()->removeAllLumoraInfo();
}

void SceneFiles::save(const std::string& name, const SceneBuilder& scene) const {
    folder_.write(name, name.ends_with(".ccbi") ? scene.ccbiBytes() : scene.bytes());
}

engine::Node* SceneFiles::read(const std::string& name, engine::RefCounted* owner) {
    reader = engine::adopt(new ORVReader(library.get(), assigner, resolver, listener));
    return reader->readNodeGraphFromFile(name.c_str(), owner);
}

engine::Node* SceneFiles::read(const SceneBuilder& scene, engine::RefCounted* owner) {
    // The counter gives "scene1.lumora", then "scene2.lumora", so a cached earlier scene is not
    // read instead.
    const std::string name = "scene" + std::to_string(++unnamedScenes_) + ".lumora";
    save(name, scene);
    return read(name, owner);
}
