#pragma once

#include <string>
#include <vector>

#include "engine/base/Log.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/reader/LumoraProtobufCache.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/tools/SceneBuilder.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/PictureFolder.h"

namespace lumora {

/// Writes scene files and reads them with the built-in node types.
class SceneTest : public engine::EngineTest {
protected:
    SceneTest() {
        lines().clear();
        previousSink_ =
            engine::setLogSink([](int, const char*, const char* line) { lines().push_back(line); });
    }
    ~SceneTest() override {
        engine::setLogSink(previousSink_);
        LumoraProtobufCache::getInstance()->removeAllLumoraInfo();
    }

    void save(const std::string& name, const SceneBuilder& scene) { folder.write(name, scene.bytes()); }

    /// The reader stays, for what a test wants to ask it afterwards.
    engine::Node* read(const std::string& name, engine::RefCounted* owner = nullptr) {
        reader = engine::adopt(new ORVReader(library.get(), assigner, resolver, listener));
        return reader->readNodeGraphFromFile(name.c_str(), owner);
    }
    /// Reads a scene as long as it stands in no other file.
    engine::Node* read(const SceneBuilder& scene, engine::RefCounted* owner = nullptr) {
        const std::string name = "scene" + std::to_string(++scenes_) + ".lumora";
        save(name, scene);
        return read(name, owner);
    }

    static std::string logText() {
        std::string text;
        for (const std::string& line : lines())
            text += line + "\n";
        return text;
    }

    engine::PictureFolder folder;
    engine::RefPtr<NodeLoaderLibrary> library = NodeLoaderLibrary::newDefaultNodeLoaderLibrary();
    engine::RefPtr<ORVReader> reader;
    ORVMemberVariableAssigner* assigner = nullptr;
    ORVSelectorResolver* resolver = nullptr;
    NodeLoaderListener* listener = nullptr;

private:
    static std::vector<std::string>& lines() {
        static std::vector<std::string> lines;
        return lines;
    }

    engine::LogSink previousSink_ = nullptr;
    int scenes_ = 0;
};

}  // namespace lumora
