#pragma once

#include "lumora/loaders/NodeLoader.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {

/// A loader for a node class that has no type in scene files.
template <typename T>
class PlainLoader : public NodeLoader {
public:
    engine::Node* createNode(engine::Node*, ORVReader*) override { return T::create(); }
};

/// Loads scenes into the running scene and plays their timelines.
class TimelineTest : public SceneTest {
protected:
    template <typename T>
    void registerType(const char* name) {
        library->unregisterNodeLoader(name);
        library->registerNodeLoader(name, engine::adopt(new PlainLoader<T>()).get());
    }

    /// Loads the scene, adds its root to the running scene and returns the root.
    engine::Node* show(const SceneBuilder& builder, engine::RefCounted* owner = nullptr) {
        engine::Node* const root = read(builder, owner);
        scene->addChild(root);
        return root;
    }

    void wait(float seconds) { step(1, seconds); }

    ORVAnimationManager& player() { return *reader->getAnimationManager(); }
};

}  // namespace lumora
