#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"
#include "engine/base/Value.h"
#include "engine/math/Geometry.h"
#include "lumora/reader/Binding.h"
#include "lumora/reader/PropertyType.h"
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

/// Ends the read of the outermost scene; its message says why. Never leaves the reader that the game called.
class SceneLoadError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Turns one scene file into a live tree of nodes. Made, used for one file, and released; what it built lives
/// on.
class ORVReader : public engine::RefCounted {
public:
    using TargetType = lumora::TargetType;
    /// How the timeline player stores a point relative to its container.
    enum class PositionType { BottomLeft, TopLeft, TopRight, BottomRight, Percent, MultiplyResolution };

    /// Scene root to the player of its timelines, and to its script manager, for all files of one read. The
    /// roots are not retained.
    using AnimationManagers = std::map<engine::Node*, engine::RefPtr<ORVAnimationManager>>;
    using ScriptManagers = std::map<engine::Node*, engine::RefPtr<QuorvelOrvManager>>;

    /// The library is retained; the other three may be null and must outlive the read.
    static ORVReader* create(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner = nullptr,
                             ORVSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);

    ORVReader(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner, ORVSelectorResolver* resolver,
              NodeLoaderListener* listener);
    /// Knows no node types: enough for readFrameNamesFromFile().
    ORVReader();

    // ---- Reading

    /// The root node of the scene, owned by the release pool; null, with a log line, when the file cannot be
    /// read. A name without an extension gets ".lumora". `owner` receives members and callbacks; positions
    /// are relative to `containerSize`, the window's size when none is given. A null or empty name gives
    /// null.
    engine::Node* readNodeGraphFromFile(const char* name, engine::RefCounted* owner = nullptr);
    engine::Node* readNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                        const engine::Size& containerSize);
    engine::Node* readNodeGraphFromData(const LumoraInfo::OrvFile* document, engine::RefCounted* owner,
                                        const engine::Size& containerSize);
    /// The same as the only child of a new scene, which is empty when the read fails.
    engine::Scene* createSceneWithNodeGraphFromFile(const char* name, engine::RefCounted* owner = nullptr);
    engine::Scene* createSceneWithNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                                    const engine::Size& containerSize);
    /// Reads only the timelines and the pictures of a batched scene; false when the file cannot be read.
    bool readFrameNamesFromFile(const char* name);
    /// Forgets the user objects of the node and of all below it.
    static void cleanUpNodeGraph(engine::Node* node);

    /// The unparsed file, read once for each name. Empty when it cannot be read: then the next call tries
    /// again.
    static std::shared_ptr<const std::vector<uint8_t>> getBytesFromORVFileByName(const std::string& name);
    /// Forgets those bytes; whoever holds some keeps them. Parsed scenes stay.
    static void releaseAllORVFileCache();

    // ---- For node loaders and the timeline player

    /// The root of a scene that the one being read embeds, with its timelines running; `parent` is the node
    /// that it will stand in, `nodeKey` names it for the scripts. The name's extension does not count. Null
    /// when the file cannot be read. Throws SceneLoadError.
    engine::Node* readSubScene(const std::string& name, engine::Node* parent, const std::string& nodeKey);
    /// An entry of the file's string table; "" when there is none. Lives as long as the parsed file.
    const std::string& readCachedString(int index) const {
        return index >= 0 && index < stringCount_ ? *strings_[index] : noString;
    }
    /// With `useDefault` a missing frame gives the default empty picture. Null when that is missing too.
    engine::SpriteFrame* getSpriteFrameByName(const std::string& frameName, const std::string& sheet,
                                              bool useDefault);
    /// The bitmap font to draw with: the reduced one of the scene's merged textures, if there is one, instead
    /// of `file`.
    std::string findFont(const std::string& file) const;

    ORVAnimationManager* getAnimationManager() const { return animationManager_.get(); }
    void setAnimationManager(ORVAnimationManager* manager);
    std::shared_ptr<AnimationManagers> getAnimationManagers() const { return animationManagers_; }
    void setAnimationManagers(std::shared_ptr<AnimationManagers> managers);
    QuorvelOrvManager* getQuorvelOrvManager() const { return scriptManager_.get(); }
    void setQuorvelOrvManager(QuorvelOrvManager* manager);
    std::shared_ptr<ScriptManagers> getQuorvelOrvManagerMapPtr() const { return scriptManagers_; }
    void setQuorvelOrvManagerMapPtr(std::shared_ptr<ScriptManagers> managers);
    /// Whether the file's scripts are on.
    bool isQuorvelNode() const { return scripted_; }

    engine::RefCounted* getOwner() const { return owner_.get(); }
    /// The object that a scene file means by a target; null when there is none.
    engine::RefCounted* getTarget(int targetType) const;
    ORVMemberVariableAssigner* getORVMemberVariableAssigner() const { return assigner_; }
    ORVSelectorResolver* getORVSelectorResolver() const { return resolver_; }
    /// The names of the properties that timelines animate on the node being read.
    const std::set<std::string>& getAnimatedProperties() const { return animatedProperties_; }
    /// The sheets that this reader has loaded; loaders add theirs.
    std::set<std::string>& getLoadedSpriteSheet() { return loadedSheets_; }

    void setORVRootPath(const std::string& path);
    const std::string& getORVRootPath() const { return rootPath_; }
    void setPlist(const std::set<std::string>& sheets, const std::set<std::string>& keys);
    const std::set<std::string>& getPlist() const { return atlasKeys_; }
    void setBatchAreaId(const std::string& areaId);
    const std::string& getBatchAreaId() const { return areaId_; }

    static float getResolutionScale() { return resolutionScale_; }
    static void setResolutionScale(float scale) { resolutionScale_ = scale; }

    static std::string lastPathComponent(const std::string& path);
    static std::string deletePathExtension(const std::string& path);
    static std::string toLowerCase(std::string text);
    static bool endsWith(std::string_view text, std::string_view suffix);

    // ---- Lists for a script-controlled owner; only recorded. Nodes are retained.

    /// Scripts never take a scene over in this system, so reading adds nothing to the lists.
    bool isJSControlled() const { return false; }
    void addOwnerCallbackName(const std::string& name) { ownerCallbackNames_.emplace_back(name); }
    void addOwnerCallbackNode(engine::Node* node);
    void addOwnerCallbackControlEvents(int events) { ownerCallbackControlEvents_.emplace_back(events); }
    void addOwnerOutletName(const std::string& name) { ownerOutletNames_.emplace_back(name); }
    void addOwnerOutletNode(engine::Node* node);
    const engine::ValueVector& getOwnerCallbackNames() const { return ownerCallbackNames_; }
    const engine::RefVector<engine::Node>& getOwnerCallbackNodes() const { return ownerCallbackNodes_; }
    const engine::ValueVector& getOwnerCallbackControlEvents() const { return ownerCallbackControlEvents_; }
    const engine::ValueVector& getOwnerOutletNames() const { return ownerOutletNames_; }
    const engine::RefVector<engine::Node>& getOwnerOutletNodes() const { return ownerOutletNodes_; }

