/*
 * Lets a scene test save scenes by name and read them back, by name or straight from a builder,
 * with all reads going through one SceneFiles.
 */
#pragma once

#include <string>

#include "lumora/timeline/ORVAnimationManager.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/SceneFiles.h"

namespace lumora {

/// An EngineTest with SceneFiles, their TestAssets and a LogCapture, and short names for their operations.
class SceneTest : public engine::EngineTest {
protected:
    void save(const std::string& name, const SceneBuilder& builder) { scenes.save(name, builder); }
    engine::Node* read(const std::string& name, engine::RefCounted* owner = nullptr) {
        return scenes.read(name, owner);
    }
    engine::Node* read(const SceneBuilder& builder, engine::RefCounted* owner = nullptr) {
        return scenes.read(builder, owner);
    }

    LogCapture log;
    TestAssets folder;
    // Needs folder, so it is declared after it; library and reader below refer to its members and
    // follow in turn.
    SceneFiles scenes{folder};
    const engine::RefPtr<NodeLoaderLibrary>& library = scenes.library;
    // Refers to the pointer itself, so a test that assigns null here makes scenes let go of its
    // reader.
    engine::RefPtr<ORVReader>& reader = scenes.reader;
};

}  // namespace lumora
