#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Trackable.h"
#include "engine/schedule/WorkerThread.h"
#include "lumora/bake/BakeFile.h"
#include "lumora/bake/OrvBakeSpineIO.h"

/// The ending of bake files. The names that OrvSpineBakeManage takes leave it out.
inline constexpr std::string_view bakeFileSuffix = ".obk";

/// All baked animations of the process. It reads bake files, and builds the model of an animation when it is
/// first asked for. Every node that plays the animation shares that model.
///
/// A file is known by its name without folder and suffix, so files of the same name in different folders
/// cannot be used at the same time. Main thread only.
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
    /// Does nothing if the file is already known. A file that cannot be read becomes known too, as one
    /// without animations, and is not looked for again until it is released.
    void loadAnimationFile(const std::string& fileName, const std::string& folder, bool byRanges);
    /// Works like loadAnimationFile(), but reads on a worker thread. The animations can be used from the
    /// frame after that. A missing file stays unknown.
    void loadAnimationFileAsync(const std::string& fileName, const std::string& folder, bool byRanges);

    /// Returns the model of an animation, which the manager owns until the file is released. Returns null if
    /// the file is not loaded, or if it has no such animation or only a damaged one.
    OrvAnimationBakeModel* getAnimateByName(const std::string& fileName, const std::string& animationName);
    /// Appends the name of every animation in the file.
    void fetchAnimations(const std::string& fileName, std::vector<std::string>* names) const;
    /// Forgets the file and releases its models. A node that is playing one retains it until it switches to
    /// another.
    void releaseAimationFile(const std::string& fileName);

    // ---- Capturing

    /// Notes that this process is a tool that captures animations, and not the game. That changes nothing in
    /// how the manager works.
    void setInLumoraToolMode() { inLumoraToolMode_ = true; }
    bool isInLumoraToolMode() const { return inLumoraToolMode_; }
    /// Chooses the bake file that the models captured from now on belong to. If a file of this name was
    /// loaded, it is released first.
    void startBake(const std::string& name);
    /// Adds a captured model to the chosen bake file and retains it. Does nothing if the file already has an
    /// animation of this name.
    void setCurrentAnimationBakeModel(const std::string& animationName, OrvAnimationBakeModel* model);
    /// Writes every bake file that startBake() has named, as `folder` + "/" + name + ".obk". To play one,
    /// release it and load it from there.
    void endBakeSaveToFile(const std::string& folder);

private:
    struct Entry {
        BakeFile file;
        OrvBakeSpineIO::Animations models;  ///< those that were asked for or captured; null if damaged
        bool captured = false;              ///< startBake() has named it
    };

    bool isKnown(const std::string& fileName) const { return entries_.count(fileName) > 0; }

    std::unordered_map<std::string, Entry> entries_;  ///< by file name
    std::string bakeName_;
    bool inLumoraToolMode_ = false;
    engine::WorkerThread worker_;
};
