#pragma once

#include <functional>
#include <string>

#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"
#include "lumora/reader/Binding.h"

namespace lumora {
class ORVAnimationManager;
class ORVReader;
}  // namespace lumora

/// A base class for nodes from scene files that play timelines. It binds no members and no handlers.
class KelmCCBNode : public engine::Node,
                    public lumora::ORVSelectorResolver,
                    public lumora::ORVMemberVariableAssigner,
                    public lumora::NodeLoaderListener {
public:
    KelmCCBNode();

    /// Retains `player`, which may be null, in place of the previous one.
    void setAnimationManager(lumora::ORVAnimationManager* player);
    /// Gives `node` the player that `reader` created for it. If there is none, the node keeps its player.
    static void setChildAnimationManager(const lumora::ORVReader* reader, KelmCCBNode* node);

    /// Plays a timeline. Does nothing without a player.
    void playAnimation(const std::string& name);
    /// Plays a timeline and calls `callback`, which may be empty, once after its duration. A callback that is
    /// still waiting for the same timeline is dropped. Does nothing without a player.
    void playAnimationWithNameAndCallback(const std::string& name, const std::function<void()>& callback);

    lumora::MenuItemSelector onResolveORVCCMenuItemSelector(RefCounted*, const char*) override {
        return nullptr;
    }
    lumora::ControlSelector onResolveORVCCControlSelector(RefCounted*, const char*) override {
        return nullptr;
    }
    bool onAssignORVMemberVariable(RefCounted*, const char*, Node*) override { return false; }
    void onNodeLoaded(Node*, lumora::NodeLoader*) override {}

protected:
    ~KelmCCBNode() override;

private:
    engine::RefPtr<lumora::ORVAnimationManager> player_;
};
