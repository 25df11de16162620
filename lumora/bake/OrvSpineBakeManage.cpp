/*
 * Keeps the baked animations that nodes look up by file name, whether loaded from disk or just
 * captured. Loading, directly or through the worker, stores a file under its full name and makes
 * it the latest for its short name, which is the one that lookups use. Captures go from
 * startBake() through setCurrentAnimationBakeModel() to endBakeSaveToFile(), and take precedence
 * over files of the same name. The maps have no lock: the worker only builds the BakeFile, and the
 * main thread stores it.
 */
#include "lumora/bake/OrvSpineBakeManage.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/WeakPtr.h"
#include "engine/files/FileUtils.h"
#include "lumora/bake/OrvAnimationBakeModel.h"
#include "lumora/proto/OrvSpineBakeProto.pb.h"

namespace {

// The outer pointer lasts for the whole process, while the manager inside can be destroyed by
// destoryInstance() and created anew by getInstance().
std::unique_ptr<OrvSpineBakeManage>& instance() {
    // Never destroyed, because the models may be needed until the process ends.
    static auto* const manager = new std::unique_ptr<OrvSpineBakeManage>();
    return *manager;
}

/// Returns the full path of a file, or "" if it does not exist.
std::string findBakeFile(const std::string& name) {
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::string path = files->fullPathForFilename(name);
    return files->isRegularFile(path) ? path : "";
}

// Reading by ranges needs both the caller's wish and a disabled cache setting; otherwise the whole
// file is read.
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

// Loads still running on the worker find their weak pointer empty afterwards and drop their
// result.
void OrvSpineBakeManage::destoryInstance() {
    instance().reset();
}

// ---- Playing

std::shared_ptr<BakeFile> OrvSpineBakeManage::loadAnimationFile(const std::string& fileName,
                                                                const std::string& folder, bool byRanges) {
    // `folder` is joined without a separator, so it must end with one, unlike the folder for
    // endBakeSaveToFile().
    const std::string name = folder + fileName + std::string(bakeFileSuffix);
    Namesakes& namesakes = files_[fileName];
    // A known file becomes the latest again. If "hero" was loaded from folder a and then b, asking
    // for a once more makes lookups of "hero" use a. `byRanges` has no effect here.
    if (const std::shared_ptr<BakeFile>* const known = namesakes.byFolder.find(name))
        return namesakes.latest = *known;
    const std::string path = findBakeFile(name);
    // The caller gets an empty file rather than null. It is not stored, so a later call searches
    // the disk again.
    if (path.empty())
        return std::make_shared<BakeFile>();
    const auto file = std::make_shared<BakeFile>(path, accessFor(byRanges));
    // A file without animations is returned but not stored, so it cannot replace a usable one as
    // the latest.
    if (file->hasAnimations())
        namesakes.latest = *namesakes.byFolder.add(name, file);
    return file;
}

void OrvSpineBakeManage::loadAnimationFileAsync(const std::string& fileName, const std::string& folder,
                                                bool byRanges) {
    const std::string name = folder + fileName + std::string(bakeFileSuffix);
    const std::string path = findBakeFile(name);
    // Unlike loadAnimationFile(), this leaves the latest file as it is when the requested one is
    // already known.
    if (path.empty() || files_[fileName].byFolder.find(name))
        return;
    const engine::WeakPtr<OrvSpineBakeManage> manager(this);
    // `access` is computed while the lambda is created, so the configuration is read on the
    // calling thread. The strings are captured as copies, because the caller's may be gone when
    // the worker runs.
    worker_.run([=, access = accessFor(byRanges)] {
        auto file = std::make_shared<BakeFile>(path, access);
        // Moved, because from here on the file belongs to the main thread.
        engine::performOnMainThread([=, file = std::move(file)] {
            if (!manager)
                return;
            // A hot update may have put another file in its place meanwhile.
            if (findBakeFile(name) != path) {
                // Drops the file just read and starts over with the path that is valid now.
                manager->loadAnimationFileAsync(fileName, folder, byRanges);
                return;
            }
            Namesakes& namesakes = manager->files_[fileName];
            // A direct load may have stored the same file meanwhile. That one stays, and this copy
            // is discarded.
            if (file->hasAnimations() && !namesakes.byFolder.find(name))
                namesakes.latest = *namesakes.byFolder.add(name, file);
        });
    });
}

std::shared_ptr<BakeFile> OrvSpineBakeManage::findFile(const std::string& fileName) const {
    const auto found = files_.find(fileName);
    return found == files_.end() ? nullptr : found->second.latest;
}

OrvAnimationBakeModel* OrvSpineBakeManage::getAnimateByName(const std::string& fileName,
                                                            const std::string& animationName) {
    // A captured name hides the file of that name completely: an animation missing from the
    // capture gives null, even if the file has it. This holds from startBake() on, before any
    // model is added.
    if (const auto captured = captured_.find(fileName); captured != captured_.end()) {
        const auto model = captured->second.find(animationName);
        return model == captured->second.end() ? nullptr : model->second.get();
    }
    const std::shared_ptr<BakeFile> file = findFile(fileName);
    return file ? file->getAnimation(animationName) : nullptr;
}

void OrvSpineBakeManage::fetchAnimations(const std::string& fileName, std::vector<std::string>* names) const {
    if (const std::shared_ptr<BakeFile> file = findFile(fileName))
        file->fetchAnimations(names);
}

void OrvSpineBakeManage::releaseAimationFile(const std::string& fileName) {
    // Gives up the manager's own references only; files that callers hold as shared pointers live
    // on. An asynchronous load still under way stores its file again when it ends.
    files_.erase(fileName);
    captured_.erase(fileName);
}

// ---- Capturing

void OrvSpineBakeManage::startBake(const std::string& name) {
    bakeName_ = name;
    // Keeps the animations already captured under this name, so a capture can be continued.
    captured_.try_emplace(name);
}

void OrvSpineBakeManage::setCurrentAnimationBakeModel(const std::string& animationName,
                                                      OrvAnimationBakeModel* model) {
    // The first model captured for an animation name stays; a later one with the same name is
    // ignored.
    captured_[bakeName_].try_emplace(animationName, model);
}

// Writes all captures, not just the one started last, and keeps them in memory, so they can still
// be played. Models added before any startBake() are stored under an empty name and left out.
void OrvSpineBakeManage::endBakeSaveToFile(const std::string& folder) {
    for (const auto& [name, animations] : captured_) {
        if (!name.empty())
            OrvBakeSpineIO::getInstance()->write(folder + "/" + name + std::string(bakeFileSuffix),
                                                 animations);
    }
}
