#include "lumora/reader/ORVReader.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <typeinfo>

#include "engine/app/Director.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "engine_ext/texmerge/MergeRoot.h"
#include "engine_ext/texmerge/TexBatchService.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/nodes/ORVBatchNode.h"
#include "lumora/nodes/ORVFile.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/LumoraProtobufCache.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {
namespace {

constexpr int noSequence = -1;
constexpr std::string_view sceneExtension = ".lumora";
constexpr std::string_view batchedSceneExtension = ".batchlumora";

/// The raw contents of scene files, keyed by the name that the caller passed.
std::unordered_map<std::string, std::shared_ptr<const std::vector<uint8_t>>> unparsedFiles;

engine::SpriteFrame* loadPicture(const std::string& path) {
    return path.empty() ? nullptr : engine::SpriteFrame::create(path);
}

void playAutoPlaySequence(ORVAnimationManager* player) {
    if (player->getAutoPlaySequenceId() != noSequence)
        player->runAnimationsForSequenceIdTweenDuration(player->getAutoPlaySequenceId(), 0);
}

}  // namespace

ORVReader* ORVReader::create(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner,
                             ORVSelectorResolver* resolver, NodeLoaderListener* listener) {
    ORVReader* const reader = new ORVReader(library, assigner, resolver, listener);
    reader->autorelease();
    return reader;
}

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

ORVReader::ORVReader(ORVReader* parent)
    : library_(parent->library_),
      assigner_(parent->assigner_),
      resolver_(parent->resolver_),
      listener_(parent->listener_),
      owner_(parent->owner_),
      embeddingDocuments_(parent->embeddingDocuments_),
      remaining_(parent->remaining_),
      loadedSheets_(parent->loadedSheets_) {
    init();
    setORVRootPath(parent->rootPath_);
    setBatchAreaId(parent->areaId_);
    embeddingDocuments_.push_back(parent->document_);
}

ORVReader::~ORVReader() = default;

bool ORVReader::init() {
    animationManager_ = engine::adopt(new ORVAnimationManager());
    animationManager_->setRootContainerSize(engine::Director::getInstance()->getWinSize());
    return true;
}

void ORVReader::setDocument(const LumoraInfo::OrvFile* document) {
    document_ = document;
    strings_ = document ? document->stringcache().data() : nullptr;
    stringCount_ = document ? document->stringcache_size() : 0;
    loaders_.assign(static_cast<size_t>(stringCount_), nullptr);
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
    if (file.find('.') == std::string::npos)
        file += sceneExtension;
    batched_ = batched_ || file.ends_with(batchedSceneExtension);
    animationManager_->setORVFileName(file);
    return readNodeGraphFromData(LumoraProtobufCache::getInstance()->addLumoraInfo(file), owner,
                                 containerSize);
}

engine::Node* ORVReader::readNodeGraphFromData(const LumoraInfo::OrvFile* document, engine::RefCounted* owner,
                                               const engine::Size& containerSize) {
    setDocument(document);
    owner_ = owner;
    animationManager_->setRootContainerSize(containerSize);
    animationManager_->setOwner(owner);
    *remaining_ = getLimits();

    engine::Node* root = nullptr;
    try {
        root = readFileWithCleanUp(true, std::make_shared<AnimationManagers>(),
                                   std::make_shared<ScriptManagers>(), nullptr);
    } catch (const SceneLoadError& error) {
        engine::log("%s", error.what());
    }
    if (!root) {
        animationManagers_->clear();
        scriptManagers_->clear();
        return nullptr;
    }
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
    if (engine::Node* const root = readNodeGraphFromFile(name, owner, containerSize))
        scene->addChild(root);
    return scene;
}

engine::Node* ORVReader::readSubScene(const std::string& name, engine::Node* parent,
                                      const std::string& nodeKey) {
    const std::string path = deletePathExtension(rootPath_ + name);
    std::string file = path + std::string(sceneExtension);
    const bool isBatched = !engine::FileUtils::getInstance()->isRegularFile(file);
    if (isBatched)
        file = path + std::string(batchedSceneExtension);

    const engine::RefPtr<ORVReader> reader = engine::adopt(new ORVReader(this));
    reader->setDocument(LumoraProtobufCache::getInstance()->addLumoraInfo(file));
    reader->batched_ = reader->batched_ || isBatched;
    const auto& embedding = reader->embeddingDocuments_;
    if (reader->document_ && std::count(embedding.begin(), embedding.end(), reader->document_) > 0)
        throw SceneLoadError("Scene file " + file + " embeds itself");
    return readEmbeddedScene(*reader, file, parent, nodeKey);
}

