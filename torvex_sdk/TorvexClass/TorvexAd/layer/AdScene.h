#pragma once

#include <initializer_list>
#include <map>
#include <string>

#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/Node.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/reader/Binding.h"
#include "lumora/timeline/ORVAnimationManager.h"

/// Reads the binary scene `file`, whose root is a node of the type `className` that `loader` creates. Returns
/// the root, owned by the release pool, or null if there is no such file or it is damaged.
engine::Node* readAdScene(const std::string& file, const std::string& className,
                          const engine::RefPtr<lumora::NodeLoader>& loader);

/// Binds the root node of a house ad's scene, which derives from it, to the named nodes and callbacks in that
/// scene. The root is also notified when one of the scene's timelines ends.
class AdScene : public lumora::ORVMemberVariableAssigner,
                public lumora::ORVSelectorResolver,
                public lumora::NodeLoaderListener,
                public lumora::ORVAnimationManagerDelegate {
public:
    bool onAssignORVMemberVariable(engine::RefCounted* target, const char* name, engine::Node* node) override;
    /// Logs the members that the scene does not have. They stay null.
    void onNodeLoaded(engine::Node* root, lumora::NodeLoader* loader) override;

    lumora::MenuItemSelector onResolveORVCCMenuItemSelector(engine::RefCounted*, const char*) override {
        return nullptr;
    }
    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted*, const char*) override {
        return nullptr;
    }
    void completedAnimationSequenceNamed(const char* /*name*/, int /*sequenceId*/, int /*tag*/) override {}

protected:
    /// Names the members that the scene is expected to have.
    explicit AdScene(std::initializer_list<const char*> memberNames);

    /// Returns the node with that name, or null if the scene has none of that type.
    template <typename T = engine::Node>
    T* member(const char* name) const {
        return dynamic_cast<T*>(members_.at(name).get());
    }

private:
    std::map<std::string, engine::WeakPtr<engine::Node>> members_;
};

/// Plays the sequence with which the scene begins, unless one is playing. Call it when the root enters the
/// scene that is shown.
void playFirstSequence(engine::Node* root);
