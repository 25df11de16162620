/*
 * Times the action manager's update for 1,000 nodes that are animated in two ways. makeTimelines()
 * builds a scene with four tracks for each node and loads it through the reader, while
 * makeActions() gives each node four actions with the same end values. measure() enters either
 * tree, steps it for 300 frames, checks that the nodes have moved, and returns the median. Nothing
 * is drawn.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "benchmarks/Bench.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionManager.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/base/ReleasePool.h"
#include "engine/scene/Node.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/tools/SceneBuilder.h"

/// Compares moving, rotating, scaling and fading 1,000 nodes with a timeline against using plain actions.
namespace {

using namespace engine;

constexpr int nodeCount = 1000;
// 300 frames of 1/60 second are 5 seconds, which is less than the duration of 6, so the animations
// are still running in the last frame.
constexpr int frames = 300;
constexpr float frameTime = 1.0f / 60;
/// The length of the animations in seconds. They must outlast the measurement.
constexpr float duration = 6;

Node* makeTimelines() {
    using namespace lumora::values;
    lumora::SceneBuilder scene;
    const lumora::SceneSequence sequence = scene.sequence("move", duration);
    // autoPlay() makes the sequence run without a call from here, so measure() can treat both
    // trees alike.
    const lumora::SceneNode root = scene.autoPlay(sequence).root("CCNode");
    for (int i = 0; i < nodeCount; ++i) {
        root.child("CCNode")
            .animate(sequence, "position", {{0, position(0, 0)}, {duration, position(500, 300)}})
            .animate(sequence, "rotation", {{0, degrees(0)}, {duration, degrees(100)}})
            .animate(sequence, "scale", {{0, scaleLock(1, 1)}, {duration, scaleLock(2, 3)}})
            .animate(sequence, "opacity",
                     {{0, lumora::values::byte(255)}, {duration, lumora::values::byte(0)}});
    }
    LumoraInfo::OrvFile document;
    document.ParseFromString(scene.bytes());
    return lumora::ORVReader::create(lumora::NodeLoaderLibrary::newDefaultNodeLoaderLibrary())
        ->readNodeGraphFromData(&document, nullptr, {640, 1136});
}

Node* makeActions() {
    Node* const root = Node::create();
    for (int i = 0; i < nodeCount; ++i) {
        Node* const node = Node::create();
        // The end values must stay equal to the last keys in makeTimelines().
        node->runAction(MoveTo::create(duration, {500, 300}));
        node->runAction(RotateTo::create(duration, 100));
        node->runAction(ScaleTo::create(duration, 2, 3));
        node->runAction(FadeTo::create(duration, 0));
        root->addChild(node);
    }
    return root;
}

/// Returns the median time of a frame, in milliseconds.
double measure(Node* made) {
    // Holds the tree before the pool is drained, which would otherwise destroy it.
    const RefPtr<Node> root = made;
    ReleasePool::instance().drain();
    // No scene is running, so the root is entered by hand.
    root->onEnter();
    std::vector<double> times;
    for (int frame = 0; frame < frames; ++frame) {
        times.push_back(
            bench::milliseconds([] { Director::getInstance()->getActionManager()->update(frameTime); }));
    }
    // After 5 of 6 seconds, x is about 417, the rotation 83, the vertical scale 2.67 and the
    // opacity 42. The limits lie just short of these, so a node that lags or stands still is
    // noticed.
    const Node* const node = root->getChildren().back();
    if (node->getPositionX() < 400 || node->getRotation() < 80 || node->getScaleY() < 2.5f ||
        node->getOpacity() > 50) {
        std::fprintf(stderr, "timeline bench: the nodes did not move\n");
        std::exit(2);
    }
    // Both measurements use the same action manager, so this tree has to leave before the next one
    // is timed.
    root->onExit();
    // Sorts only as far as needed to put the median in its place, at index 150.
    std::nth_element(times.begin(), times.begin() + frames / 2, times.end());
    return times[frames / 2];
}

void benchTimelines(bench::Report& report) {
    const double actions = measure(makeActions());
    const double timelines = measure(makeTimelines());
    report.compare("1,000 nodes with four tracks, a frame, against actions", timelines, actions, "ms", 3);
}

const bench::Registration registration("timeline", benchTimelines);

}  // namespace
