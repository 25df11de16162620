/*
 * Builds a node tree from a parsed scene file. readNodeGraphFromFile() fetches the document from
 * the cache, readNodeGraphFromData() prepares the load and catches its errors, and
 * readFileWithCleanUp() reads the sequences, the scripts and then the nodes. readSubScene() loads
 * an embedded scene with a child reader that has its own document and animation manager but adds
 * its results to the same maps as its parent. Once the outermost load is complete, the animation
 * managers are attached to their scene roots and the outermost auto-play sequence starts.
 */
#include "lumora/reader/ORVReader.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/files/FileCache.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/LumoraProtobufCache.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {
namespace {

// playAutoPlaySequence() leaves a player with this auto-play id idle.
constexpr int noSequence = -1;
constexpr std::string_view sceneExtension = ".lumora";
constexpr std::string_view batchedSceneExtension = ".batchlumora";

/// The raw contents of scene files.
engine::FileCache<std::shared_ptr<const std::vector<uint8_t>>> unparsedFiles;

void playAutoPlaySequence(ORVAnimationManager* player) {
    if (player->getAutoPlaySequenceId() != noSequence)
        player->runAnimationsForSequenceIdTweenDuration(player->getAutoPlaySequenceId(), 0);
}

}  // namespace

ORVReader* ORVReader::create(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner,
                             ORVSelectorResolver* resolver, NodeLoaderListener* listener) {
    ORVReader* const reader = new ORVReader(library, assigner, resolver, listener);
    // The caller has to retain the reader to keep it beyond the current autorelease pool.
    reader->autorelease();
    return reader;
}

// A null library is replaced by a new one that belongs to this reader.
ORVReader::ORVReader(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner,
                     ORVSelectorResolver* resolver, NodeLoaderListener* listener)
    : library_(library ? engine::RefPtr<NodeLoaderLibrary>(library) : engine::adopt(new NodeLoaderLibrary())),
      assigner_(assigner),
      resolver_(resolver),
      listener_(listener),
      remaining_(std::make_shared<Limits>()),
      animationManagers_(std::make_shared<AnimationManagers>()),
      scriptManagers_(std::make_shared<ScriptManagers>()) {
    init();
}

ORVReader::ORVReader() : ORVReader(nullptr, nullptr, nullptr, nullptr) {}

// Creates the reader of an embedded scene. The limits are shared rather than copied, so one set
// covers the whole load. The manager maps are not taken over here, because readFileWithCleanUp()
// receives them as arguments.
ORVReader::ORVReader(ORVReader* parent)
    : library_(parent->library_),
      assigner_(parent->assigner_),
      resolver_(parent->resolver_),
      listener_(parent->listener_),
      owner_(parent->owner_),
      embeddingDocuments_(parent->embeddingDocuments_),
      remaining_(parent->remaining_) {
    // Must come before setORVRootPath(), which passes the path on to the animation manager created
    // here.
    init();
    images_.loadedSheets = parent->images_.loadedSheets;
    images_.folder = parent->images_.folder;
    setORVRootPath(parent->images_.rootPath);
    setBatchAreaId(parent->images_.areaId);
    // Extends the chain of enclosing documents: if A embeds B and B embeds C, the reader of C
    // holds A and B.
    embeddingDocuments_.push_back(parent->document_);
}

ORVReader::~ORVReader() = default;

bool ORVReader::init() {
    animationManager_ = engine::adopt(new ORVAnimationManager());
    // A default that the loading methods replace with the size of the actual container.
    animationManager_->setRootContainerSize(engine::Director::getInstance()->getWinSize());
    return true;
}

void ORVReader::setDocument(const LumoraInfo::OrvFile* document) {
    document_ = document;
    // Points into the document without owning it, so the document must stay cached while the
    // reader uses it.
    strings_ = document ? document->stringcache().data() : nullptr;
    stringCount_ = document ? document->stringcache_size() : 0;
    // One empty slot per string. Loaders from a previous document must not remain, as the same
    // index now means another string.
    loaders_.assign(static_cast<size_t>(stringCount_), nullptr);
}

