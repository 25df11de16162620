#pragma once

#include <memory>
#include <string>
#include <vector>

#include "lumora/reader/ORVReader.h"

namespace lumora {

/// Builds a node tree from a binary scene file (".ccbi"), whose layout FORMAT.md describes. It creates the
/// nodes with the same kind of loaders, binds them through the same interfaces and plays the timelines with
/// the same kind of player as any scene. Give it a BinNodeLoaderLibrary, which knows the node types of binary
/// scenes.
///
/// Binary scenes are downloaded, so nothing in them is trusted: if a file, or one that it embeds, is damaged
/// or needs an image that does not exist, the whole read gives no node.
class BinReader final : public ORVReader {
public:
    /// Returns a reader owned by the release pool. The arguments are those of ORVReader::create().
    static BinReader* create(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner = nullptr,
                             ORVSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);

    /// Reads a scene and returns its root node, owned by the release pool, or null. ".ccbi" is appended to a
    /// name that does not end in it. The root is laid out relative to the screen's safe area, and the house
    /// interstitial "OrvInterstitialAd.ccbi" is also moved there. The scene's timeline player is
    /// getAnimationManager(); its auto-play sequence has been started.
    engine::Node* readNodeGraphFromFile(const char* name, engine::RefCounted* owner = nullptr) override;
    engine::Node* readNodeGraphFromFile(const char* name, engine::RefCounted* owner,
                                        const engine::Size& containerSize) override;

    /// Works like getBytesFromORVFileByName(), but does not keep the screens of house ads, since each ad
    /// brings its own under the same name.
    static std::shared_ptr<const std::vector<uint8_t>> getBytesFromCCBFileByName(const std::string& path);

    engine::Node* readSubScene(const std::string& name, engine::Node* parent,
                               const std::string& nodeKey) override;
    /// Throws SceneLoadError if the frame does not exist.
    engine::SpriteFrame* getFrameOfProperty(const std::string& frameName, const std::string& sheet) override;
    /// Returns null: textures are always image files.
    engine::SpriteFrame* getFrameOfTexture(const std::string& name) override;

protected:
    Limits getLimits() const override;
    engine::Node* readNodeGraph(const LumoraInfo::Node& message, engine::Node* parent) override;
    void reportMissingLoader(const LumoraInfo::Node& message) const override;
    bool cascadesOpacity() const override { return false; }
    void assignCustomProperty(NodeLoader* loader, engine::Node* node) override;

private:
    BinReader(NodeLoaderLibrary* library, ORVMemberVariableAssigner* assigner, ORVSelectorResolver* resolver,
              NodeLoaderListener* listener);
    explicit BinReader(BinReader* parent);
    ~BinReader() override;

    /// Replaces the player that ORVReader made with one for binary scenes.
    void usePlayer();
    void parse(const std::string& file, const std::vector<uint8_t>& bytes);

    std::unique_ptr<const LumoraInfo::OrvFile> document_;
    /// What one read may still take. An ad needs much less. The readers of embedded scenes share it.
    struct Room {
        size_t bytes = 1 << 19;  ///< see parseBinaryScene()
        int particles = 20000;   ///< each takes some 200 bytes, and time in every frame
    };
    std::shared_ptr<Room> room_;
};

}  // namespace lumora
