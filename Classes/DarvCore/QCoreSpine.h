#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <utility>

#include "skeleton/Atlas.h"
#include "skeleton/SkeletonNode.h"

/// The game's skeleton node. The factories return null, with a log line, when a file is missing or broken.
class QCoreSpine : public skeleton::SkeletonNode {
public:
    using ExitCallback = std::function<void(const std::string& dataName, QCoreSpine* node)>;

    /// Many nodes may share the data, which they keep alive. The data name stays empty.
    static QCoreSpine* createWithData(skeleton::SkeletonData* data);
    static QCoreSpine* createWithJsonFile(const std::string& skeletonFile, skeleton::Atlas* atlas,
                                          float scale = 1);
    static QCoreSpine* createWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile,
                                          float scale = 1);
    static QCoreSpine* createWithBinaryFile(const std::string& skeletonFile, skeleton::Atlas* atlas,
                                            float scale = 1);
    static QCoreSpine* createWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile,
                                            float scale = 1);
    /// Reads each file once for all nodes. The scale is the node's. The data name stays empty.
    static QCoreSpine* createWithBinaryFileAndCache(const std::string& skeletonFile,
                                                    const std::string& atlasFile, float scale = 1);

    /// What createWithBinaryFileAndCache() shares, loaded on first use and never dropped. Null when the file
    /// cannot be read, now; the next call tries again.
    static skeleton::Atlas* getAtlasByName(const std::string& atlasFile);
    static skeleton::SkeletonData* getSkeletonDataByName(const std::string& skeletonFile,
                                                         skeleton::Atlas* atlas);

    /// The name that the node reports when it leaves the scene: the path up to its first dot.
    void setDataName(const std::string& path) { _dataName = path.substr(0, path.find('.')); }
    /// Called each time that the node leaves the scene. Replaces the previous callback.
    void setCbOnExit(ExitCallback callback) { _cbOnExit = std::move(callback); }
    /// Moves the node under `parent`, with z order 0 and no tag. It keeps its local position, its animations
    /// go on, and the exit callback is not called.
    void changeToOtherParent(engine::Node* parent);

    /// Seconds that an animation takes; 0 when there is none of that name.
    float getTimeLineDuration(const std::string& name) const;
    /// Changes nothing: lengths are scaled when data is read.
    void reScaleSkeletonData(skeleton::SkeletonData*, float) {}

    void onExit() override;

private:
    ExitCallback _cbOnExit;
    std::string _dataName;

    // Live until the process ends.
    static std::unordered_map<std::string, engine::RefPtr<skeleton::Atlas>>& _mAtlasMap;
    static std::unordered_map<std::string, engine::RefPtr<skeleton::SkeletonData>>& _mSkeletonDataMap;
};
