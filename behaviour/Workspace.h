#pragma once

#include <map>
#include <memory>
#include <string>

#include "behaviour/Tree.h"
#include "engine/files/FileCache.h"

namespace behaviour {

class FileManager;

/// What all agents share: the loaded trees, the files they come from, and the clock of the wait nodes.
class Workspace {
public:
    static Workspace* getInstance();

    /// Sets the file manager without taking ownership. Without one no tree can be loaded.
    void setFileManager(FileManager* files) { files_ = files; }
    FileManager* getFileManager() const { return files_; }

    /// Returns the tree in the file `path` + ".xml". A loaded tree is kept, and read again only if `forced`
    /// or if a hot update has replaced the file. Returns null if the file cannot be read; a file that can be
    /// read but not used is also logged.
    std::shared_ptr<const Tree> loadTree(const std::string& path, const OperationTable& operations,
                                         bool forced);
    /// Forgets all trees. Agents keep those that they execute.
    void unloadTrees() { trees_.clear(); }

    /// The time that wait nodes measure: in frames, and in seconds.
    void SetFrameSinceStartup(int frames) { frames_ = frames; }
    int getFrameSinceStartup() const { return frames_; }
    void SetTimeSinceStartup(double seconds) { seconds_ = seconds; }
    double getTimeSinceStartup() const { return seconds_; }

private:
    Workspace() = default;

    FileManager* files_ = nullptr;
    // By the operations that the trees' calls refer to.
    std::map<const OperationTable*, engine::FileCache<std::shared_ptr<const Tree>>> trees_;
    int frames_ = 0;
    double seconds_ = 0;
};

}  // namespace behaviour
