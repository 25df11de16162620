// Runs scripts on a small scene with another one inside. An input that begins with "<" is a tree file. Any
// other is a list of operations to call, with arguments that the scene knows or that make little sense.

#include "behaviour/FileManager.h"
#include "behaviour/Workspace.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/label/Label.h"
#include "engine/scene/Scene.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "engine/ui/ControlButton.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/timeline/ORVAnimationManager.h"

using namespace engine;
using lumora::QuorvelOrvManager;

namespace {

/// Gives every tree the same text, so that it can also call itself.
class OneTree : public behaviour::FileManager {
public:
    // Ignores the name, so a tree that refers to another one under any name gets its own text
    // again.
    std::unique_ptr<behaviour::File> FileOpen(const std::string&) override {
        return std::make_unique<Text>(xml);
    }

    // Has to be set before a tree is loaded, and left alone while a file is open, because Text
    // refers to it.
    std::string xml;

private:
    struct Text : behaviour::File {
        explicit Text(const std::string& content) : content(content) {}
        uint32_t GetSize() const override { return static_cast<uint32_t>(content.size()); }
        // No position is kept. Each call copies from the start of the text, so a reader has to ask
        // for the whole size at once. Copying nothing counts as failure.
        int Read(void* destination, uint32_t count) override {
            return content.copy(static_cast<char*>(destination), count) > 0;
        }
        const std::string& content;
    };
};

/// Closes the scene in the middle of a tree: in a step whose block is called "scene".
class Closer : public OrvBehaviacTreeTraceDelegate {
public:
    explicit Closer(Node* root) : root_(root) {}
    void onStepStart(const std::string& /*treeName*/, const std::string& blockId) override {
        // The step can come again after the root is gone. The weak pointer is null by then, and
        // nothing happens.
        if (blockId == "scene" && root_)
            root_->removeFromParent();
    }

private:
    WeakPtr<Node> root_;
};

// Builds a manager with its own root below the parent, an animation player with one sequence, and
// five named nodes. It is called twice for each input, for the outer scene and the one inside it.
RefPtr<QuorvelOrvManager> makeScene(Node* parent) {
    const RefPtr<QuorvelOrvManager> manager = adopt(new QuorvelOrvManager());
    Node* const root = Node::create();
    parent->addChild(root);
    manager->setRootNode(root);
    const RefPtr<lumora::ORVAnimationManager> player = adopt(new lumora::ORVAnimationManager());
    player->setRootNode(root);
    const RefPtr<lumora::ORVSequence> sequence = adopt(new lumora::ORVSequence());
    // Short enough for the frame of 0.5 seconds to go past its end.
    sequence->setDuration(0.1f);
    player->getSequences().pushBack(sequence.get());
    manager->setORVAnimationManager(player.get());
    // These names also stand in the texts of makeTree(), so that generated calls can reach the
    // nodes.
    const std::pair<const char*, Node*> nodes[] = {
        {"node", Node::create()},
        {"sprite", Sprite::create()},
        {"label", Label::create()},
        {"button", ControlButton::create()},
        {"bar", ProgressTimer::create(Sprite::create())},
    };
    for (const auto& [key, node] : nodes) {
        root->addChild(node);
        manager->onAssignORVQuorvelOrvManagerQuorvelName(nullptr, "", key, node);
    }
    return manager;
}

/// Writes calls of the operations that the bytes select.
std::string makeTree(const uint8_t* bytes, size_t length) {
    // The quotes are part of each argument. The first entries name nodes that exist, the later
    // ones are texts that name none or look like numbers.
    static const char* const texts[] = {"''",      "'node'", "'sprite'", "'label'", "'button'", "'bar'",
                                        "'scene'", "'x'",    "'0'",      "'-1e9'",  "'nan'",    "'EaseIn'"};
    static const char* const numbers[] = {"0", "1", "-1", "0.5", "2147483647", "-1e30", "1e30", "3"};
    // Collected once as a list, because a byte selects an operation by its index.
    static const std::vector<const behaviour::Operation*> operations = [] {
        std::vector<const behaviour::Operation*> all;
        for (const auto& [name, operation] : lumora::getScriptOperations().getAll())
            all.push_back(&operation);
        return all;
    }();
    // Spends one byte on each choice: with 12 texts, byte 14 gives 14 % 12 = 2, which is 'sprite'.
    // When the bytes run out it gives 0, so a call that was begun is completed with first choices.
    const auto next = [&](size_t count) {
        if (length == 0)
            return size_t{0};
        --length;
        return *bytes++ % count;
    };
    std::string tree = "<parallel>";
    // Ends because choosing the operation takes at least one byte in each round. An empty input
    // gives a parallel block without actions.
    while (length > 0) {
        const behaviour::Operation& operation = *operations[next(operations.size())];
        std::string arguments;
        for (const behaviour::Operation::Type type : operation.parameters) {
            arguments += arguments.empty() ? "" : ", ";
            if (type == behaviour::Operation::Type::String)
                arguments += texts[next(std::size(texts))];
            else if (type == behaviour::Operation::Type::Boolean)
                arguments += next(2) == 0 ? "true" : "false";
            else
                arguments += numbers[next(std::size(numbers))];
        }
        tree += "<action>" + operation.name + "(" + arguments + ")</action>";
    }
    return tree + "</parallel>";
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    setLogSink([](int, const char*, const char*) {});
    Director::getInstance()->setView(View::create({640, 1136}));
    Director::getInstance()->startAnimation();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    // The tree may start a thousand copies of itself in each frame.
    constexpr size_t maximumLength = 600;
    if (length > maximumLength)
        return 0;
    Scene* const scene = Scene::create();
    RefPtr<QuorvelOrvManager> holder = makeScene(scene);
    // The calls below go through this weak pointer, because the strong one is given up before the
    // tree runs.
    const WeakPtr<QuorvelOrvManager> manager(holder.get());
    Closer closer(manager->getRootNode());
    // The manager has installed the game's own file manager.
    OneTree files;
    // The length is tested first, since an empty input has no first byte. It goes to makeTree().
    const bool isTree = length > 0 && *bytes == '<';
    files.xml = isTree ? std::string(reinterpret_cast<const char*>(bytes), length) : makeTree(bytes, length);

    // Registers the inner manager as "scene", the name that a generated argument can use to reach
    // it.
    manager->onAssignORVQuorvelOrvManagerQuorvelPath(nullptr, "scene", makeScene(scene).get());
    manager->setTriggers({{"msg", {{"x", "tree"}}}});
    manager->setTreeTraceDelegate(&closer);
    manager->parseTreeMapAndStartUpdate();
    Director::getInstance()->runWithScene(scene);
    // Without this reference, closing the scene can destroy the manager while its tree is running.
    // The next call relies on another owner, so it comes only after the scene has been handed to
    // the director.
    holder = nullptr;
    manager->runBehaviacTree("tree");
    // An empty step, a normal frame, a jump beyond the sequence's end, and a frame to see what is
    // left after it.
    for (const float dt : {0.0f, 0.02f, 0.5f, 0.02f})
        Director::getInstance()->mainLoop(dt);
    // Replaces the scene under test while closer and files still exist, since both are locals that
    // the manager and its trees may refer to.
    Director::getInstance()->runWithScene(Scene::create());
    Director::getInstance()->mainLoop(0);
    // The workspace is shared by all inputs, and each of them runs a tree called "tree". One left
    // loaded could be taken for the next input's.
    behaviour::Workspace::getInstance()->unloadTrees();
    return 0;
}