// ---- Settings

void ORVReader::setAnimationManager(ORVAnimationManager* manager) {
    // Set the manager before calling setORVRootPath() or setPlist(), since they pass their values
    // to the manager of that moment.
    animationManager_ = manager;
}

void ORVReader::setQuorvelOrvManager(QuorvelOrvManager* manager) {
    scriptManager_ = manager;
}

void ORVReader::setORVRootPath(const std::string& path) {
    images_.rootPath = path;
    animationManager_->setORVRootPath(path);
}

void ORVReader::setPlist(const std::set<std::string>& sheets, const std::set<std::string>& keys) {
    images_.plists = sheets;
    animationManager_->setReaderPlist(sheets, keys);
}

void ORVReader::setBatchAreaId(const std::string& areaId) {
    // An empty id does not turn batching off again. The constructor for embedded scenes relies on
    // this when its parent has no area.
    if (areaId.empty())
        return;
    images_.areaId = areaId;
    batched_ = true;
    // Sheets given through setPlist() take precedence over the merge result.
    if (images_.plists.empty())
        images_.plists = mtp::TexBatchService::getInstance()->getMergeResult(areaId).plists;
}

// ---- Files

engine::Node* ORVReader::readNodeGraphFromFile(const char* name, engine::RefCounted* owner) {
    return readNodeGraphFromFile(name, owner, engine::Director::getInstance()->getWinSize());
}

engine::Node* ORVReader::readNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                               const engine::Size& containerSize) {
    if (!name || !*name)
        return nullptr;
    std::string file = name;
    // "menu" becomes "menu.lumora", while "menu.batchlumora" stays as it is.
    if (file.find('.') == std::string::npos)
        file += sceneExtension;
    // Keeps a true value that setBatchAreaId() has set, whatever the extension.
    batched_ = batched_ || file.ends_with(batchedSceneExtension);
    // Has to be known before the nodes are read, because ORVBatchNode::setRootNode() uses the
    // player's file name as its listener key.
    animationManager_->setORVFileName(file);
    return readNodeGraphFromData(LumoraProtobufCache::getInstance()->addLumoraInfo(file), owner,
                                 containerSize);
}

engine::Node* ORVReader::readNodeGraphFromData(const LumoraInfo::OrvFile* document, engine::RefCounted* owner,
                                               const engine::Size& containerSize) {
    // The document may be null, as after a failed addLumoraInfo(); readFileWithCleanUp() then
    // returns null and so does this method.
    setDocument(document);
    owner_ = owner;
    animationManager_->setRootContainerSize(containerSize);
    animationManager_->setOwner(owner);
    *remaining_ = getLimits();

    engine::Node* root = nullptr;
    // A SceneLoadError from any depth of embedding ends up here, so one bad embedded scene makes
    // the whole load return null.
    try {
        root = readFileWithCleanUp(true, std::make_shared<AnimationManagers>(),
                                   std::make_shared<ScriptManagers>(), nullptr);
    } catch (const SceneLoadError& error) {
        engine::log("%s", error.what());
    }
    if (!root) {
        // Embedded scenes may have been added before the failure, so their managers are dropped.
        animationManagers_->clear();
        scriptManagers_->clear();
        return nullptr;
    }
    // Runs after cleanUpNodeGraph(), which would otherwise find these managers and stop at the
    // root. The map also holds the roots of the embedded scenes.
    for (const auto& [sceneRoot, player] : *animationManagers_)
        sceneRoot->setUserObject(player.get());
    playAutoPlaySequence(animationManager_.get());
    return root;
}

engine::Scene* ORVReader::createSceneWithNodeGraphFromFile(const char* name, engine::RefCounted* owner) {
    return createSceneWithNodeGraphFromFile(name, owner, engine::Director::getInstance()->getWinSize());
}

engine::Scene* ORVReader::createSceneWithNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                                           const engine::Size& containerSize) {
    engine::Scene* const scene = engine::Scene::create();
    // If loading fails, the caller still gets a scene, just without children.
    if (engine::Node* const root = readNodeGraphFromFile(name, owner, containerSize))
        scene->addChild(root);
    return scene;
}

