#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string>
#include <vector>

#include "benchmarks/Bench.h"
#include "engine/app/Director.h"
#include "engine/texture/TextureCache.h"
#include "lumora/bake/OrvBakeNode.h"
#include "lumora/tools/SkeletonBaker.h"
#include "skeleton/SkeletonNode.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

/// Compares 100 baked figures with the same 100 as live skeletons. No GL driver is loaded, so the times are
/// our own: all of a frame up to the GL calls.
namespace {

using engine::RefPtr;

constexpr int figures = 100;
constexpr int frames = 120;
constexpr int turns = 15;
const std::string animations[] = {"idle", "wave", "jump"};

/// Returns the median time of a frame in which the scene holds only these figures.
double measure(SteppedEngine& stage,
               const std::function<engine::Node*(const std::string& animation)>& create) {
    for (int i = 0; i < figures; ++i) {
        engine::Node* const figure = create(animations[i % 3]);
        figure->setPosition(float(i % 10) * 60 + 50, float(i / 10) * 100);
        stage.scene()->addChild(figure);
        // Let them play at different times.
        stage.step();
    }
    std::vector<double> times;
    for (int frame = 0; frame < frames; ++frame)
        times.push_back(bench::threadMilliseconds([&] { stage.step(); }));
    stage.clear();
    return bench::median(times);
}

void benchBake(bench::Report& report) {
    const SampleContent assets;
    SteppedEngine stage;
    const RefPtr<skeleton::SkeletonNode> model =
        skeleton::SkeletonNode::createWithBinaryFile("jelly.skel", "jelly.atlas");
    const RefPtr<engine::Texture> texture =
        engine::Director::getInstance()->getTextureCache()->addImage("jelly.png");
    if (!model || !texture) {
        std::fprintf(stderr, "bake bench: the sample content is missing\n");
        std::exit(2);
    }
    lumora::bakeSkeleton(model->getSkeletonData(), {}, "jelly", assets.path());

    const auto createLive = [&](const std::string& animation) {
        skeleton::SkeletonNode* const node = skeleton::SkeletonNode::createWithData(model->getSkeletonData());
        node->setAnimation(0, animation, true);
        return node;
    };
    const auto createBaked = [&](const std::string& animation) {
        OrvBakeNode* const node = OrvBakeNode::create();
        node->setBakeDataFile("jelly.obk");
        node->setTexture(texture.get());
        node->playAnimation(animation, true, 1);
        return node;
    };
    // Alternate, so that other load on the machine affects both equally.
    std::vector<double> live;
    std::vector<double> baked;
    for (int turn = 0; turn < turns; ++turn) {
        live.push_back(measure(stage, createLive));
        baked.push_back(measure(stage, createBaked));
    }
    report.compare("100 baked figures, a frame, against live skeletons", bench::median(baked),
                   bench::median(live), "ms");
}

const bench::Registration registration("bake", benchBake);

}  // namespace
