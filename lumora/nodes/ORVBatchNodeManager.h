#pragma once

#include <string>
#include <unordered_map>
#include <unordered_set>

namespace lumora {

/// Is notified when the images of a scene file have been moved to merged textures.
class ORVBatchNodeListener {
public:
    virtual void onListener() = 0;

protected:
    virtual ~ORVBatchNodeListener() = default;
};

/// The listeners of all batched scenes, keyed by scene file name. Main thread only.
class ORVBatchNodeManager {
public:
    /// Returns the shared manager, which is created on first use and never destroyed.
    static ORVBatchNodeManager* getInstance();

    /// Adds the listener without retaining it. Adding it again for the same file has no effect.
    void addListener(const std::string& sceneFile, ORVBatchNodeListener* listener);
    void removeListener(const std::string& sceneFile, ORVBatchNodeListener* listener);
    /// Removes the listener from all scene files.
    void removeListener(ORVBatchNodeListener* listener);

    /// Notifies the listeners of that file, in no particular order.
    void dispatchEvent(const std::string& sceneFile);

private:
    std::unordered_map<std::string, std::unordered_set<ORVBatchNodeListener*>> listeners_;
};

}  // namespace lumora