engine::Node* ORVReader::readEmbeddedScene(ORVReader& reader, const std::string& file, engine::Node* parent,
                                           const std::string& nodeKey) {
    ORVAnimationManager* const player = reader.getAnimationManager();
    player->setOwner(owner_.get());
    player->setRootContainerSize(animationManager_->getContainerSize(parent));
    player->setORVFileName(file);

    engine::Node* const root = reader.readFileWithCleanUp(false, animationManagers_, scriptManagers_,
                                                          [&] { linkScriptManager(reader, nodeKey); });
    if (root)
        playAutoPlaySequence(player);
    return root;
}

engine::Node* ORVReader::readFileWithCleanUp(bool cleanUp, std::shared_ptr<AnimationManagers> players,
                                             std::shared_ptr<ScriptManagers> scriptManagers,
                                             const std::function<void()>& scriptsRead) {
    animationManagers_ = std::move(players);
    scriptManagers_ = std::move(scriptManagers);
    if (!document_)
        return nullptr;
    if (!document_->optlans().empty()) {
        LocalizationMgrV2::getInstance()->setOptLans(
            {document_->optlans().begin(), document_->optlans().end()});
    }
    readSequences();
    if (batched_)
        readFrameNames();
    readFileLumora();
    if (scriptsRead)
        scriptsRead();
    engine::Node* const root = readNodeGraph(document_->root(), nullptr);
    if (!root)
        return nullptr;
    animationManagers_->insert_or_assign(root, animationManager_);
    if (cleanUp)
        cleanUpNodeGraph(root);
    if (scripted_)
        scriptManager_->parseTreeMapAndStartUpdate();
    return root;
}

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

void ORVReader::readFrameNames() {
    for (const auto& [sheet, frames] : document_->batchorv().frames())
        sheetTable_[sheet] = {frames.texturename().begin(), frames.texturename().end()};
    for (const std::string& picture : document_->batchorv().textures().texturename())
        sheetTable_[picture] = {picture};
}

void ORVReader::cleanUpNodeGraph(engine::Node* node) {
    node->setUserObject(nullptr);
    for (engine::Node* child : node->getChildren())
        cleanUpNodeGraph(child);
}

std::shared_ptr<const std::vector<uint8_t>> ORVReader::getBytesFromORVFileByName(const std::string& name) {
    if (const auto found = unparsedFiles.find(name); found != unparsedFiles.end())
        return found->second;
    const auto bytes =
        std::make_shared<const std::vector<uint8_t>>(engine::FileUtils::getInstance()->getDataFromFile(name));
    if (!bytes->empty())
        unparsedFiles.emplace(name, bytes);
    return bytes;
}

void ORVReader::releaseAllORVFileCache() {
    unparsedFiles.clear();
}

// ---- Nodes

ORVReader::Limits ORVReader::getLimits() const {
    return {.nodes = 20000, .depth = 200};
}

engine::Node* ORVReader::readNodeGraph(const LumoraInfo::Node& message, engine::Node* parent) {
    if (--remaining_->nodes < 0 || --remaining_->depth < 0)
        throw SceneLoadError("Scene file " + animationManager_->getORVFileName() + " has too many nodes");
    engine::Node* const node = createNode(message, parent);
    ++remaining_->depth;
    return node;
}

