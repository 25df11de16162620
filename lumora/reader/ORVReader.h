#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"
#include "lumora/reader/Binding.h"
#include "lumora/reader/PropertyType.h"
#include "lumora/reader/SceneImages.h"
#include "lumora/reader/TargetType.h"

namespace engine {
class Node;
class Scene;
class SpriteFrame;
}  // namespace engine

namespace LumoraInfo {
class Keyframe;
class Node;
class OrvFile;
class Sequences;
}  // namespace LumoraInfo

namespace lumora {

class NodeLoaderLibrary;
class ORVAnimationManager;
class ORVFile;
class ORVKeyframe;
class ORVSequence;
class QuorvelOrvManager;

/// Aborts the loading of a scene and of all scenes that embed it; the message gives the reason. The outermost
/// reader catches and logs it, so it never reaches the game.
class SceneLoadError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Builds a node tree from a scene file. Create one reader per file; the nodes do not depend on the reader
/// and outlive it.
///
/// ORVReader.cpp opens files, ORVReaderNodes.cpp builds the nodes, ORVReaderBinding.cpp connects them to the
/// game's objects and to scripts, and ORVReaderTimelines.cpp reads the timelines.
class ORVReader : public engine::RefCounted {
public:
    using TargetType = lumora::TargetType;
    /// How a point in a timeline is measured relative to its container.
    enum class PositionType { BottomLeft, TopLeft, TopRight, BottomRight, Percent, MultiplyResolution };

    /// Maps from each scene root to its animation manager and to its script manager. They cover the outermost
    /// scene and all scenes that it embeds. The roots are not retained.
    using AnimationManagers = std::map<engine::Node*, engine::RefPtr<ORVAnimationManager>>;
    using ScriptManagers = std::map<engine::Node*, engine::RefPtr<QuorvelOrvManager>>;

    /// Returns a reader owned by the release pool. Retains `library`. The other three arguments may be null;
    /// they are not retained and must stay alive until reading has finished.
    static ORVReader* create(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner = nullptr,
                             ORVSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);

    ORVReader(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner, ORVSelectorResolver* resolver,
              NodeLoaderListener* listener);
    /// Creates a reader with no node loaders, which is sufficient for readFrameNamesFromFile().
    ORVReader();

    // ---- Reading