engine::Node* ORVReader::readSubScene(const std::string& name, engine::Node* parent,
                                      const std::string& nodeKey) {
    // The stored extension is dropped, because the file on disk decides which one applies. With
    // the root path "ui/", the name "button.lumora" gives "ui/button", to which one of the two
    // scene extensions is added.
    const std::string path = deletePathExtension(images_.rootPath + name);
    std::string file = path + std::string(sceneExtension);
    // The plain file wins if both exist. If neither does, the batched name is tried and
    // addLumoraInfo() returns null.
    const bool isBatched = !engine::FileUtils::getInstance()->isRegularFile(file);
    if (isBatched)
        file = path + std::string(batchedSceneExtension);

    // The child reader is needed only during this call. Its animation manager lives on in the map
    // shared with the parent.
    const engine::RefPtr<ORVReader> reader = engine::adopt(new ORVReader(this));
    reader->setDocument(LumoraProtobufCache::getInstance()->addLumoraInfo(file));
    reader->batched_ = reader->batched_ || isBatched;
    const auto& embedding = reader->embeddingDocuments_;
    // The cache returns the same pointer for the same file, so comparing pointers finds a cycle.
    // If A embeds B and B embeds A, the second reader of A holds A and B and throws. Embedding B
    // twice side by side is fine, since only enclosing documents are in the list.
    if (reader->document_ && std::count(embedding.begin(), embedding.end(), reader->document_) > 0)
        throw SceneLoadError("Scene file " + file + " embeds itself");
    return readEmbeddedScene(*reader, file, parent, nodeKey);
}

engine::Node* ORVReader::readEmbeddedScene(ORVReader& reader, const std::string& file, engine::Node* parent,
                                           const std::string& nodeKey) {
    ORVAnimationManager* const player = reader.getAnimationManager();
    player->setOwner(owner_.get());
    // An embedded scene is laid out within its parent node, not within the window.
    player->setRootContainerSize(animationManager_->getContainerSize(parent));
    player->setORVFileName(file);

    // Clean-up is left to the outermost load. Passing this reader's own maps is what gathers the
    // managers of all levels in one place.
    engine::Node* const root = reader.readFileWithCleanUp(false, animationManagers_, scriptManagers_,
                                                          [&] { linkScriptManager(reader, nodeKey); });
    if (root)
        playAutoPlaySequence(player);
    return root;
}

engine::Node* ORVReader::readFileWithCleanUp(bool cleanUp, std::shared_ptr<AnimationManagers> players,
                                             std::shared_ptr<ScriptManagers> scriptManagers,
                                             const std::function<void()>& scriptsRead) {
    // From here on the reader adds to the caller's maps; for an embedded scene these are the ones
    // its parent uses.
    animationManagers_ = std::move(players);
    scriptManagers_ = std::move(scriptManagers);
    if (!document_)
        return nullptr;
    // A document that lists no languages leaves the current setting alone.
    if (!document_->optlans().empty()) {
        LocalizationMgrV2::getInstance()->setOptLans(
            {document_->optlans().begin(), document_->optlans().end()});
    }
    readSequences();
    if (batched_)
        readFrameNames();
    readFileLumora();
    // Runs after the scripts have been read and before any node exists, so that an embedded
    // scene's script manager is linked by the time its nodes load.
    if (scriptsRead)
        scriptsRead();
    engine::Node* const root = readNodeGraph(document_->root(), nullptr);
    if (!root)
        return nullptr;
    // Embedded scenes have already added their own entries while readNodeGraph() ran.
    animationManagers_->insert_or_assign(root, animationManager_);
    if (cleanUp)
        cleanUpNodeGraph(root);
    // Script updates start only now, when the whole tree of this scene has been built.
    if (scripted_)
        scriptManager_->parseTreeMapAndStartUpdate();
    return root;
}