engine::Node* ORVReader::createNode(const LumoraInfo::Node& message, engine::Node* parent) {
    NodeLoader* const loader = findLoader(message);
    engine::Node* node = loader ? loader->loadNode(parent, this) : nullptr;
    if (!node)
        return nullptr;
    // Labels need it to choose their font, and have no parent yet.
    if (!areaId_.empty())
        node->setMergeID(areaId_);
    const std::string& scriptName = readCachedString(message.quorvelname());
    const std::string& nodeKey = readCachedString(message.nodekey());
    setRootNodeForOrtherManger(node);
    readAnimatedProperties(node, message);
    loader->parseProperties(node, parent, this, message, scriptName, nodeKey);

    ORVFile* const placeholder = isOrdinary(*node) ? nullptr : dynamic_cast<ORVFile*>(node);
    if (placeholder)
        node = replacePlaceholder(placeholder, message);
    if (cascadesOpacity())
        node->setCascadeOpacityEnabled(true);
    if (!scriptName.empty())
        assignQuorvelName(scriptName, nodeKey, node);
    assignORVMemberVariable(message.membervarassignmenttype(), memberNameOf(message),
                            readCachedString(message.classname()), node);
    assignCustomProperty(loader, node);
    for (const LumoraInfo::Node& childMessage : message.children()) {
        if (engine::Node* const child = readNodeGraph(childMessage, node)) {
            node->addChild(child);
            // From here on it belongs to its parent's area, and to another one if it moves to another screen.
            if (!child->isMergeRoot)
                child->setMergeID("");
        }
    }
    // The embedded scene's own reader has announced its root.
    if (!placeholder)
        notifyNodeLoaded(node, loader);
    return node;
}

NodeLoader* ORVReader::findLoader(const LumoraInfo::Node& message) {
    const size_t index = static_cast<size_t>(message.classname());
    if (index < loaders_.size() && loaders_[index])
        return loaders_[index].get();
    const std::string& className = readCachedString(message.classname());
    if (NodeLoader* const loader = library_->getNodeLoader(className.c_str())) {
        if (index < loaders_.size())
            loaders_[index] = loader;
        return loader;
    }
    if (NodeLoader* const loader =
            library_->getNodeLoader(readCachedString(message.baseclassname()).c_str())) {
        return loader;
    }
    reportMissingLoader(message);
    return nullptr;
}

void ORVReader::reportMissingLoader(const LumoraInfo::Node& message) const {
    engine::log("文件【%s】节点名字【%s】quorvelName【%s】没有找到Node解析器【%s】",
                animationManager_->getORVFileName().c_str(), memberNameOf(message).c_str(),
                readCachedString(message.quorvelname()).c_str(),
                readCachedString(message.classname()).c_str());
}

const std::string& ORVReader::memberNameOf(const LumoraInfo::Node& message) const {
    return message.membervarassignmenttype() == 0 ? noString
                                                  : readCachedString(message.membervarassignmentname());
}

engine::Node* ORVReader::replacePlaceholder(ORVFile* placeholder, const LumoraInfo::Node& message) {
    engine::Node* const root = placeholder->getORVFileNode();
    if (!root) {
        throw SceneLoadError("文件【" + animationManager_->getORVFileName() + "】节点名字【" +
                             memberNameOf(message) + "】quorvelName【" +
                             readCachedString(message.quorvelname()) + "】加载失败了");
    }
    root->setPosition(placeholder->getPosition());
    root->setRotation(placeholder->getRotation());
    root->setScaleX(placeholder->getScaleX());
    root->setScaleY(placeholder->getScaleY());
    root->setTag(placeholder->getTag());
    root->setVisible(placeholder->isVisible());
    animationManager_->moveAnimationsFromNode(placeholder, root);

    // A file may consist of nothing but an embedded scene.
    if (animationManager_->getRootNode() == placeholder)
        takeOverRoot(placeholder, root);
    placeholder->setORVFileNode(nullptr);
    return root;
}

void ORVReader::takeOverRoot(engine::Node* placeholder, engine::Node* root) {
    // A root can have only one animation manager. Detach the embedded scene's manager: it may stay alive for
    // a while, and its destructor would stop the root's actions.
    if (const auto former = animationManagers_->find(root); former != animationManagers_->end()) {
        root->stopAllActions();
        former->second->setRootNode(nullptr);
    }
    animationManager_->setRootNode(root);
    if (scriptManager_) {
        scriptManager_->setRootNode(root);
        if (scriptManagers_->erase(placeholder) > 0)
            scriptManagers_->insert_or_assign(root, scriptManager_);
    }
}

void ORVReader::setRootNodeForOrtherManger(engine::Node* node) {
    if (!animationManager_->getRootNode()) {
        node->isMergeRoot = true;
        if (batched_) {
            ORVBatchNode* const batchNode = ORVBatchNode::create();
            batchNode->setRootNode(node, animationManager_.get());
            node->setBatchNode(batchNode);
            batchNode->setBatchPlistSpriteNames(sheetTable_);
            animationManager_->setAreaId(areaId_);
            if (!areaId_.empty())
                mtp::followMerges(node);
        }
        animationManager_->setRootNode(node);
    }
    if (scriptManager_ && !scriptManager_->getRootNode()) {
        scriptManager_->setRootNode(node);
        if (scripted_) {
            scriptManagers_->emplace(node, scriptManager_);
            std::vector<RootOrvManger> managers = scriptManager_->getRootManagers();
            managers.push_back({"", scriptManager_.get()});
            scriptManager_->setRootManagers(std::move(managers));
        }
    }
}

