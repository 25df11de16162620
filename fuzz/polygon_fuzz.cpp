// Any bytes as a polygon file, which then clips a drawing.

#include <unistd.h>

#include <string>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/base/ReleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Renderer.h"
#include "engine_ext/clipping/PolygonClippingNode.h"

using namespace engine;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    setLogSink([](int, const char*, const char*) {});
    Director::getInstance()->setView(View::create({64, 64}));
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    // The process number keeps fuzzers that run in parallel from overwriting each other's file.
    // Within a process the name stays the same, so each input replaces the last.
    static const std::string file = "/tmp/brisvale-polygon-fuzz-" + std::to_string(getpid());
    FileUtils::getInstance()->writeStringToFile({reinterpret_cast<const char*>(bytes), length}, file);
    // Reads the file by its name, so the input has to be written first.
    PolygonClippingNode* const node = PolygonClippingNode::createWithFile(file);
    node->visit(Director::getInstance()->getRenderer(), Mat4::identity, 0);
    Director::getInstance()->getRenderer()->render();
    // Comes last because the node is not held by a reference here.
    ReleasePool::instance().drain();
    return 0;
}
