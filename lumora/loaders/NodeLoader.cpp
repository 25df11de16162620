#include "lumora/loaders/NodeLoader.h"

#include <string_view>
#include <unordered_set>

#include "engine/base/Log.h"
#include "engine/scene/Node.h"
#include "engine/texture/SpriteFrame.h"
#include "lumora/nodes/ORVFile.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/timeline/ORVNodePropertyHelper.h"

namespace lumora {
namespace {

// Every property is matched by name. With string_view literals, most comparisons end at the length check.
using namespace std::string_view_literals;

/// The names of the root's properties that an embedding scene may override. It is stored as the root's user
/// object until the outermost scene has been read.
class ExposedProperties : public engine::RefCounted {
public:
    std::unordered_set<std::string> names;
};

void exposeProperty(engine::Node* root, const std::string& name) {
    ExposedProperties* exposed = dynamic_cast<ExposedProperties*>(root->getUserObject());
    if (!exposed) {
        exposed = new ExposedProperties();
        root->setUserObject(engine::adopt(exposed).get());
    }
    exposed->names.insert(name);
}

bool isPropertyExposed(engine::Node* root, const std::string& name) {
    const auto* exposed = dynamic_cast<const ExposedProperties*>(root->getUserObject());
    return exposed && exposed->names.contains(name);
}

/// Returns the properties' names, as indices into the string table.
std::unordered_set<int> namesOf(const google::protobuf::RepeatedPtrField<LumoraInfo::Property>& properties) {
    std::unordered_set<int> names;
    for (const LumoraInfo::Property& property : properties)
        names.insert(property.name());
    return names;
}

}  // namespace

engine::Node* NodeLoader::loadNode(engine::Node* parent, ORVReader* reader) {
    engine::Node* const node = createNode(parent, reader);
    if (!customProperties_.empty())
        customProperties_.clear();
    return node;
}

engine::Node* NodeLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    return engine::Node::create();
}

void NodeLoader::parseProperties(engine::Node* node, engine::Node* parent, ORVReader* reader,
                                 const LumoraInfo::Node& stored, const std::string& quorvelName,
                                 const std::string& nodeKey) {
    const bool isAnimated = !reader->getAnimatedProperties().empty();
    for (const LumoraInfo::Property& property : stored.properties()) {
        if (isAnimated)
            recordBaseValue(node, reader, property);
        handleProperties(node, parent, reader, reader->readCachedString(property.name()),
                         static_cast<ORVNodeProperty::PropertyType>(property.type()), property.value(), true,
                         quorvelName, nodeKey);
    }
    if (stored.extraproperties().empty())
        return;
    const ORVFile* const placeholder = dynamic_cast<const ORVFile*>(node);
    engine::Node* const embeddedRoot = placeholder ? placeholder->getORVFileNode() : nullptr;
    const std::unordered_set<int> ownNames = namesOf(stored.properties());
    const bool isSceneRoot = !placeholder && node == reader->getAnimationManager()->getRootNode();
    for (const LumoraInfo::Property& property : stored.extraproperties()) {
        const std::string& name = reader->readCachedString(property.name());
        if (isSceneRoot)
            exposeProperty(node, name);
        // A placeholder hands its base values to the embedded root later, together with its tracks. What it
        // stores for itself takes precedence.
        if (!embeddedRoot || !ownNames.contains(property.name()))
            recordBaseValue(node, reader, property);
        handleProperties(embeddedRoot ? embeddedRoot : node, parent, reader, name,
                         static_cast<ORVNodeProperty::PropertyType>(property.type()), property.value(),
                         !embeddedRoot || isPropertyExposed(embeddedRoot, name), quorvelName, nodeKey);
    }
}

