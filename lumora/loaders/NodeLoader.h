#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/Value.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "lumora/reader/PropertyRecords.h"
#include "lumora/reader/PropertyType.h"

namespace engine {
class Node;
class SpriteFrame;
class Texture;
}  // namespace engine

namespace LumoraInfo {
class Node;
class Property;
class Value;
}  // namespace LumoraInfo

namespace lumora {

class ORVReader;

/// Creates the nodes of one type and applies their stored properties. A subclass overrides createNode() and
/// the handlers for the properties that its node supports, and passes other names on to its base class.
///
/// One loader is shared by all nodes of its type. The custom properties are its only per-node state.
class NodeLoader : public engine::RefCounted {
public:
    /// Returns a new node, owned by the release pool, and clears the custom properties.
    engine::Node* loadNode(engine::Node* parent, ORVReader* reader);

    /// Applies all stored properties in file order and records their base values. Throws SceneLoadError for
    /// an invalid property type.
    void parseProperties(engine::Node* node, engine::Node* parent, ORVReader* reader,
                         const LumoraInfo::Node& stored, const std::string& quorvelName,
                         const std::string& nodeKey);

    /// Applies one property. If `apply` is false the node is left unchanged, but any resource or scene that
    /// the value refers to is still loaded.
    void handleProperties(engine::Node* node, engine::Node* parent, ORVReader* reader,
                          const std::string& name, ORVNodeProperty::PropertyType type,
                          const LumoraInfo::Value& value, bool apply, const std::string& quorvelName,
                          const std::string& nodeKey);

    /// Returns the custom properties of the node loaded last: those that its type does not recognize. The
    /// reader offers them to the game's objects before it loads the node's children.
    std::unordered_map<std::string, engine::Value>& getCustomProperties() { return customProperties_; }

protected:
    virtual engine::Node* createNode(engine::Node* parent, ORVReader* reader);

    // One handler per property type. The implementations here apply the properties common to all nodes. They
    // keep other Float, Integer, Check and String values as custom properties, and log the rest as
    // unexpected. Pointer arguments may be null, and are valid only during the call.

