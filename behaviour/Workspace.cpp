#include "behaviour/Workspace.h"

#include "behaviour/FileManager.h"
#include "behaviour/TreeReader.h"
#include "engine/base/LogOnce.h"

namespace behaviour {

Workspace* Workspace::getInstance() {
    static auto* const instance = new Workspace();
    return instance;
}

std::shared_ptr<const Tree> Workspace::loadTree(const std::string& path, const OperationTable& operations,
                                                bool forced) {
    const std::pair key(path, &operations);
    const auto loaded = trees_.find(key);
    if (loaded != trees_.end() && !forced)
        return loaded->second;

    const std::unique_ptr<File> file = files_ ? files_->FileOpen("/" + path + ".xml") : nullptr;
    if (!file)
        return nullptr;
    std::string xml(file->GetSize(), '\0');
    file->Read(xml.data(), file->GetSize());
    std::string error;
    std::shared_ptr<const Tree> tree = readTree(xml, operations, &error);
    if (tree)
        trees_[key] = tree;
    else
        engine::logOnce("Behaviour tree %s cannot be used: %s", path.c_str(), error.c_str());
    return tree;
}

}  // namespace behaviour
