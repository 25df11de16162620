#pragma once

#include <string>

#include "engine/base/EngineConfig.h"
#include "lumora/binary/BinAnimationManager.h"
#include "lumora/binary/BinNodeLoaderLibrary.h"
#include "lumora/binary/BinReader.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {

/// Writes binary scenes and reads them back.
class BinSceneTest : public SceneTest {
protected:
    /// Reads the file `name` with a new reader.
    engine::Node* readBinary(const std::string& name, engine::RefCounted* owner = nullptr) {
        binaryReader = BinReader::create(types.get());
        return binaryReader->readNodeGraphFromFile(name.c_str(), owner);
    }
    /// Saves the scene under a new name and reads it.
    engine::Node* readBinary(const SceneBuilder& builder, engine::RefCounted* owner = nullptr) {
        const std::string name = "scene" + std::to_string(++sceneCount_) + ".ccbi";
        save(name, builder);
        return readBinary(name, owner);
    }

    BinAnimationManager& player() {
        return dynamic_cast<BinAnimationManager&>(*binaryReader->getAnimationManager());
    }

    const engine::RefPtr<NodeLoaderLibrary> types = BinNodeLoaderLibrary::newDefaultNodeLoaderLibrary();
    engine::RefPtr<BinReader> binaryReader;

private:
    int sceneCount_ = 0;
};

}  // namespace lumora
