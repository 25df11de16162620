#pragma once

#include "engine/base/RefPtr.h"
#include "lumora/loaders/LayerLoader.h"

/// A scene file loader that creates nodes of the game class `T`. Declare a screen's loader like this:
/// `class LyMapLoader : public SceneClassLoader<LyMap> {};`
template <typename T>
class SceneClassLoader : public lumora::LayerLoader {
protected:
    engine::Node* createNode(engine::Node* /*parent*/, lumora::ORVReader* /*reader*/) override {
        return engine::create<T>();
    }
};
