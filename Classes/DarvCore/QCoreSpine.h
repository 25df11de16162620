#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/files/FileCache.h"
#include "skeleton/Atlas.h"
#include "skeleton/SkeletonNode.h"

/// The game's skeleton node. The create functions log an error and return null if a file is
/// missing or damaged.
class QCoreSpine : public skeleton::SkeletonNode {
public:
    using ExitCallback = std::function<void(const std::string& dataName, QCoreSpine* node)>;

    /// Creates a node that retains `data`, which many nodes may share. Leaves the data name empty.
    static QCoreSpine* createWithData(skeleton::SkeletonData* data);
    static QCoreSpine* createWithJsonFile(const std::string& skeletonFile, skeleton::Atlas* atlas,
                                          float scale = 1);
    static QCoreSpine* createWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile,
                                          float scale = 1);
    static QCoreSpine* createWithBinaryFile(const std::string& skeletonFile, skeleton::Atlas* atlas,
                                            float scale = 1);
    static QCoreSpine* createWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile,
                                            float scale = 1);
    /// Creates a node from the cached atlas and skeleton data, so that each file is read only once. `scale`
    /// is applied to the node rather than to the data. Leaves the data name empty.
    static QCoreSpine* createWithBinaryFileAndCache(const std::string& skeletonFile,
                                                    const std::string& atlasFile, float scale = 1);

    /// These return the cached atlas or skeleton data that createWithBinaryFileAndCache() uses. It is loaded
    /// on first use, and again if a hot update has replaced the file or if the skeleton is to show another
    /// atlas. They return null if the file cannot be read; the next call tries again.
    static skeleton::Atlas* getAtlasByName(const std::string& atlasFile);
    static skeleton::SkeletonData* getSkeletonDataByName(const std::string& skeletonFile,
                                                         skeleton::Atlas* atlas);

    /// Sets the name that is passed to the exit callback to the part of `path` before its first dot.
    void setDataName(const std::string& path) { _dataName = path.substr(0, path.find('.')); }
    /// Sets the callback that runs each time the node leaves the scene, replacing the previous one.
    void setCbOnExit(ExitCallback callback) { _cbOnExit = std::move(callback); }
    /// Moves the node to `parent`, with z order 0 and no tag. It keeps its local position, its animations
    /// continue, and the exit callback is not called.
    void changeToOtherParent(engine::Node* parent);

    /// Returns the animation's duration in seconds, or 0 if there is no animation of that name.
    float getTimeLineDuration(const std::string& name) const;

    void onExit() override;

private:
    ExitCallback _cbOnExit;
    std::string _dataName;

    struct CachedSkeleton {
        engine::RefPtr<skeleton::SkeletonData> data;
        engine::RefPtr<skeleton::Atlas> atlas;  ///< the one that the data shows
    };

    // The caches. They live until the process ends.
    static engine::FileCache<engine::RefPtr<skeleton::Atlas>>& _mAtlasMap;
    static engine::FileCache<CachedSkeleton>& _mSkeletonDataMap;
};
