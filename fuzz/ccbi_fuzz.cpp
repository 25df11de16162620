// Loads the input as a binary scene file and runs it for a few frames. It may embed the scene "panel" and
// show the sprite frame "coin".

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"
#include "lumora/binary/BinFile.h"
#include "lumora/binary/BinNodeLoaderLibrary.h"
#include "lumora/binary/BinReader.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/tools/SceneBuilder.h"
#include "tests/tools/TemporaryFolder.h"

using namespace engine;

namespace {

// The folder is static so that it outlasts this function: inputs look up the panel through the
// search path during every run.
void savePanel() {
    static const TemporaryFolder folder;
    lumora::SceneBuilder panel;
    panel.root("CCLayer").child("CCNode");
    folder.write("panel.ccbi", panel.ccbiBytes());
    FileUtils::getInstance()->setSearchPaths({folder.path()});
}

void addCoin() {
    constexpr uint8_t pixel[4] = {255, 255, 0, 255};
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(pixel, 1, 1, {1, 1});
    SpriteFrame* const frame = SpriteFrame::createWithTexture(texture.get(), {{}, {1, 1}});
    SpriteFrameCache::getInstance()->addSpriteFrame(frame, "coin");
}

}  // namespace

// Runs once, before the first input, so the panel, the view and the coin frame are shared by all
// runs.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
    setLogSink([](int, const char*, const char*) {});
    savePanel();
    Director::getInstance()->setView(View::create({640, 1136}));
    addCoin();
    Director::getInstance()->startAnimation();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    // Passed by address, so it is set anew for each input and nothing used up by one run carries
    // over to the next.
    size_t room = 1 << 20;
    const auto document = lumora::parseBinaryScene({bytes, length}, &room);
    if (!document)
        return 0;

    Scene* const scene = Scene::create();
    lumora::BinReader* const reader =
        lumora::BinReader::create(lumora::BinNodeLoaderLibrary::newDefaultNodeLoaderLibrary());
    // A document that parses may still yield no root node. The scene then runs empty.
    if (Node* const root = reader->readNodeGraphFromData(document.get(), nullptr, {640, 1136}))
        scene->addChild(root);
    Director::getInstance()->runWithScene(scene);
    // Covers a frame without elapsed time, an ordinary one and a long one of half a second.
    for (const float dt : {0.0f, 0.02f, 0.5f})
        Director::getInstance()->mainLoop(dt);
    // Replaces the input's scene with an empty one, and the extra pass of the main loop lets the
    // switch take effect. Otherwise the old nodes would still be around when the next input is
    // loaded.
    Director::getInstance()->runWithScene(Scene::create());
    Director::getInstance()->mainLoop(0);
    return 0;
}
