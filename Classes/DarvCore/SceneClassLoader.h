#pragma once

#include "engine/base/RefPtr.h"
#include "lumora/loaders/LayerLoader.h"

/// Creates the nodes of one of the game's own classes for scene files. The loader of a screen is
/// `class LyMapLoader : public SceneClassLoader<LyMap> {};`.
template <typename T>
class SceneClassLoader : public lumora::LayerLoader {
protected:
    engine::Node* createNode(engine::Node* /*parent*/, lumora::ORVReader* /*reader*/) override {
        return engine::create<T>();
    }
};
