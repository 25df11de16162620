#pragma once

#include <vector>

#include "Classes/DarvCore/QCoreLayer.h"

/// The effect of a paper that comes off: its shreds drift apart, each in a direction of its own.
class EfxPaperDie : public QCoreLayer {
public:
    /// Creates an effect that the release pool owns. Returns null if the scene file cannot be read.
    static EfxPaperDie* Layer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void update(float dt) override;

private:
    struct Shred {
        engine::WeakPtr<engine::Node> sprite;
        /// In points per second.
        engine::Vec2 velocity;
    };

    std::vector<Shred> shreds_;
};

class EfxPaperDieLoader : public SceneClassLoader<EfxPaperDie> {};