void NodeLoader::recordBaseValue(engine::Node* node, ORVReader* reader,
                                 const LumoraInfo::Property& property) {
    const std::set<std::string>& animated = reader->getAnimatedProperties();
    const auto type = static_cast<ORVNodeProperty::PropertyType>(property.type());
    if (animated.empty() || !hasBaseValue(type))
        return;
    const std::string& name = reader->readCachedString(property.name());
    if (!animated.contains(name))
        return;
    const LumoraInfo::Value& value = property.value();
    ORVAnimationManager* const player = reader->getAnimationManager();
    engine::Value baseValue;
    ORVNodePropertyHelper::assignProtobufToCCValue(reader, type, value, &baseValue, true);
    player->setBaseValue(baseValue, node, name);

    if (type == ORVNodeProperty::PropertyType::SpriteFrame) {
        const std::string& frameName = reader->readCachedString(value.spriteframe().framename());
        const std::string& sheet = reader->readCachedString(value.spriteframe().spritesheet());
        if (!frameName.empty()) {
            player->setObject(reader->getFrameOfProperty(frameName, sheet), node, name);
            player->addSpriteFrameForNode(node, name, frameName, sheet);
        }
    }
}

// ---- Properties common to all nodes

void NodeLoader::onHandlePropTypePosition(engine::Node* node, engine::Node* /*parent*/,
                                          const std::string& name, engine::Vec2 position,
                                          ORVReader* /*reader*/) {
    if (name == "position"sv) {
        node->setPosition(position);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypePoint(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                       engine::Vec2 point, ORVReader* /*reader*/) {
    if (name == "anchorPoint"sv) {
        node->setAnchorPoint(point);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeSize(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                      const engine::Size& size, ORVReader* /*reader*/) {
    if (name == "contentSize"sv) {
        node->setContentSize(size);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeScaleLock(engine::Node* node, engine::Node* /*parent*/,
                                           const std::string& name, engine::Vec2 scale,
                                           ORVReader* /*reader*/) {
    if (name == "scale"sv) {
        node->setScaleX(scale.x);
        node->setScaleY(scale.y);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeFloat(engine::Node* /*node*/, engine::Node* /*parent*/,
                                       const std::string& name, float value, ORVReader* /*reader*/) {
    customProperties_[name] = engine::Value(value);
}

void NodeLoader::onHandlePropTypeDegrees(engine::Node* node, engine::Node* /*parent*/,
                                         const std::string& name, float degrees, ORVReader* /*reader*/) {
    if (name == "rotation"sv) {
        node->setRotation(degrees);
    } else if (name == "rotationX"sv) {
        node->setRotationSkewX(degrees);
    } else if (name == "rotationY"sv) {
        node->setRotationSkewY(degrees);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeInteger(engine::Node* node, engine::Node* /*parent*/,
                                         const std::string& name, int value, ORVReader* /*reader*/) {
    if (name == "tag"sv) {
        node->setTag(value);
    } else {
        customProperties_[name] = engine::Value(value);
    }
}

void NodeLoader::onHandlePropTypeFloatXY(engine::Node* node, engine::Node* /*parent*/,
                                         const std::string& name, engine::Vec2 value, ORVReader* /*reader*/) {
    if (name == "skew"sv) {
        node->setSkewX(value.x);
        node->setSkewY(value.y);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeCheck(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                       bool value, ORVReader* /*reader*/) {
    if (name == "visible"sv) {
        node->setVisible(value);
    } else if (name == "ignoreAnchorPointForPosition"sv) {
        node->setIgnoreAnchorPointForPosition(value);
    } else if (name == "cascadeOpacityEnabled"sv) {
        node->setCascadeOpacityEnabled(value);
    } else if (name == "cascadeColorEnabled"sv) {
        node->setCascadeColorEnabled(value);
    } else {
        customProperties_[name] = engine::Value(value);
    }
}

void NodeLoader::onHandlePropTypeByte(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                      uint8_t value, ORVReader* /*reader*/) {
    if (name == "opacity"sv) {
        node->setOpacity(value);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeColor3(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                        engine::Color3B color, ORVReader* /*reader*/) {
    if (name == "color"sv) {
        node->setColor(color);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeString(engine::Node* /*node*/, engine::Node* /*parent*/,
                                        const std::string& name, const std::string& text,
                                        ORVReader* /*reader*/) {
    customProperties_[name] = engine::Value(text);
}

// ---- Property types that only subclasses handle

void NodeLoader::logUnexpected(const std::string& name) {
    engine::log("Unexpected property: '%s'!", name.c_str());
}

void NodeLoader::onHandlePropTypePointLock(engine::Node* /*node*/, engine::Node* /*parent*/,
                                           const std::string& name, engine::Vec2 /*point*/,
                                           ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFloatScale(engine::Node* /*node*/, engine::Node* /*parent*/,
                                            const std::string& name, float /*value*/, ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeIntegerLabeled(engine::Node* /*node*/, engine::Node* /*parent*/,
                                                const std::string& name, int /*value*/,
                                                ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFloatVar(engine::Node* /*node*/, engine::Node* /*parent*/,
                                          const std::string& name, ValueAndVariance /*value*/,
                                          ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeSpriteFrame(engine::Node* /*node*/, engine::Node* /*parent*/,
                                             const std::string& name, engine::SpriteFrame* /*frame*/,
                                             ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeTexture(engine::Node* /*node*/, engine::Node* /*parent*/,
                                         const std::string& name, engine::Texture* /*texture*/,
                                         ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeColor4FVar(engine::Node* /*node*/, engine::Node* /*parent*/,
                                            const std::string& name, const ColorAndVariance& /*color*/,
                                            ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFlip(engine::Node* /*node*/, engine::Node* /*parent*/,
                                      const std::string& name, Flip /*flip*/, ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeBlendFunc(engine::Node* /*node*/, engine::Node* /*parent*/,
                                           const std::string& name, engine::BlendFunc /*blend*/,
                                           ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFntFile(engine::Node* /*node*/, engine::Node* /*parent*/,
                                         const std::string& name, const std::string& /*file*/,
                                         ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeText(engine::Node* /*node*/, engine::Node* /*parent*/,
                                      const std::string& name, const std::string& /*text*/,
                                      ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFontTTF(engine::Node* /*node*/, engine::Node* /*parent*/,
                                         const std::string& name, const std::string& /*font*/,
                                         ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeBlock(engine::Node* /*node*/, engine::Node* /*parent*/,
                                       const std::string& name, const BlockData* /*block*/,
                                       ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeBlockControl(engine::Node* /*node*/, engine::Node* /*parent*/,
                                              const std::string& name, const BlockControlData* /*block*/,
                                              ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeORVFile(engine::Node* /*node*/, engine::Node* /*parent*/,
                                         const std::string& name, engine::Node* /*root*/,
                                         ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeSpineSkel(engine::Node* /*node*/, engine::Node* /*parent*/,
                                           const std::string& name, const std::string& /*file*/,
                                           ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeSpineAtlas(engine::Node* /*node*/, engine::Node* /*parent*/,
                                            const std::string& name, const std::string& /*file*/,
                                            ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeSkelFrame(engine::Node* /*node*/, engine::Node* /*parent*/,
                                           const std::string& name, const std::string& /*animation*/,
                                           float /*progress*/, bool /*loop*/, ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeSpineSkin(engine::Node* /*node*/, engine::Node* /*parent*/,
                                           const std::string& name, const std::string& /*skin*/,
                                           ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFrameSet(engine::Node* /*node*/, engine::Node* /*parent*/,
                                          const std::string& name, const std::vector<FramePath>& /*frames*/,
                                          ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypePercent(engine::Node* /*node*/, engine::Node* /*parent*/,
                                         const std::string& name, int /*value*/, ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeColor4(engine::Node* /*node*/, engine::Node* /*parent*/,
                                        const std::string& name, engine::Color4B /*color*/,
                                        ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeCallbacks(engine::Node* /*node*/, engine::Node* /*parent*/,
                                           const std::string& name, const CallbacksData* /*callbacks*/,
                                           ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeLocalization(engine::Node* /*node*/, engine::Node* /*parent*/,
                                              const std::string& name,
                                              const engine::LocalizationModel& /*model*/,
                                              ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeLocalizationV2(engine::Node* /*node*/, engine::Node* /*parent*/,
                                                const std::string& name,
                                                const engine::LocalizationModelV2& /*model*/,
                                                ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeTableviewOrvFile(engine::Node* /*node*/, engine::Node* /*parent*/,
                                                  const std::string& name,
                                                  const std::vector<engine::Node*>& /*roots*/,
                                                  ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypePbVertsFile(engine::Node* /*node*/, engine::Node* /*parent*/,
                                             const std::string& name, const std::string& /*file*/,
                                             ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeSeparatorCheck(engine::Node* /*node*/, engine::Node* /*parent*/,
                                                const std::string& name, bool /*value*/,
                                                ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeMinMaxGradientData(engine::Node* /*node*/, engine::Node* /*parent*/,
                                                    const std::string& name,
                                                    const OPX::MinMaxGradientData& /*gradient*/,
                                                    ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeMinMaxCurveData(engine::Node* /*node*/, engine::Node* /*parent*/,
                                                 const std::string& name,
                                                 const OPX::MinMaxCurveData& /*curve*/,
                                                 ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeEmissionData(engine::Node* /*node*/, engine::Node* /*parent*/,
                                              const std::string& name, const OPX::EmissionData& /*emission*/,
                                              ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFloatXYZ(engine::Node* /*node*/, engine::Node* /*parent*/,
                                          const std::string& name, engine::Vec3 /*value*/,
                                          ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeMaterialFile(engine::Node* /*node*/, engine::Node* /*parent*/,
                                              const std::string& name, const std::string& /*file*/,
                                              ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeMaterialBall(engine::Node* /*node*/, engine::Node* /*parent*/,
                                              const std::string& name, const MaterialBall& /*material*/,
                                              ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeBakeDataFile(engine::Node* /*node*/, engine::Node* /*parent*/,
                                              const std::string& name, const std::string& /*file*/,
                                              ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeBakeAnimation(engine::Node* /*node*/, engine::Node* /*parent*/,
                                               const std::string& name, const std::string& /*animation*/,
                                               float /*start*/, bool /*loop*/, ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypePolygonFile(engine::Node* /*node*/, engine::Node* /*parent*/,
                                             const std::string& name, const std::string& /*file*/,
                                             ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypePolygonVerts(engine::Node* /*node*/, engine::Node* /*parent*/,
                                              const std::string& name,
                                              const std::vector<engine::Vec2>& /*vertices*/,
                                              ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeWise(engine::Node* /*node*/, engine::Node* /*parent*/,
                                      const std::string& name, const WiseEventData& /*event*/,
                                      ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeSpriteFrameI18n(
    engine::Node* /*node*/, engine::Node* /*parent*/, const std::string& name,
    const std::unordered_map<std::string, engine::Value>& /*frames*/, ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFontI18n(engine::Node* /*node*/, engine::Node* /*parent*/,
                                          const std::string& name, const engine::LocalizationFonts& /*fonts*/,
                                          ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeFontOptConfig(engine::Node* /*node*/, engine::Node* /*parent*/,
                                               const std::string& name,
                                               const engine::FontOptConfig& /*config*/,
                                               ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeToggleGroup(engine::Node* /*node*/, engine::Node* /*parent*/,
                                             const std::string& name, int /*group*/, ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeVideoConfig(engine::Node* /*node*/, engine::Node* /*parent*/,
                                             const std::string& name, const VideoConfigData& /*config*/,
                                             ORVReader* /*reader*/) {
    logUnexpected(name);
}

void NodeLoader::onHandlePropTypeLabelConfig(engine::Node* /*node*/, engine::Node* /*parent*/,
                                             const std::string& name,
                                             const std::vector<STLabelConfig>& /*configs*/,
                                             ORVReader* /*reader*/) {
    logUnexpected(name);
}

}  // namespace lumora
