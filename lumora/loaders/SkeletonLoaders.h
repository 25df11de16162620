#pragma once

#include "engine/sprite/VideoPlayer.h"
#include "lumora/loaders/NodeLoader.h"
#include "skeleton/SkeletonNode.h"
#include "skeleton/SkeletonNode4.h"

namespace lumora {

class SkeletonAnimationLoader : public LoaderOf<skeleton::SkeletonNode> {
public:
    SkeletonAnimationLoader();
};

class SkeletonAnimation4Loader : public LoaderOf<skeleton::SkeletonNode4> {
public:
    SkeletonAnimation4Loader();
};

/// Loads baked skeletons and schedules their per-frame update as soon as they are created.
class OrvBakeNodeLoader : public NodeLoader {
public:
    OrvBakeNodeLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
};

class VideoPlayerLoader : public LoaderOf<engine::VideoPlayer> {
public:
    VideoPlayerLoader();
};

}  // namespace lumora
