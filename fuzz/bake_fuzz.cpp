// Loads the input as a bake file, and also as the only record of one, and plays all animations that it has.

#include <string>
#include <string_view>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/base/ReleasePool.h"
#include "engine/render/Renderer.h"
#include "lumora/bake/CommandBuff.h"
#include "lumora/bake/OrvBakeNode.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "lumora/proto/OrvSpineBakeProto.pb.h"
#include "tests/tools/TemporaryFolder.h"

using namespace engine;

namespace {

// Appends the lowest byte first, whatever the machine's byte order: 0x0102 becomes 02 01 00 00.
void append(uint32_t number, std::string* bytes) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes->push_back(static_cast<char>(number >> shift));
}

// Lays out the record, then the index, then their two sizes as four bytes each. A 10-byte record
// with a 30-byte index gives 48 bytes, ending in the numbers 10 and 30.
std::string makeFile(std::string_view record) {
    OrvSpineBakeProto::BakeDataIndex index;
    // Two animations, so that one can fade into the other. The record of the seeds has the first name.
    for (const char* const name : {"walk", "run"})
        (*index.mutable_dataindex())[name].set_length(static_cast<int64_t>(record.size()));
    const std::string indexBytes = index.SerializeAsString();
    std::string file = std::string(record) + indexBytes;
    append(static_cast<uint32_t>(record.size()), &file);
    append(static_cast<uint32_t>(indexBytes.size()), &file);
    return file;
}

// Drives the node by hand, since no scene is running. The steps include 0 and a whole second, and
// the command buffer is reset after each render so that the next frame starts afresh.
void showFrames(OrvBakeNode* node) {
    for (const float dt : {0.0f, 0.03f, 0.07f, 1.0f, 0.1f}) {
        node->updateSelfFunc(dt, false);
        node->visit(Director::getInstance()->getRenderer(), Mat4::identity, 0);
        Director::getInstance()->getRenderer()->render();
        CommandBuff::getInstance()->reset();
    }
}

void play(const std::string& path) {
    const RefPtr<OrvBakeNode> node = OrvBakeNode::create();
    const RefPtr<OrvBakeNode> follower = OrvBakeNode::create();
    node->setBakeDataFile(path);
    follower->setBakeDataFile(path);
    for (const std::string& name : node->getAnimations()) {
        // From the second name on, the previous animation is still set on the node, which gives
        // the mix something to fade from.
        node->playMixAnimation(name, true, 0.2f);
        showFrames(node.get());
        node->playAnimation(name, true, 1);
        node->setBakeColor("slot", {1, 0, 0, 0.5f});
        showFrames(node.get());
        follower->addFatherNodeBindMove("bone", node.get());
        follower->playAnimation(name, false, -1);
        showFrames(follower.get());
    }
    // The next run writes other bytes to the same paths, so nothing loaded from this file may be
    // kept. The pool is drained by hand because no main loop runs here.
    OrvSpineBakeManage::destoryInstance();
    ReleasePool::instance().drain();
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    setLogSink([](int, const char*, const char*) {});
    Director::getInstance()->setView(View::create({64, 64}));
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
    static const TemporaryFolder folder;
    const std::string_view input(reinterpret_cast<const char*>(bytes), size);
    play(folder.write("file.obk", input));
    // Wrapping the input in a well-formed index lets it be tried as a record even when it would
    // fail as a whole file.
    play(folder.write("record.obk", makeFile(input)));
    return 0;
}