// ---- Binding to the game's objects

engine::RefCounted* ORVReader::getTarget(int targetType) const {
    switch (static_cast<TargetType>(targetType)) {
        case TargetType::DocumentRoot:
            return animationManager_->getRootNode();
        case TargetType::Owner:
            return owner_.get();
        default:
            return nullptr;
    }
}

void ORVReader::assignORVMemberVariable(int targetType, const std::string& memberName,
                                        const std::string& className, engine::Node* node) {
    engine::RefCounted* const target = getTarget(targetType);
    if (!target)
        return;
    const auto offerTo = [&](ORVMemberVariableAssigner* assigner) {
        const bool taken = assigner->onAssignORVMemberVariable(target, memberName.c_str(), node);
        assigner->onAssignORVMemberVariableWithClass(target, memberName.c_str(), node, className);
        return taken;
    };
    ORVMemberVariableAssigner* const targetAssigner = dynamic_cast<ORVMemberVariableAssigner*>(target);
    const bool taken = targetAssigner && offerTo(targetAssigner);
    if (!taken && assigner_)
        offerTo(assigner_);
}

void ORVReader::assignCustomProperty(NodeLoader* loader, engine::Node* node) {
    if (loader->getCustomProperties().empty())
        return;
    // Move the properties out first: an assigner may read another scene, which would reuse this loader.
    const auto properties = std::move(loader->getCustomProperties());
    loader->getCustomProperties().clear();
    ORVMemberVariableAssigner* const nodeAssigner = dynamic_cast<ORVMemberVariableAssigner*>(node);
    for (const auto& [name, value] : properties) {
        const bool taken = nodeAssigner && nodeAssigner->onAssignORVCustomProperty(node, name.c_str(), value);
        if (!taken && assigner_)
            assigner_->onAssignORVCustomProperty(node, name.c_str(), value);
    }
}

bool ORVReader::isOrdinary(const engine::Node& node) const {
    return typeid(node) == *ordinaryType_;
}

void ORVReader::notifyNodeLoaded(engine::Node* node, NodeLoader* loader) {
    NodeLoaderListener* listener = isOrdinary(*node) ? nullptr : dynamic_cast<NodeLoaderListener*>(node);
    if (!listener) {
        ordinaryType_ = &typeid(*node);
        listener = listener_;
    }
    if (listener)
        listener->onNodeLoaded(node, loader);
}

// ---- Scripts

void ORVReader::readFileLumora() {
    const LumoraInfo::Quorvel& scripts = document_->quorvel();
    scripted_ = scripts.quorvelenabled();
    // A scene without scripts still needs a manager if other scenes have scripts, to pass the paths from the
    // embedding scenes on to the embedded ones.
    if (!scripted_ && scriptManagers_->empty())
        return;
    scriptManager_ = engine::adopt(new QuorvelOrvManager());
    scriptManager_->setORVAnimationManager(animationManager_.get());
    if (!scripted_)
        return;
    QuorvelOrvManager::Triggers triggers;
    for (const auto& [file, tree] : scripts.quorveltrees())
        triggers[tree.treetype()][tree.treename()] = file;
    scriptManager_->setTriggers(std::move(triggers));

    QuorvelOrvManager::FunctionParameters parameters;
    for (const auto& [function, names] : scripts.funcparamindexs()) {
        parameters[function]["boolKeys"] = {names.boolkeys().begin(), names.boolkeys().end()};
        parameters[function]["stringKeys"] = {names.stringkeys().begin(), names.stringkeys().end()};
    }
    scriptManager_->setFunctionParameters(std::move(parameters));
}

void ORVReader::assignQuorvelName(const std::string& scriptName, const std::string& nodeKey,
                                  engine::Node* node) {
    if (scriptManager_) {
        scriptManager_->onAssignORVQuorvelOrvManagerQuorvelName(scriptManager_.get(), scriptName, nodeKey,
                                                                node);
    }
}

