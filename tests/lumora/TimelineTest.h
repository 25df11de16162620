#pragma once

#include "lumora/loaders/NodeLoader.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {

/// Makes nodes of a class that scene files have no type for.
template <typename T>
class PlainLoader : public NodeLoader {
public:
    engine::Node* createNode(engine::Node*, ORVReader*) override { return T::create(); }
};

/// Reads scenes into the running one and lets their timelines play.
class TimelineTest : public SceneTest {
protected:
    template <typename T>
    void registerType(const char* name) {
        library->unregisterNodeLoader(name);
        library->registerNodeLoader(name, engine::adopt(new PlainLoader<T>()).get());
    }

    /// The scene's root, on the screen.
    engine::Node* show(const SceneBuilder& builder, engine::RefCounted* owner = nullptr) {
        engine::Node* const root = read(builder, owner);
        scene->addChild(root);
        return root;
    }

    void wait(float seconds) { step(1, seconds); }

    ORVAnimationManager& player() { return *reader->getAnimationManager(); }
};

}  // namespace lumora
