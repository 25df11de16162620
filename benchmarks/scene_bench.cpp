/*
 * Times two pairs of jobs: building a tree of nodes from a scene file against building it with
 * engine calls, and loading that file into the cache against parsing its bytes with protobuf
 * alone. makeSceneFile() and makeByHand() follow the same counts, and describeNode() and
 * makeNode() give matching values, so that both trees are comparable. benchScene() writes the file
 * once to a temporary folder, lets fastest() run the two sides of each pair, and reports the
 * results at the end.
 */
#include <algorithm>
#include <cstdio>
#include <functional>
#include <string>
#include <utility>

#include "benchmarks/Bench.h"
#include "engine/app/Director.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Node.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/LumoraProtobufCache.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/tools/SceneBuilder.h"
#include "tests/tools/TemporaryFolder.h"

/// Compares loading a scene of 1,000 nodes, about a full screen of the game, with creating the nodes in code.
namespace {

using namespace engine;

// Each group is a parent with its children, so 40 * (1 + 24) gives 1,000 nodes. The root comes on
// top of that.
constexpr int groupCount = 40;
constexpr int nodesPerGroup = 24;
constexpr int rounds = 400;

// Ends the process, so that a side that did not do its work cannot be reported as a fast one.
void require(bool condition, const char* what) {
    if (!condition) {
        std::fprintf(stderr, "scene bench: %s failed\n", what);
        std::exit(2);
    }
}

Vec2 placeOf(int index) {
    return {static_cast<float>(index * 7), static_cast<float>(index * 3)};
}

// The values must stay equal to those in makeNode(), or the two sides no longer do the same work.
void describeNode(const lumora::SceneNode& node, int index) {
    using namespace lumora::values;
    node.set("position", position(placeOf(index).x, placeOf(index).y))
        .set("contentSize", size(20, 10))
        .set("anchorPoint", point(0.5f, 0.5f))
        .set("scale", scaleLock(2, 2))
        .set("rotation", degrees(30))
        .set("opacity", lumora::values::byte(200))
        .set("tag", integer(index));
}

std::string makeSceneFile() {
    lumora::SceneBuilder scene;
    const lumora::SceneNode root = scene.root("CCNode");
    for (int group = 0; group < groupCount; ++group) {
        const lumora::SceneNode parent = root.child("CCNode");
        describeNode(parent, group);
        for (int i = 0; i < nodesPerGroup; ++i)
            describeNode(parent.child("CCNode"), i);
    }
    return scene.bytes();
}

// The counterpart of describeNode(). The node comes from create() and belongs to the release pool
// until a parent takes it.
Node* makeNode(int index) {
    Node* const node = Node::create();
    node->setPosition(placeOf(index));
    node->setContentSize({20, 10});
    node->setAnchorPoint({0.5f, 0.5f});
    node->setScale(2, 2);
    node->setRotation(30);
    node->setOpacity(200);
    node->setTag(index);
    node->setCascadeOpacityEnabled(true);
    return node;
}

Node* makeByHand() {
    Node* const root = Node::create();
    root->setCascadeOpacityEnabled(true);
    for (int group = 0; group < groupCount; ++group) {
        Node* const parent = makeNode(group);
        for (int i = 0; i < nodesPerGroup; ++i)
            parent->addChild(makeNode(i));
        root->addChild(parent);
    }
    return root;
}

/// Returns the best time of each function, in milliseconds. The two run alternately so that a slowdown of the
/// machine affects both. Destroying the objects that they create is not timed.
std::pair<double, double> fastest(const std::function<void()>& ours, const std::function<void()>& peers) {
    // Starts above any plausible time, so that the first round replaces both values.
    double best[] = {1e9, 1e9};
    for (int round = 0; round < rounds; ++round) {
        best[0] = std::min(best[0], bench::milliseconds(ours));
        ReleasePool::instance().drain();
        best[1] = std::min(best[1], bench::milliseconds(peers));
        ReleasePool::instance().drain();
    }
    return {best[0], best[1]};
}

void benchScene(bench::Report& report) {
    const TemporaryFolder folder;
    FileUtils* const files = FileUtils::getInstance();
    const std::string path = folder.write("scene.lumora", makeSceneFile());

    const auto [cached, byHand] = fastest(
        [&] {
            lumora::ORVReader* const reader =
                lumora::ORVReader::create(lumora::NodeLoaderLibrary::newDefaultNodeLoaderLibrary());
            // Counts only the direct children of the root, which are the 40 groups.
            const Node* const root = reader->readNodeGraphFromFile(path.c_str());
            require(root && root->getChildrenCount() == groupCount, "reading");
        },
        [] { require(makeByHand()->getChildrenCount() == groupCount, "making"); });
    lumora::LumoraProtobufCache* const cache = lumora::LumoraProtobufCache::getInstance();
    // Read before the timing starts, so that the plain parse works on bytes in memory, while the
    // other side is given only the path.
    const std::vector<uint8_t> bytes = files->getDataFromFile(path);
    const auto [firstParse, plainParse] = fastest(
        [&] {
            // Emptied in every round, so that addLumoraInfo() cannot find the scene that the round
            // before has left there.
            cache->removeAllLumoraInfo();
            require(cache->addLumoraInfo(path), "first parse");
        },
        [&] {
            LumoraInfo::OrvFile document;
            require(document.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())), "plain parse");
        });

    report.compare("1,000 nodes from a cached scene against by hand", cached, byHand, "ms", 3);
    report.compare("first parse of that scene against protobuf alone", firstParse, plainParse, "ms", 1.5);
}

const bench::Registration registration("scene", benchScene);

}  // namespace