void ORVReader::linkScriptManager(const ORVReader& subScene, const std::string& nodeKey) const {
    QuorvelOrvManager* const linked = subScene.getQuorvelOrvManager();
    if (!linked)
        return;
    std::vector<RootOrvManger> managers;
    if (scriptManager_) {
        for (const auto& [path, manager] : scriptManager_->getRootManagers()) {
            const bool isOwnScene = manager->getRootNode() == animationManager_->getRootNode();
            const std::string linkedPath = isOwnScene ? nodeKey : path + "::" + nodeKey;
            manager->onAssignORVQuorvelOrvManagerQuorvelPath(manager.get(), linkedPath, linked);
            managers.push_back({linkedPath, manager});
        }
    }
    linked->setRootManagers(std::move(managers));
}

void ORVReader::setAnimationManager(ORVAnimationManager* manager) {
    animationManager_ = manager;
}

// ---- Sprite frames and fonts

engine::SpriteFrame* ORVReader::getSpriteFrameByName(const std::string& frameName, const std::string& sheet,
                                                     bool useDefault) {
    engine::SpriteFrameCache* const frames = engine::SpriteFrameCache::getInstance();
    engine::SpriteFrame* frame = frames->getSpriteFrameByName(frameName, atlasKeys_);
    if (!areaId_.empty()) {
        const auto merged = mtp::TexBatchService::getInstance()->getMergeResult(areaId_);
        if (merged.status == mtp::AreaStatus::Merged) {
            for (const std::string& plist : merged.plists)
                frames->addSpriteFramesWithFile(plist);
            frame = frames->getSpriteFrameByName(frameName, merged.plists);
        } else if (merged.status == mtp::AreaStatus::NotMerged) {
            mtp::TexBatchService::getInstance()->requestMerge(areaId_);
        }
    }
    if (!frame) {
        frame = EngineConfig::getIgnoreCCBPath() ? loadPicture(rootPath_ + frameName)
                                                 : findSpriteFrameInSheets(frameName, sheet);
    }
    return frame || !useDefault ? frame : loadPicture(EngineConfig::getDefaultEmptyPic());
}

engine::SpriteFrame* ORVReader::getFrameOfProperty(const std::string& frameName, const std::string& sheet) {
    return getSpriteFrameByName(frameName, sheet, true);
}

engine::SpriteFrame* ORVReader::getFrameOfTexture(const std::string& name) {
    return getSpriteFrameByName(name, "", true);
}

engine::SpriteFrame* ORVReader::findSpriteFrameInSheets(const std::string& frameName,
                                                        const std::string& sheet) {
    engine::SpriteFrameCache* const frames = engine::SpriteFrameCache::getInstance();
    if (!atlasKeys_.empty()) {
        for (const std::string& plist : atlasKeys_)
            frames->addSpriteFramesWithFile(plist);
        if (engine::SpriteFrame* const frame = frames->getSpriteFrameByName(frameName, atlasKeys_))
            return frame;
    }
    if (sheet.empty())
        return loadPicture(rootPath_ + frameName);
    const std::string sheetPath = rootPath_ + sheet;
    if (loadedSheets_.insert(sheetPath).second)
        frames->addSpriteFramesWithFile(sheetPath);
    return frames->getSpriteFrameByName(frameName, std::set{sheetPath});
}

void ORVReader::setORVRootPath(const std::string& path) {
    rootPath_ = path;
    animationManager_->setORVRootPath(path);
}

void ORVReader::setPlist(const std::set<std::string>& sheets, const std::set<std::string>& keys) {
    atlasKeys_ = sheets;
    animationManager_->setReaderPlist(sheets, keys);
}

void ORVReader::setBatchAreaId(const std::string& areaId) {
    if (areaId.empty())
        return;
    areaId_ = areaId;
    batched_ = true;
    if (atlasKeys_.empty())
        atlasKeys_ = mtp::TexBatchService::getInstance()->getMergeResult(areaId).plists;
}

// ---- String and position helpers

std::string ORVReader::deletePathExtension(const std::string& path) {
    return path.substr(0, path.rfind('.'));
}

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
            return {std::trunc(container.width * point.x / 100),
                    std::trunc(container.height * point.y / 100)};
        case ORVReader::PositionType::MultiplyResolution:
            return point * ORVReader::getResolutionScale();
    }
    return {};
}

}  // namespace lumora