// Collects the frame names without creating any nodes. Unlike readNodeGraphFromFile(), it adds no
// extension: a null name, or one without a dot such as "menu", returns false.
bool ORVReader::readFrameNamesFromFile(const char* name) {
    const std::string_view file = name ? name : "";
    if (file.find('.') == std::string_view::npos)
        return false;
    batched_ = batched_ || file.ends_with(batchedSceneExtension);
    owner_ = nullptr;
    setDocument(LumoraProtobufCache::getInstance()->addLumoraInfo(name));
    if (!document_)
        return false;
    readSequences();
    readFrameNames();
    return true;
}

// Adds to what sheetTable_ already holds. A sheet that is listed again gets its list of frames
// replaced, not extended.
void ORVReader::readFrameNames() {
    for (const auto& [sheet, frames] : document_->batchorv().frames())
        sheetTable_[sheet] = {frames.texturename().begin(), frames.texturename().end()};
    for (const std::string& picture : document_->batchorv().textures().texturename())
        sheetTable_[picture] = {picture};
}

// Clears the user objects from this node downwards. A node that already has an animation manager
// is skipped together with everything below it.
void ORVReader::cleanUpNodeGraph(engine::Node* node) {
    // A node may have read a scene of its own while it was loaded, which must keep its timelines.
    if (ORVAnimationManager::fromNode(node))
        return;
    node->setUserObject(nullptr);
    for (engine::Node* child : node->getChildren())
        cleanUpNodeGraph(child);
}

// Returns an empty vector rather than null if nothing could be read. The shared pointer keeps the
// bytes valid for the caller even after releaseAllORVFileCache().
std::shared_ptr<const std::vector<uint8_t>> ORVReader::getBytesFromORVFileByName(const std::string& name) {
    if (const auto* const known = unparsedFiles.find(name))
        return *known;
    const auto bytes =
        std::make_shared<const std::vector<uint8_t>>(engine::FileUtils::getInstance()->getDataFromFile(name));
    // Empty results are not kept, so a file that appears later is still found.
    if (!bytes->empty())
        unparsedFiles.add(name, bytes);
    return bytes;
}

void ORVReader::releaseAllORVFileCache() {
    unparsedFiles.clear();
}

// ---- Images

engine::SpriteFrame* ORVReader::getSpriteFrameByName(const std::string& frameName, const std::string& sheet,
                                                     bool useDefault) {
    return images_.find(frameName, sheet, useDefault);
}

engine::SpriteFrame* ORVReader::getFrameOfProperty(const std::string& frameName, const std::string& sheet) {
    return getSpriteFrameByName(frameName, sheet, true);
}

engine::SpriteFrame* ORVReader::getFrameOfTexture(const std::string& name) {
    return getSpriteFrameByName(name, "", true);
}

// ---- String and position helpers

std::string ORVReader::deletePathExtension(const std::string& path) {
    // "ui/menu.lumora" gives "ui/menu". Without a dot, rfind() returns npos and the whole path is
    // kept.
    return path.substr(0, path.rfind('.'));
}

// Here one type covers both axes, unlike the overload that takes a corner and a unit for each
// axis.
engine::Vec2 getAbsolutePosition(engine::Vec2 point, ORVReader::PositionType type,
                                 const engine::Size& container, const std::string& /*property*/) {
    switch (type) {
        case ORVReader::PositionType::BottomLeft:
            return point;
        case ORVReader::PositionType::TopLeft:
            return {point.x, container.height - point.y};
        case ORVReader::PositionType::TopRight:
            return {container.width - point.x, container.height - point.y};
        case ORVReader::PositionType::BottomRight:
            return {container.width - point.x, point.y};
        case ORVReader::PositionType::Percent:
            // Percentages are cut to whole points: 50 percent of a width of 333 is 166.5, which
            // becomes 166.
            return {std::trunc(container.width * point.x / 100),
                    std::trunc(container.height * point.y / 100)};
        case ORVReader::PositionType::MultiplyResolution:
            return point * ORVReader::getResolutionScale();
    }
    // Reached only for a value outside the enumeration, which gives the origin.
    return {};
}

}  // namespace lumora
