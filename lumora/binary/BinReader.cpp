/*
 * Parses a binary scene file into a document and lets the base reader build the node tree from it,
 * with the overrides here supplying limits, frames and cascading. A read resets the budget in
 * room_, resolves the path, parses the bytes and then builds the nodes. Each embedded scene gets a
 * child reader that draws on the same budget, so nesting does not enlarge it. Problems found on
 * the way are thrown as exceptions, which the entry point without a container size turns into a
 * null result.
 */
#include "lumora/binary/BinReader.h"

#include <exception>
#include <string_view>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/particle/ParticleEmitter.h"
#include "engine/scene/Node.h"
#include "engine/texture/SpriteFrame.h"
#include "lumora/binary/BinAnimationManager.h"
#include "lumora/binary/BinFile.h"
#include "lumora/binary/BinLayout.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/loaders/NodeLoaderLibrary.h"

namespace lumora {
namespace {

constexpr std::string_view extension = ".ccbi";
constexpr std::string_view interstitialFile = "OrvInterstitialAd.ccbi";

constexpr int maxNodes = 2000;

/// Returns true if different house ads have different files of this name.
bool isReplaceable(const std::string& path) {
    // Only the last path component counts, so the directory of the file makes no difference.
    const std::string_view name = engine::lastPathComponent(path);
    return name == interstitialFile || name == "TorvexTableViewLayer.ccbi" ||
           name == "TorvexTableViewCell.ccbi";
}

}  // namespace

BinReader* BinReader::create(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner,
                             ORVSelectorResolver* resolver, NodeLoaderListener* listener) {
    BinReader* const reader = new BinReader(library, assigner, resolver, listener);
    reader->autorelease();
    return reader;
}

BinReader::BinReader(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner,
                     ORVSelectorResolver* resolver, NodeLoaderListener* listener)
    : ORVReader(library, assigner, resolver, listener), room_(std::make_shared<Room>()) {
    usePlayer();
}

// Shares the parent's Room: if 5000 particles are left and the embedded scene uses 3000, the
// parent goes on with 2000.
BinReader::BinReader(BinReader* parent) : ORVReader(parent), room_(parent->room_) {
    usePlayer();
}

BinReader::~BinReader() = default;

// The root path is set to the value it already has, but only after the swap, so that the setter
// runs with the new player in place.
void BinReader::usePlayer() {
    setAnimationManager(engine::adopt(new BinAnimationManager()).get());
    setORVRootPath(getORVRootPath());
}

// ---- Files

engine::Node* BinReader::readNodeGraphFromFile(const char* name, engine::RefCounted* owner) {
    const engine::View* const view = engine::Director::getInstance()->getView();
    const engine::Rect safeArea = view ? view->getSafeAreaRect() : engine::Rect();
    engine::Node* root = nullptr;
    try {
        root = readNodeGraphFromFile(name, owner, safeArea.size);
    } catch (const std::exception&) {
        return nullptr;
    }
    // The test of root must come first. A non-null root means that name was not null, and
    // comparing a null name with a string_view would be undefined behaviour.
    if (root && name == interstitialFile)
        root->setPosition(safeArea.origin);
    return root;
}

engine::Node* BinReader::readNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                               const engine::Size& containerSize) {
    if (!name || !*name)
        return nullptr;
    // The suffix is added before the file name is given to the player and looked up: "Shop"
    // becomes "Shop.ccbi", while "Shop.ccbi" stays as it is.
    std::string file = name;
    if (!file.ends_with(extension))
        file += extension;
    *room_ = Room();
    getAnimationManager()->setORVFileName(file);
    const std::string path = engine::FileUtils::getInstance()->fullPathForFilename(file);
    preferImagesIn(std::string(engine::directoryOf(path)));
    parse(file, *getBytesFromCCBFileByName(path));
    return readNodeGraphFromData(document_.get(), owner, containerSize);
}

