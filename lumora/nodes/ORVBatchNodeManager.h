#pragma once

#include <string>
#include <unordered_map>
#include <unordered_set>

namespace lumora {

/// Wants to know when the pictures of a scene file have moved to merged textures.
class ORVBatchNodeListener {
public:
    virtual void onListener() = 0;

protected:
    virtual ~ORVBatchNodeListener() = default;
};

/// The listeners of every batched scene, by the scene's file name. Main thread only.
class ORVBatchNodeManager {
public:
    /// Made on first use and never destroyed.
    static ORVBatchNodeManager* getInstance();

    /// Not retained. Adding a listener twice keeps one.
    void addListener(const std::string& sceneFile, ORVBatchNodeListener* listener);
    void removeListener(const std::string& sceneFile, ORVBatchNodeListener* listener);
    /// From every scene file.
    void removeListener(ORVBatchNodeListener* listener);

    /// Tells the listeners of that file, in no particular order.
    void dispatchEvent(const std::string& sceneFile);

private:
    std::unordered_map<std::string, std::unordered_set<ORVBatchNodeListener*>> listeners_;
};

}  // namespace lumora
