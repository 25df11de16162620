#include "lumora/bake/OrvSpineBakeManage.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/WeakPtr.h"
#include "engine/files/FileUtils.h"
#include "lumora/bake/OrvAnimationBakeModel.h"
#include "lumora/proto/OrvSpineBakeProto.pb.h"

namespace {

std::unique_ptr<OrvSpineBakeManage>& instance() {
    // Never destroyed, because the models may be needed until the process ends.
    static auto* const manager = new std::unique_ptr<OrvSpineBakeManage>();
    return *manager;
}

/// Returns the full path of a bake file, or "" if it does not exist.
std::string findBakeFile(const std::string& fileName, const std::string& folder) {
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::string path = files->fullPathForFilename(folder + fileName + std::string(bakeFileSuffix));
    return files->isRegularFile(path) ? path : "";
}

BakeFile::Access accessFor(bool byRanges) {
    return byRanges && !EngineConfig::isCharacterObkCache() ? BakeFile::Access::Ranges
                                                            : BakeFile::Access::Whole;
}

}  // namespace

OrvSpineBakeManage* OrvSpineBakeManage::getInstance() {
    std::unique_ptr<OrvSpineBakeManage>& manager = instance();
    if (!manager)
        manager = std::make_unique<OrvSpineBakeManage>();
    return manager.get();
}

void OrvSpineBakeManage::destoryInstance() {
    instance().reset();
}

// ---- Playing

void OrvSpineBakeManage::loadAnimationFile(const std::string& fileName, const std::string& folder,
                                           bool byRanges) {
    if (isKnown(fileName))
        return;
    Entry& entry = entries_[fileName];
    const std::string path = findBakeFile(fileName, folder);
    if (!path.empty())
        entry.file = BakeFile(path, accessFor(byRanges));
}

void OrvSpineBakeManage::loadAnimationFileAsync(const std::string& fileName, const std::string& folder,
                                                bool byRanges) {
    if (isKnown(fileName))
        return;
    const std::string path = findBakeFile(fileName, folder);
    if (path.empty())
        return;
    const engine::WeakPtr<OrvSpineBakeManage> manager(this);
    worker_.run([manager, fileName, path, access = accessFor(byRanges)] {
        // Shared, because a closure must be copyable.
        const auto file = std::make_shared<BakeFile>(path, access);
        engine::performOnMainThread([manager, fileName, file] {
            if (manager && !manager->isKnown(fileName))
                manager->entries_[fileName].file = std::move(*file);
        });
    });
}

OrvAnimationBakeModel* OrvSpineBakeManage::getAnimateByName(const std::string& fileName,
                                                            const std::string& animationName) {
    const auto found = entries_.find(fileName);
    if (found == entries_.end())
        return nullptr;
    Entry& entry = found->second;
    if (const auto model = entry.models.find(animationName); model != entry.models.end())
        return model->second.get();
    if (!entry.file.contains(animationName))
        return nullptr;

    OrvSpineBakeProto::OrvAnimationBakeModel record;
    auto model = engine::adopt(new OrvAnimationBakeModel("", animationName));
    if (!entry.file.read(animationName, &record) ||
        !OrvBakeSpineIO::getInstance()->readAnimationBakeModel(record, model.get()))
        model = nullptr;
    return entry.models.emplace(animationName, model).first->second.get();
}

void OrvSpineBakeManage::fetchAnimations(const std::string& fileName, std::vector<std::string>* names) const {
    if (const auto found = entries_.find(fileName); found != entries_.end())
        found->second.file.fetchAnimations(names);
}

void OrvSpineBakeManage::releaseAimationFile(const std::string& fileName) {
    entries_.erase(fileName);
}

// ---- Capturing

void OrvSpineBakeManage::startBake(const std::string& name) {
    bakeName_ = name;
    Entry& entry = entries_[name];
    if (!entry.captured)
        entry = Entry();
    entry.captured = true;
}

void OrvSpineBakeManage::setCurrentAnimationBakeModel(const std::string& animationName,
                                                      OrvAnimationBakeModel* model) {
    entries_[bakeName_].models.try_emplace(animationName, model);
}

void OrvSpineBakeManage::endBakeSaveToFile(const std::string& folder) {
    for (const auto& [name, entry] : entries_) {
        if (entry.captured && !name.empty())
            OrvBakeSpineIO::getInstance()->write(folder + "/" + name + std::string(bakeFileSuffix),
                                                 entry.models);
    }
}