// Replaces the extension of the stored name, so with the root path "ads/" the name "Button.ccb"
// loads "ads/Button.ccbi". The child reader is released when this method ends. A missing root is
// turned into an exception here, so that the outer read fails as a whole instead of returning a
// tree with a gap.
engine::Node* BinReader::readSubScene(const std::string& name, engine::Node* parent,
                                      const std::string& nodeKey) {
    const std::string file = deletePathExtension(getORVRootPath() + name) + std::string(extension);
    const engine::RefPtr<BinReader> reader = engine::adopt(new BinReader(this));
    reader->parse(file, engine::FileUtils::getInstance()->getDataFromFile(file));
    engine::Node* const root = readEmbeddedScene(*reader, file, parent, nodeKey);
    if (!root)
        throw SceneLoadError("Binary scene " + getAnimationManager()->getORVFileName() +
                             " embeds a broken one");
    return root;
}

void BinReader::parse(const std::string& file, const std::vector<uint8_t>& bytes) {
    // The assignment destroys the document of an earlier read, so setDocument() has to follow,
    // even with null, or the base reader would keep a pointer to freed memory.
    document_ = parseBinaryScene(bytes, &room_->bytes);
    if (!document_)
        engine::log("Binary scene %s is missing, damaged or too large", file.c_str());
    setDocument(document_.get());
}

std::shared_ptr<const std::vector<uint8_t>> BinReader::getBytesFromCCBFileByName(const std::string& path) {
    if (!isReplaceable(path))
        return getBytesFromORVFileByName(path);
    return std::make_shared<const std::vector<uint8_t>>(
        engine::FileUtils::getInstance()->getDataFromFile(path));
}

// ---- Nodes

BinReader::Limits BinReader::getLimits() const {
    return {maxNodes, maxNodeDepth};
}

engine::Node* BinReader::readNodeGraph(const LumoraInfo::Node& message, engine::Node* parent) {
    engine::Node* const node = ORVReader::readNodeGraph(message, parent);
    if (!node)
        return nullptr;
    // The root of an embedded scene has been counted by that scene's own reader.
    const auto* const particles = dynamic_cast<const engine::ParticleEmitter*>(node);
    // Two emitters of 12000 particles each take the initial 20000 to 8000 and then to -4000, which
    // ends the read. Using up the budget exactly leaves 0 and is allowed.
    if (particles && !getAnimationManagers()->contains(node))
        room_->particles -= particles->getTotalParticles();
    if (room_->particles < 0)
        throw SceneLoadError("Binary scene " + getAnimationManager()->getORVFileName() +
                             " has too many particles");
    // Cascading is only ever switched on here, so a flag that the node already has is kept even if
    // neither the setting nor the parent asks for it.
    if (EngineConfig::getOpacityCCBEnable() || (parent && parent->isCascadeOpacityEnabled()))
        node->setCascadeOpacityEnabled(true);
    if (EngineConfig::getColorCCBEnable() || (parent && parent->isCascadeColorEnabled()))
        node->setCascadeColorEnabled(true);
    return node;
}

void BinReader::reportMissingLoader(const LumoraInfo::Node& message) const {
    engine::log("no corresponding node loader for %s", readCachedString(message.classname()).c_str());
}

void BinReader::assignCustomProperty(NodeLoader* loader, engine::Node* node) {
    const auto& properties = loader->getCustomProperties();
    const auto cascade = properties.find("CascadeOpacityEnabled");
    // Values other than 1 leave the flag alone. The property is still passed on to the base class
    // with the rest.
    if (cascade != properties.end() && cascade->second.asInt() == 1)
        node->setCascadeOpacityEnabled(true);
    ORVReader::assignCustomProperty(loader, node);
}

// ---- Images

engine::SpriteFrame* BinReader::getFrameOfProperty(const std::string& frameName, const std::string& sheet) {
    engine::SpriteFrame* const frame = getSpriteFrameByName(frameName, sheet, false);
    if (!frame)
        throw SceneLoadError("解析ccbi时发现spriteFrame不存在");
    return frame;
}

engine::SpriteFrame* BinReader::getFrameOfTexture(const std::string& /*name*/) {
    return nullptr;
}

}  // namespace lumora