    /// Reads a scene and returns its root node, owned by the release pool. Returns null if `name` is null or
    /// empty, or if the file cannot be read, which is logged. ".lumora" is appended to a name without an
    /// extension. `owner` receives the scene's members and callbacks. The root is laid out relative to
    /// `containerSize`, which defaults to the window size.
    virtual engine::Node* readNodeGraphFromFile(const char* name, engine::RefCounted* owner = nullptr);
    virtual engine::Node* readNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                                const engine::Size& containerSize);
    engine::Node* readNodeGraphFromData(const LumoraInfo::OrvFile* document, engine::RefCounted* owner,
                                        const engine::Size& containerSize);
    /// Returns a new Scene whose only child is the file's root node. The Scene is empty if reading fails.
    engine::Scene* createSceneWithNodeGraphFromFile(const char* name, engine::RefCounted* owner = nullptr);
    engine::Scene* createSceneWithNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                                    const engine::Size& containerSize);
    /// Reads only the sequences and the image list of a batched scene, without creating nodes. Returns false
    /// if `name` has no extension or the file cannot be read.
    bool readFrameNamesFromFile(const char* name);
    /// Clears the user objects of the node and all its descendants, except in scenes that are already
    /// complete: those whose root has its animation manager.
    static void cleanUpNodeGraph(engine::Node* node);

    /// Returns the raw contents of the file, which are cached until a hot update replaces the file. Returns
    /// an empty vector if the file cannot be read; failures are not cached, so the next call tries again.
    static std::shared_ptr<const std::vector<uint8_t>> getBytesFromORVFileByName(const std::string& name);
    /// Empties the cache of raw contents. Returned pointers stay valid, and parsed scenes stay cached.
    static void releaseAllORVFileCache();

    // ---- For node loaders and the animation manager

    /// Reads an embedded scene, starts its auto-play sequence and returns its root. `parent` is the node that
    /// the root will be added to, and `nodeKey` identifies it to scripts. The extension of `name` is ignored.
    /// Returns null if the file cannot be read. Throws SceneLoadError if its content cannot be loaded.
    virtual engine::Node* readSubScene(const std::string& name, engine::Node* parent,
                                       const std::string& nodeKey);
    /// Returns an entry of the file's string table, or "" if `index` is out of range. The reference is valid
    /// as long as the parsed file.
    const std::string& readCachedString(int index) const {
        return index >= 0 && index < stringCount_ ? *strings_[index] : noString;
    }
    /// Returns the named sprite frame, loading its sprite sheet or image if needed. If the frame is missing
    /// and `useDefault` is set, falls back to the default empty image. Returns null if nothing is found.
    engine::SpriteFrame* getSpriteFrameByName(const std::string& frameName, const std::string& sheet,
                                              bool useDefault);
    /// Returns the named frame of a sprite sheet, loading the sheet if needed, or null if there is none.
    /// Image files do not count.
    engine::SpriteFrame* findFrameInSheets(const std::string& frameName, const std::string& sheet) {
        return images_.findFrame(frameName, sheet);
    }
    /// Returns the sprite frame of a node's property, or null if neither it nor the default exists.
    virtual engine::SpriteFrame* getFrameOfProperty(const std::string& frameName, const std::string& sheet);
    /// Returns the sprite frame that stands for the texture `name`, or null if the image file itself is to be
    /// loaded.
    virtual engine::SpriteFrame* getFrameOfTexture(const std::string& name);

    ORVAnimationManager* getAnimationManager() const { return animationManager_.get(); }
    void setAnimationManager(ORVAnimationManager* manager);
    std::shared_ptr<AnimationManagers> getAnimationManagers() const { return animationManagers_; }
    QuorvelOrvManager* getQuorvelOrvManager() const { return scriptManager_.get(); }
    /// Sets the manager that the nodes of a scene without scripts are registered with. A scene with scripts
    /// brings its own.
    void setQuorvelOrvManager(QuorvelOrvManager* manager);
    std::shared_ptr<ScriptManagers> getQuorvelOrvManagerMapPtr() const { return scriptManagers_; }
    /// Returns true if the file has scripting enabled.
    bool isQuorvelNode() const { return scripted_; }

    engine::RefCounted* getOwner() const { return owner_.get(); }
    /// Returns the object that a stored TargetType refers to, or null if there is none.
    engine::RefCounted* getTarget(int targetType) const;
    ORVMemberVariableAssigner* getORVMemberVariableAssigner() const { return assigner_; }
    ORVSelectorResolver* getORVSelectorResolver() const { return resolver_; }
    /// Returns the names of the animated properties of the node being read.
    const std::set<std::string>& getAnimatedProperties() const { return animatedProperties_; }
    /// Returns the paths of the sprite sheets that the file has named so far.
    const std::set<std::string>& getLoadedSpriteSheet() const { return images_.loadedSheets; }
    /// Loads a sprite sheet that the file names, unless that has been done before. Returns its path.
    std::string loadSpriteSheet(const std::string& sheet) { return images_.loadSheet(sheet); }

    /// Sets what precedes each path of a sprite sheet, image or scene in the file. Empty by default.
    void setORVRootPath(const std::string& path);
    const std::string& getORVRootPath() const { return images_.rootPath; }
    /// Sets the sprite sheets to look frames up in: `sheets` while reading and for timelines, `keys` when the
    /// scene's nodes are refreshed after a merge.
    void setPlist(const std::set<std::string>& sheets, const std::set<std::string>& keys);
    const std::set<std::string>& getPlist() const { return images_.plists; }
    /// Has the scene draw from the merged textures of that area. Does nothing if `areaId` is empty.
    void setBatchAreaId(const std::string& areaId);

    /// The factor for the positions and sizes that scene files give in points, 1 by default. All readers
    /// share it.
    static float getResolutionScale() { return resolutionScale_; }
    static void setResolutionScale(float scale) { resolutionScale_ = scale; }

    /// Returns the part of `path` before its last ".", which may stand in a folder's name.
    static std::string deletePathExtension(const std::string& path);

