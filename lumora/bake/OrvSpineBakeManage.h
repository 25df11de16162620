#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Trackable.h"
#include "engine/files/FileCache.h"
#include "engine/schedule/WorkerThread.h"
#include "lumora/bake/BakeFile.h"
#include "lumora/bake/OrvBakeSpineIO.h"

/// The ending of bake files. The names that OrvSpineBakeManage takes leave it out.
inline constexpr std::string_view bakeFileSuffix = ".obk";

/// All baked animations of the process. It reads bake files, and builds the model of an animation when it is
/// first asked for. Every node that plays the animation shares that model. Main thread only.
///
/// Files of the same name may lie in different folders. A name without a folder means the one of them that
/// was loaded last. If a hot update replaces a file, the next node that loads it gets the new one, and
/// whoever has the old one keeps it.
class OrvSpineBakeManage : public engine::Trackable {
public:
    /// Returns the instance, which is created on first use.
    static OrvSpineBakeManage* getInstance();
    /// Destroys the instance, if there is one. This waits for a file that the worker thread is reading.
    static void destoryInstance();

    // ---- Playing

    /// Reads the file `folder` + `fileName` + ".obk". `folder` ends in "/", or is empty for a file on the
    /// search paths. If `byRanges` is true and EngineConfig::isCharacterObkCache() is false, only the file's
    /// index is read now, and each animation when it is first asked for.
    ///
    /// Returns the file, which is read only once. If it is missing or cannot be read, returns one without
    /// animations, and tries again the next time.
    std::shared_ptr<BakeFile> loadAnimationFile(const std::string& fileName, const std::string& folder,
                                                bool byRanges);
    /// Works like loadAnimationFile(), but reads on a worker thread. The animations can be used from the
    /// frame after that.
    void loadAnimationFileAsync(const std::string& fileName, const std::string& folder, bool byRanges);

    /// Returns the loaded file of this name, or null if there is none.
    std::shared_ptr<BakeFile> findFile(const std::string& fileName) const;
    /// Returns the model of an animation, which belongs to the file. Returns null if the file is not loaded,
    /// or if it has no such animation or only a damaged one.
    OrvAnimationBakeModel* getAnimateByName(const std::string& fileName, const std::string& animationName);
    /// Appends the name of every animation in the file.
    void fetchAnimations(const std::string& fileName, std::vector<std::string>* names) const;
    /// Forgets the files of this name, in whatever folder. The nodes that play from them keep them.
    void releaseAimationFile(const std::string& fileName);

    // ---- Capturing

    /// Notes that this process is a tool that captures animations, and not the game. That changes nothing in
    /// how the manager works.
    void setInLumoraToolMode() { inLumoraToolMode_ = true; }
    bool isInLumoraToolMode() const { return inLumoraToolMode_; }
    /// Chooses the bake file that the models captured from now on belong to. Until it is released, they hide
    /// those of a loaded file of this name.
    void startBake(const std::string& name);
    /// Adds a captured model to the chosen bake file and retains it. Does nothing if the file already has an
    /// animation of this name.
    void setCurrentAnimationBakeModel(const std::string& animationName, OrvAnimationBakeModel* model);
    /// Writes every bake file that startBake() has named, as `folder` + "/" + name + ".obk". To play one,
    /// release it and load it from there.
    void endBakeSaveToFile(const std::string& folder);

private:
    /// The loaded files of one name.
    struct Namesakes {
        engine::FileCache<std::shared_ptr<BakeFile>> byFolder;
        std::shared_ptr<BakeFile> latest;
    };

    std::unordered_map<std::string, Namesakes> files_;                      ///< by name
    std::unordered_map<std::string, OrvBakeSpineIO::Animations> captured_;  ///< by name
    std::string bakeName_;
    bool inLumoraToolMode_ = false;
    engine::WorkerThread worker_;
};
