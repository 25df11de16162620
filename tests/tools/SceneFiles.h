#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/tools/SceneBuilder.h"
#include "tests/tools/TestAssets.h"

/// Writes the scenes that a test describes into a TestAssets folder, where the game's screens find them by
/// name, and reads them back.
class SceneFiles {
public:
    /// `folder` must outlive this object.
    explicit SceneFiles(const TestAssets& folder);
    /// Empties the cache of parsed scene files.
    ~SceneFiles();
    SceneFiles(const SceneFiles&) = delete;
    SceneFiles& operator=(const SceneFiles&) = delete;

    /// Writes `scene` as the file `name`, as a binary scene if that ends in ".ccbi". Replacing a file that
    /// was already read has no effect on later reads, because parsed files are cached.
    void save(const std::string& name, const lumora::SceneBuilder& scene) const;
    /// Reads the file `name` with a new reader. Returns its root node, which the release pool owns, or null.
    engine::Node* read(const std::string& name, engine::RefCounted* owner = nullptr);
    /// Saves `scene` under a new name and reads it.
    engine::Node* read(const lumora::SceneBuilder& scene, engine::RefCounted* owner = nullptr);

    /// The node types that read() knows: the built-in ones, and those that the test registers.
    const engine::RefPtr<lumora::NodeLoaderLibrary> library;
    /// The reader of the latest read().
    engine::RefPtr<lumora::ORVReader> reader;
    /// The delegates that read() passes to its reader. They are not owned.
    lumora::ORVMemberVariableAssigner* assigner = nullptr;
    lumora::ORVSelectorResolver* resolver = nullptr;
    lumora::NodeLoaderListener* listener = nullptr;

private:
    const TestAssets& folder_;
    int unnamedScenes_ = 0;
};
