/*
 * Loads trees through the current file manager and keeps them by operation table and file name,
 * because the calls in a tree point into the table that it was read with.
 */
#include "behaviour/Workspace.h"

#include "behaviour/FileManager.h"
#include "behaviour/TreeReader.h"
#include "engine/base/LogOnce.h"

namespace behaviour {

Workspace* Workspace::getInstance() {
    // Never deleted, so agents and file managers can still reach it while the program exits.
    static auto* const instance = new Workspace();
    return instance;
}

std::shared_ptr<const Tree> Workspace::loadTree(const std::string& path, const OperationTable& operations,
                                                bool forced) {
    const std::string fileName = path + ".xml";
    engine::FileCache<std::shared_ptr<const Tree>>& trees = trees_[&operations];
    const std::shared_ptr<const Tree>* const loaded = forced ? nullptr : trees.find(fileName);
    if (loaded)
        return *loaded;

    // If a forced load fails from here on, the caller gets null, but the tree kept earlier stays
    // in the cache.
    const std::unique_ptr<File> file = files_ ? files_->FileOpen("/" + fileName) : nullptr;
    if (!file)
        return nullptr;
    std::string xml(file->GetSize(), '\0');
    file->Read(xml.data(), file->GetSize());
    std::string error;
    std::shared_ptr<const Tree> tree = readTree(xml, operations, &error);
    if (tree)
        trees.add(fileName, tree);
    else
        engine::logOnce("Behaviour tree %s cannot be used: %s", path.c_str(), error.c_str());
    return tree;
}

}  // namespace behaviour