    virtual void onHandlePropTypePosition(engine::Node* node, engine::Node* parent, const std::string& name,
                                          engine::Vec2 position, ORVReader* reader);
    virtual void onHandlePropTypePoint(engine::Node* node, engine::Node* parent, const std::string& name,
                                       engine::Vec2 point, ORVReader* reader);
    virtual void onHandlePropTypePointLock(engine::Node* node, engine::Node* parent, const std::string& name,
                                           engine::Vec2 point, ORVReader* reader);
    virtual void onHandlePropTypeSize(engine::Node* node, engine::Node* parent, const std::string& name,
                                      const engine::Size& size, ORVReader* reader);
    virtual void onHandlePropTypeScaleLock(engine::Node* node, engine::Node* parent, const std::string& name,
                                           engine::Vec2 scale, ORVReader* reader);
    virtual void onHandlePropTypeFloat(engine::Node* node, engine::Node* parent, const std::string& name,
                                       float value, ORVReader* reader);
    virtual void onHandlePropTypeDegrees(engine::Node* node, engine::Node* parent, const std::string& name,
                                         float degrees, ORVReader* reader);
    virtual void onHandlePropTypeFloatScale(engine::Node* node, engine::Node* parent, const std::string& name,
                                            float value, ORVReader* reader);
    virtual void onHandlePropTypeInteger(engine::Node* node, engine::Node* parent, const std::string& name,
                                         int value, ORVReader* reader);
    virtual void onHandlePropTypeIntegerLabeled(engine::Node* node, engine::Node* parent,
                                                const std::string& name, int value, ORVReader* reader);
    virtual void onHandlePropTypeFloatVar(engine::Node* node, engine::Node* parent, const std::string& name,
                                          ValueAndVariance value, ORVReader* reader);
    virtual void onHandlePropTypeFloatXY(engine::Node* node, engine::Node* parent, const std::string& name,
                                         engine::Vec2 value, ORVReader* reader);
    virtual void onHandlePropTypeCheck(engine::Node* node, engine::Node* parent, const std::string& name,
                                       bool value, ORVReader* reader);
    virtual void onHandlePropTypeSpriteFrame(engine::Node* node, engine::Node* parent,
                                             const std::string& name, engine::SpriteFrame* frame,
                                             ORVReader* reader);
    virtual void onHandlePropTypeTexture(engine::Node* node, engine::Node* parent, const std::string& name,
                                         engine::Texture* texture, ORVReader* reader);
    virtual void onHandlePropTypeByte(engine::Node* node, engine::Node* parent, const std::string& name,
                                      uint8_t value, ORVReader* reader);
    virtual void onHandlePropTypeColor3(engine::Node* node, engine::Node* parent, const std::string& name,
                                        engine::Color3B color, ORVReader* reader);
    virtual void onHandlePropTypeColor4FVar(engine::Node* node, engine::Node* parent, const std::string& name,
                                            const ColorAndVariance& color, ORVReader* reader);
    virtual void onHandlePropTypeFlip(engine::Node* node, engine::Node* parent, const std::string& name,
                                      Flip flip, ORVReader* reader);
    virtual void onHandlePropTypeBlendFunc(engine::Node* node, engine::Node* parent, const std::string& name,
                                           engine::BlendFunc blend, ORVReader* reader);
    virtual void onHandlePropTypeFntFile(engine::Node* node, engine::Node* parent, const std::string& name,
                                         const std::string& file, ORVReader* reader);
    virtual void onHandlePropTypeString(engine::Node* node, engine::Node* parent, const std::string& name,
                                        const std::string& text, ORVReader* reader);
    virtual void onHandlePropTypeText(engine::Node* node, engine::Node* parent, const std::string& name,
                                      const std::string& text, ORVReader* reader);
    virtual void onHandlePropTypeFontTTF(engine::Node* node, engine::Node* parent, const std::string& name,
                                         const std::string& font, ORVReader* reader);
    virtual void onHandlePropTypeBlock(engine::Node* node, engine::Node* parent, const std::string& name,
                                       const BlockData* block, ORVReader* reader);
    virtual void onHandlePropTypeBlockControl(engine::Node* node, engine::Node* parent,
                                              const std::string& name, const BlockControlData* block,
                                              ORVReader* reader);
    virtual void onHandlePropTypeORVFile(engine::Node* node, engine::Node* parent, const std::string& name,
                                         engine::Node* root, ORVReader* reader);
    virtual void onHandlePropTypeSpineSkel(engine::Node* node, engine::Node* parent, const std::string& name,
                                           const std::string& file, ORVReader* reader);
    virtual void onHandlePropTypeSpineAtlas(engine::Node* node, engine::Node* parent, const std::string& name,
                                            const std::string& file, ORVReader* reader);
    virtual void onHandlePropTypeSkelFrame(engine::Node* node, engine::Node* parent, const std::string& name,
                                           const std::string& animation, float progress, bool loop,
                                           ORVReader* reader);
    virtual void onHandlePropTypeSpineSkin(engine::Node* node, engine::Node* parent, const std::string& name,
                                           const std::string& skin, ORVReader* reader);
    virtual void onHandlePropTypeFrameSet(engine::Node* node, engine::Node* parent, const std::string& name,
                                          const std::vector<FramePath>& frames, ORVReader* reader);
    virtual void onHandlePropTypePercent(engine::Node* node, engine::Node* parent, const std::string& name,
                                         int value, ORVReader* reader);
    virtual void onHandlePropTypeColor4(engine::Node* node, engine::Node* parent, const std::string& name,
                                        engine::Color4B color, ORVReader* reader);
    virtual void onHandlePropTypeCallbacks(engine::Node* node, engine::Node* parent, const std::string& name,
                                           const CallbacksData* callbacks, ORVReader* reader);
    virtual void onHandlePropTypeLocalization(engine::Node* node, engine::Node* parent,
                                              const std::string& name, const engine::LocalizationModel& model,
                                              ORVReader* reader);
    virtual void onHandlePropTypeLocalizationV2(engine::Node* node, engine::Node* parent,
                                                const std::string& name,
                                                const engine::LocalizationModelV2& model, ORVReader* reader);
    virtual void onHandlePropTypeTableviewOrvFile(engine::Node* node, engine::Node* parent,
                                                  const std::string& name,
                                                  const std::vector<engine::Node*>& roots, ORVReader* reader);
    virtual void onHandlePropTypePbVertsFile(engine::Node* node, engine::Node* parent,
                                             const std::string& name, const std::string& file,
                                             ORVReader* reader);
    virtual void onHandlePropTypeSeparatorCheck(engine::Node* node, engine::Node* parent,
                                                const std::string& name, bool value, ORVReader* reader);
    virtual void onHandlePropTypeMinMaxGradientData(engine::Node* node, engine::Node* parent,
                                                    const std::string& name,
                                                    const OPX::MinMaxGradientData& gradient,
                                                    ORVReader* reader);
    virtual void onHandlePropTypeMinMaxCurveData(engine::Node* node, engine::Node* parent,
                                                 const std::string& name, const OPX::MinMaxCurveData& curve,
                                                 ORVReader* reader);
    virtual void onHandlePropTypeEmissionData(engine::Node* node, engine::Node* parent,
                                              const std::string& name, const OPX::EmissionData& emission,
                                              ORVReader* reader);
    virtual void onHandlePropTypeFloatXYZ(engine::Node* node, engine::Node* parent, const std::string& name,
                                          engine::Vec3 value, ORVReader* reader);
    virtual void onHandlePropTypeMaterialFile(engine::Node* node, engine::Node* parent,
                                              const std::string& name, const std::string& file,
                                              ORVReader* reader);
    virtual void onHandlePropTypeMaterialBall(engine::Node* node, engine::Node* parent,
                                              const std::string& name, const MaterialBall& material,
                                              ORVReader* reader);
    virtual void onHandlePropTypeBakeDataFile(engine::Node* node, engine::Node* parent,
                                              const std::string& name, const std::string& file,
                                              ORVReader* reader);
    virtual void onHandlePropTypeBakeAnimation(engine::Node* node, engine::Node* parent,
                                               const std::string& name, const std::string& animation,
                                               float start, bool loop, ORVReader* reader);
    virtual void onHandlePropTypePolygonFile(engine::Node* node, engine::Node* parent,
                                             const std::string& name, const std::string& file,
                                             ORVReader* reader);
    virtual void onHandlePropTypePolygonVerts(engine::Node* node, engine::Node* parent,
                                              const std::string& name,
                                              const std::vector<engine::Vec2>& vertices, ORVReader* reader);
    virtual void onHandlePropTypeWise(engine::Node* node, engine::Node* parent, const std::string& name,
                                      const WiseEventData& event, ORVReader* reader);
    virtual void onHandlePropTypeSpriteFrameI18n(engine::Node* node, engine::Node* parent,
                                                 const std::string& name,
                                                 const std::unordered_map<std::string, engine::Value>& frames,
                                                 ORVReader* reader);
    virtual void onHandlePropTypeFontI18n(engine::Node* node, engine::Node* parent, const std::string& name,
                                          const engine::LocalizationFonts& fonts, ORVReader* reader);
    virtual void onHandlePropTypeFontOptConfig(engine::Node* node, engine::Node* parent,
                                               const std::string& name, const engine::FontOptConfig& config,
                                               ORVReader* reader);
    virtual void onHandlePropTypeToggleGroup(engine::Node* node, engine::Node* parent,
                                             const std::string& name, int group, ORVReader* reader);
    virtual void onHandlePropTypeVideoConfig(engine::Node* node, engine::Node* parent,
                                             const std::string& name, const VideoConfigData& config,
                                             ORVReader* reader);
    virtual void onHandlePropTypeLabelConfig(engine::Node* node, engine::Node* parent,
                                             const std::string& name,
                                             const std::vector<STLabelConfig>& configs, ORVReader* reader);

    static void logUnexpected(const std::string& name);

private:
    void loadProperty(engine::Node* node, engine::Node* parent, ORVReader* reader, const std::string& name,
                      ORVNodeProperty::PropertyType type, const LumoraInfo::Value& value, bool apply,
                      const std::string& nodeKey);
    /// Decodes and applies the compound property types, whose values have several parts.
    void applyRecord(engine::Node* node, engine::Node* parent, ORVReader* reader, const std::string& name,
                     ORVNodeProperty::PropertyType type, const LumoraInfo::Value& value);
    engine::Node* parsePropTypeORVFile(ORVReader* reader, const std::string& file, engine::Node* parent,
                                       const std::string& nodeKey);
    /// Gives the timeline player the value that the node has outside any timeline. Does nothing unless a
    /// timeline animates the property.
    static void recordBaseValue(engine::Node* node, ORVReader* reader, const LumoraInfo::Property& property);

    std::unordered_map<std::string, engine::Value> customProperties_;
};

}  // namespace lumora
