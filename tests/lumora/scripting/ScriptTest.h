#pragma once

#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <sstream>
#include <string>
#include <vector>

#include "behaviour/CallReader.h"
#include "behaviour/Workspace.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {

/// A running scene with scripts, on which a test calls operations by their text and runs trees:
///
///     add("star", engine::Sprite::create());
///     call("storageTemporaryVariables('x', 30)");
///     call("nodeSetPos('block', 'star', 'x', 'y')");
///     EXPECT_EQ(call("nodeGetPosX('star')"), "30");
///     EXPECT_EQ(takeErrors(), " 1 数字临时变量[y]没有被储存\n");
class ScriptTest : public SceneTest, public OrvBehaviacTreeTraceDelegate {
protected:
    ScriptTest() {
        manager->setTreeTraceDelegate(this);
        manager->parseTreeMapAndStartUpdate();
    }
    ~ScriptTest() override { behaviour::Workspace::getInstance()->unloadTrees(); }

    /// Adds a node to the scene and makes it known to scripts by that key.
    template <typename T>
    T* add(const std::string& key, T* node) {
        return addTo(manager.get(), key, node);
    }
    template <typename T>
    static T* addTo(QuorvelOrvManager* owner, const std::string& key, T* node) {
        owner->getRootNode()->addChild(node);
        owner->onAssignORVQuorvelOrvManagerQuorvelName(owner, "", key, node);
        return node;
    }
    /// Embeds a scene that scripts know by that path.
    QuorvelOrvManager* addSubScene(const std::string& path) {
        QuorvelOrvManager* const embedded = addScene(manager->getRootNode());
        manager->onAssignORVQuorvelOrvManagerQuorvelPath(manager.get(), path, embedded);
        return embedded;
    }

    /// Adds a scene of its own, whose root node owns the manager.
    static QuorvelOrvManager* addScene(engine::Node* parent) {
        engine::Node* const root = engine::Node::create();
        parent->addChild(root);
        const engine::RefPtr<QuorvelOrvManager> added = engine::adopt(new QuorvelOrvManager());
        added->setRootNode(root);
        return added.get();
    }

    /// Makes one call, all on behalf of `tree`. Returns the result as text.
    std::string call(const std::string& text) {
        behaviour::CallReader callReader(getScriptOperations(), text);
        behaviour::Call read;
        if (!callReader.readCall(&read))
            return "refused: " + callReader.getError();
        return read.run(*tree).asString();
    }

    /// Saves a tree that executes the lines in order. A line is a call, or the XML of a node if it begins
    /// with "<".
    void saveTree(const std::string& name, const std::vector<std::string>& lines) {
        pugi::xml_document document;
        pugi::xml_node sequence = document.append_child("sequence");
        for (const std::string& line : lines) {
            if (line.front() == '<')
                sequence.append_buffer(line.data(), line.size());
            else
                sequence.append_child("action").text().set(line.c_str());
        }
        std::ostringstream text;
        document.save(text);
        folder.write(name + ".xml", text.str());
    }
    /// Runs such a tree: once at once, and further with the scene's steps. Returns the name of its agent.
    std::string run(const std::vector<std::string>& lines) {
        const std::string name = "tree" + std::to_string(++savedTrees_);
        saveTree(name, lines);
        return manager->runBehaviacTree(name);
    }

    /// Returns the errors reported since the last call, each as its block's id, type and description.
    std::string takeErrors() { return std::exchange(errors_, {}); }
    /// Returns what the trees did since the last call: their starts, steps and ends.
    std::string takeTrace() { return std::exchange(trace_, {}); }

    /// Called with a block's id before its operation runs, so that a test can act in the middle of a tree.
    std::function<void(const std::string& blockId)> onStep;

    const engine::RefPtr<QuorvelOrvManager> manager = addScene(scene.get());
    /// The agent that call() uses. It executes no tree.
    const engine::RefPtr<orv::OrvBehaviacTree> tree =
        engine::adopt(new orv::OrvBehaviacTree(manager.get(), "test"));

private:
    void onTreeStart(const std::string& name) override { trace_ += "start " + name + "\n"; }
    void onTreeEnd(const std::string& name, behaviour::Status status) override {
        trace_ += "end " + name + " " + std::to_string(static_cast<int>(status)) + "\n";
    }
    void onStepStart(const std::string& name, const std::string& block) override {
        trace_ += "step " + name + " " + block + "\n";
        if (onStep)
            onStep(block);
    }
    void onError(const std::string& text) override {
        const nlohmann::json error = nlohmann::json::parse(text);
        errors_ += error["blockId"].get<std::string>() + " " + error["errorType"].dump() + " " +
                   error["errorDes"].get<std::string>() + "\n";
    }

    int savedTrees_ = 0;
    std::string errors_;
    std::string trace_;
};

}  // namespace lumora