protected:
    ~ORVReader() override;

    virtual void setRootNodeForOrtherManger(engine::Node* node);
    virtual void readAnimatedProperties(engine::Node* node, const LumoraInfo::Node& message);
    virtual void assignQuorvelName(const std::string& scriptName, const std::string& nodeKey,
                                   engine::Node* node);
    virtual void assignORVMemberVariable(int targetType, const std::string& memberName,
                                         const std::string& className, engine::Node* node);
    virtual void assignCustomProperty(NodeLoader* loader, engine::Node* node);

private:
    /// Reads a file that `parent`'s scene embeds.
    explicit ORVReader(ORVReader* parent);

    bool init();
    void setDocument(const LumoraInfo::OrvFile* document);
    /// Enters the scene into the two maps. `scriptsRead` is called before the nodes are read. Throws
    /// SceneLoadError.
    engine::Node* readFileWithCleanUp(bool cleanUp, std::shared_ptr<AnimationManagers> players,
                                      std::shared_ptr<ScriptManagers> scriptManagers,
                                      const std::function<void()>& scriptsRead);
    engine::Node* readNodeGraph(const LumoraInfo::Node& message, engine::Node* parent);
    NodeLoader* findLoader(const LumoraInfo::Node& message);
    engine::Node* replacePlaceholder(ORVFile* placeholder, const LumoraInfo::Node& message);
    void takeOverRoot(engine::Node* placeholder, engine::Node* root);
    void notifyNodeLoaded(engine::Node* node, NodeLoader* loader) const;
    void linkScriptManager(const ORVReader& subScene, const std::string& nodeKey) const;
    engine::SpriteFrame* findSpriteFrameInSheets(const std::string& frameName, const std::string& sheet);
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

    // What it reads with.
    engine::RefPtr<NodeLoaderLibrary> library_;
    ORVMemberVariableAssigner* assigner_ = nullptr;
    ORVSelectorResolver* resolver_ = nullptr;
    NodeLoaderListener* listener_ = nullptr;
    engine::RefPtr<engine::RefCounted> owner_;
    std::string rootPath_;

    // The file. It belongs to the parsed-scene cache.
    const LumoraInfo::OrvFile* document_ = nullptr;
    const std::string* const* strings_ = nullptr;
    int stringCount_ = 0;
    // By the index of the type's name: most nodes of a scene are of few types.
    std::vector<engine::RefPtr<NodeLoader>> loaders_;
    // The files around this one: a scene that embeds itself must end.
    std::vector<const LumoraInfo::OrvFile*> embeddingDocuments_;
    std::set<std::string> loadedSheets_;
    std::set<std::string> animatedProperties_;

    // What it builds.
    engine::RefPtr<ORVAnimationManager> animationManager_;
    std::shared_ptr<AnimationManagers> animationManagers_;
    engine::RefPtr<QuorvelOrvManager> scriptManager_;
    std::shared_ptr<ScriptManagers> scriptManagers_;
    bool scripted_ = false;

    // Batched scenes draw from textures that are merged at run time.
    bool batched_ = false;
    std::string areaId_;
    std::set<std::string> atlasKeys_;
    std::unordered_map<std::string, std::vector<std::string>> sheetTable_;

    engine::ValueVector ownerCallbackNames_;
    engine::ValueVector ownerCallbackControlEvents_;
    engine::ValueVector ownerOutletNames_;
    engine::RefVector<engine::Node> ownerCallbackNodes_;
    engine::RefVector<engine::Node> ownerOutletNodes_;
};

/// The point in its container's space. The string is not used.
engine::Vec2 getAbsolutePosition(engine::Vec2 point, ORVReader::PositionType type,
                                 const engine::Size& container, const std::string& property);

}  // namespace lumora