protected:
    /// How many nodes one read may create, and how deeply they may be nested. Embedded scenes count as parts
    /// of the scene, so that a few small files which embed each other many times cannot block the game.
    struct Limits {
        int nodes;
        int depth;
    };
    virtual Limits getLimits() const;

    /// Creates the reader for a scene that is embedded in the one `parent` is reading.
    explicit ORVReader(ORVReader* parent);
    ~ORVReader() override;

    /// Has the images in that folder, where the file lies, come before others of the same name. Embedded
    /// scenes use them, too. `folder` ends in "/".
    void preferImagesIn(const std::string& folder) { images_.folder = folder; }
    /// Sets the file to read, which must live as long as the reader. Null stands for one that is missing.
    void setDocument(const LumoraInfo::OrvFile* document);
    /// Reads the document of `reader` as a scene embedded in this one; see readSubScene(). `file` is its
    /// path.
    engine::Node* readEmbeddedScene(ORVReader& reader, const std::string& file, engine::Node* parent,
                                    const std::string& nodeKey);
    /// Creates the node and its descendants. Returns null if there is no loader for the node. Throws
    /// SceneLoadError if the scene exceeds its limits.
    virtual engine::Node* readNodeGraph(const LumoraInfo::Node& message, engine::Node* parent);
    virtual void reportMissingLoader(const LumoraInfo::Node& message) const;
    /// Whether every node passes its opacity on to its children.
    virtual bool cascadesOpacity() const { return true; }

    virtual void setRootNodeForOrtherManger(engine::Node* node);
    virtual void readAnimatedProperties(engine::Node* node, const LumoraInfo::Node& message);
    virtual void assignQuorvelName(const std::string& scriptName, const std::string& nodeKey,
                                   engine::Node* node);
    virtual void assignORVMemberVariable(int targetType, const std::string& memberName,
                                         const std::string& className, engine::Node* node);
    virtual void assignCustomProperty(NodeLoader* loader, engine::Node* node);

private:
    bool init();
    /// Builds the node tree and registers the scene's managers in the two maps. Calls `scriptsRead` after the
    /// script data is read and before the nodes are. May throw SceneLoadError.
    engine::Node* readFileWithCleanUp(bool cleanUp, std::shared_ptr<AnimationManagers> players,
                                      std::shared_ptr<ScriptManagers> scriptManagers,
                                      const std::function<void()>& scriptsRead);
    engine::Node* createNode(const LumoraInfo::Node& message, engine::Node* parent);
    NodeLoader* findLoader(const LumoraInfo::Node& message);
    engine::Node* replacePlaceholder(ORVFile* placeholder, const LumoraInfo::Node& message);
    void takeOverRoot(engine::Node* placeholder, engine::Node* root);
    /// Returns true only if the node is neither an ORVFile nor a NodeLoaderListener. A scene has long runs of
    /// nodes of the same type, so this saves most of the slower dynamic_casts.
    bool isOrdinary(const engine::Node& node) const;
    void notifyNodeLoaded(engine::Node* node, NodeLoader* loader);
    void linkScriptManager(const ORVReader& subScene, const std::string& nodeKey) const;
    const std::string& memberNameOf(const LumoraInfo::Node& message) const;
    void readSequences();
    void readCallbackKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message);
    void readSoundKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message);
    void readWiseKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message);
    void readShakeKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message);
    void readShake2KeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message);
    engine::RefPtr<ORVKeyframe> readKeyframe(ORVNodeProperty::PropertyType type,
                                             const LumoraInfo::Keyframe& message);
    void readFrameNames();
    void readFileLumora();

    static inline float resolutionScale_ = 1;
    static inline const std::string noString;

    // The loaders and bindings used for reading.
    engine::RefPtr<NodeLoaderLibrary> library_;
    ORVMemberVariableAssigner* assigner_ = nullptr;
    ORVSelectorResolver* resolver_ = nullptr;
    NodeLoaderListener* listener_ = nullptr;
    // The newest type of node that turned out to be neither an ORVFile nor a NodeLoaderListener.
    const std::type_info* ordinaryType_ = &typeid(void);
    engine::RefPtr<engine::RefCounted> owner_;

    // The parsed file, which is not owned. It normally belongs to LumoraProtobufCache.
    const LumoraInfo::OrvFile* document_ = nullptr;
    const std::string* const* strings_ = nullptr;
    int stringCount_ = 0;
    // Loaders cached by the string index of the class name, since most nodes of a scene share a few classes.
    std::vector<engine::RefPtr<NodeLoader>> loaders_;
    // The files that embed this one, used to detect a scene that embeds itself.
    std::vector<const LumoraInfo::OrvFile*> embeddingDocuments_;
    // What is left of the limits. The readers of embedded scenes share it.
    std::shared_ptr<Limits> remaining_;
    SceneImages images_;
    std::set<std::string> animatedProperties_;

    // The managers created while reading.
    engine::RefPtr<ORVAnimationManager> animationManager_;
    std::shared_ptr<AnimationManagers> animationManagers_;
    engine::RefPtr<QuorvelOrvManager> scriptManager_;
    std::shared_ptr<ScriptManagers> scriptManagers_;
    bool scripted_ = false;

    // Batched scenes draw from textures that are merged at run time.
    bool batched_ = false;
    std::unordered_map<std::string, std::vector<std::string>> sheetTable_;
};

/// Converts a point measured as `type` specifies to a position in the container. `property` is unused.
engine::Vec2 getAbsolutePosition(engine::Vec2 point, ORVReader::PositionType type,
                                 const engine::Size& container, const std::string& property);

}  // namespace lumora
