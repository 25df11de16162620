/*
 * Creates plain nodes and applies stored properties to them. parseProperties() walks a node's
 * stored lists, records a base value for what a timeline animates, and passes each property to
 * handleProperties(), which decodes it and calls the handler for its type. A handler asks the
 * loader's tables first, then tries the names common to all nodes, and finally keeps the value as
 * a custom property or logs it. Call loadNode() before parseProperties(), because it empties the
 * custom properties that the previous node left in this shared loader.
 */
#include "lumora/loaders/NodeLoader.h"

#include <algorithm>
#include <cstring>
#include <string_view>
#include <unordered_set>

#include "engine/base/Log.h"
#include "engine/scene/Node.h"
#include "engine/texture/SpriteFrame.h"
#include "lumora/loaders/PropertyTable.h"
#include "lumora/nodes/ORVFile.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/timeline/ORVNodePropertyHelper.h"

namespace lumora {
namespace {

using namespace std::string_view_literals;

/// Returns whether the property is the one with this name. Every property of a scene is asked this, and a
/// string's own operator calls functions even if the lengths differ.
inline bool is(const std::string& name, std::string_view expected) {
    // The lengths are compared first, so memcmp() never reads past the shorter text: "scale"
    // against "position" stops at 5 against 8.
    return name.size() == expected.size() && std::memcmp(name.data(), expected.data(), expected.size()) == 0;
}

/// The names of the root's properties that an embedding scene may override. It is stored as the root's user
/// object until the outermost scene has been read.
class ExposedProperties : public engine::RefCounted {
public:
    std::unordered_set<std::string> names;
};

// Adds the name to the root's set, which is created for the first name. A user object of another
// class fails the cast and is replaced by the set.
void exposeProperty(engine::Node* root, const std::string& name) {
    ExposedProperties* exposed = dynamic_cast<ExposedProperties*>(root->getUserObject());
    if (!exposed) {
        exposed = new ExposedProperties();
        // The temporary from adopt() is gone after this statement, yet the set is used below, so
        // this relies on the node holding a reference of its own.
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

// The custom properties are cleared after createNode() has run, so entries that an override leaves
// there are dropped too, and parseProperties() starts with an empty map.
engine::Node* NodeLoader::loadNode(engine::Node* parent, ORVReader* reader) {
    engine::Node* const node = createNode(parent, reader);
    if (!customProperties_.empty())
        customProperties_.clear();
    return node;
}

engine::Node* NodeLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    return engine::Node::create();
}

// Applies two lists in turn. The first belongs to the node itself. The second, the extra
// properties, goes to the embedded scene's root if the node is a placeholder that has one, as far
// as that root has exposed the names. For example, if the embedded root has the extra property
// "color" and the placeholder stores extra values for "color" and "opacity", the color is applied,
// while the opacity leaves the root unchanged.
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
    // This comes after the loop above because a property of type ORVFile in the first list loads
    // the embedded scene whose root is needed here.
    const ORVFile* const placeholder = dynamic_cast<const ORVFile*>(node);
    engine::Node* const embeddedRoot = placeholder ? placeholder->getORVFileNode() : nullptr;
    const std::unordered_set<int> ownNames = namesOf(stored.properties());
    // A placeholder is excluded even if it is the scene's root: its extra properties override
    // those of another root instead of being offered for overriding.
    const bool isSceneRoot = !placeholder && node == reader->getAnimationManager()->getRootNode();
    for (const LumoraInfo::Property& property : stored.extraproperties()) {
        const std::string& name = reader->readCachedString(property.name());
        if (isSceneRoot)
            exposeProperty(node, name);
        // A placeholder hands its base values to the embedded root later, together with its tracks. What it
        // stores for itself takes precedence.
        if (!embeddedRoot || !ownNames.contains(property.name()))
            recordBaseValue(node, reader, property);
        // Without an embedded root the value is applied to the node itself. With one, a name that
        // is not exposed is still passed on, so that any resource it refers to is loaded all the
        // same.
        handleProperties(embeddedRoot ? embeddedRoot : node, parent, reader, name,
                         static_cast<ORVNodeProperty::PropertyType>(property.type()), property.value(),
                         !embeddedRoot || isPropertyExposed(embeddedRoot, name), quorvelName, nodeKey);
    }
}

void NodeLoader::recordBaseValue(engine::Node* node, ORVReader* reader,
                                 const LumoraInfo::Property& property) {
    const std::set<std::string>& animated = reader->getAnimatedProperties();
    const auto type = static_cast<ORVNodeProperty::PropertyType>(property.type());
    // The set is tested again because the loop over the extra properties calls this without a
    // test. Both conditions spare the name lookup below.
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
        // For a sprite frame the player also receives the frame object and its names. An empty
        // frame name means that no frame is set, so neither is passed on.
        if (!frameName.empty()) {
            player->setObject(reader->getFrameOfProperty(frameName, sheet), node, name);
            player->addSpriteFrameForNode(node, name, frameName, sheet);
        }
    }
}

void NodeLoader::use(const PropertyTable& table) {
    // Base class constructors run first, so this list is ordered from base to derived, which
    // searchTables() relies on.
    tables_.push_back(&table);
    // applyListed() tests this union before it searches, so a type missing here would make the
    // table's entries of that type unreachable.
    types_ |= table.getTypes();
}

// Offers the property to the tables from the newest to the oldest and stops at the first that
// applies it, so a name listed twice is set once. The value is untyped here and must point to the
// C++ type that belongs to the property type, which applyListed() ensures through its PropertyKind
// argument.
bool NodeLoader::searchTables(ORVNodeProperty::PropertyType type, engine::Node* node, const std::string& name,
                              const void* value, ORVReader* reader) const {
    return std::any_of(tables_.rbegin(), tables_.rend(), [&](const PropertyTable* table) {
        return table->apply(type, name, node, value, reader);
    });
}

// ---- Properties common to all nodes. Most properties of a scene are among these, so no table is searched
// for them.

void NodeLoader::onHandlePropTypePosition(engine::Node* node, engine::Node* /*parent*/,
                                          const std::string& name, engine::Vec2 position, ORVReader* reader) {
    // The tables are asked before the common names, here and in the handlers below, so a loader
    // can list a common name such as "position" to replace its usual setter.
    if (applyListed(kind::position, node, name, position, reader))
        return;
    if (is(name, "position"sv)) {
        node->setPosition(position);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypePoint(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                       engine::Vec2 point, ORVReader* reader) {
    if (applyListed(kind::point, node, name, point, reader))
        return;
    if (is(name, "anchorPoint"sv)) {
        node->setAnchorPoint(point);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeSize(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                      const engine::Size& size, ORVReader* reader) {
    if (applyListed(kind::size, node, name, size, reader))
        return;
    if (is(name, "contentSize"sv)) {
        node->setContentSize(size);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeScaleLock(engine::Node* node, engine::Node* /*parent*/,
                                           const std::string& name, engine::Vec2 scale, ORVReader* reader) {
    if (applyListed(kind::scaleLock, node, name, scale, reader))
        return;
    if (is(name, "scale"sv)) {
        node->setScaleX(scale.x);
        node->setScaleY(scale.y);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeFloat(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                       float value, ORVReader* reader) {
    // No float property is common to all nodes, so whatever the tables do not list becomes a
    // custom property. A repeated name overwrites the earlier value.
    if (!applyListed(kind::floatValue, node, name, value, reader))
        customProperties_[name] = engine::Value(value);
}

void NodeLoader::onHandlePropTypeDegrees(engine::Node* node, engine::Node* /*parent*/,
                                         const std::string& name, float degrees, ORVReader* reader) {
    if (applyListed(kind::degrees, node, name, degrees, reader))
        return;
    if (is(name, "rotation"sv)) {
        node->setRotation(degrees);
    } else if (is(name, "rotationX"sv)) {
        node->setRotationSkewX(degrees);
    } else if (is(name, "rotationY"sv)) {
        node->setRotationSkewY(degrees);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeInteger(engine::Node* node, engine::Node* /*parent*/,
                                         const std::string& name, int value, ORVReader* reader) {
    if (applyListed(kind::integer, node, name, value, reader))
        return;
    if (is(name, "tag"sv)) {
        node->setTag(value);
    } else {
        customProperties_[name] = engine::Value(value);
    }
}

void NodeLoader::onHandlePropTypeFloatXY(engine::Node* node, engine::Node* /*parent*/,
                                         const std::string& name, engine::Vec2 value, ORVReader* reader) {
    if (applyListed(kind::floatXY, node, name, value, reader))
        return;
    if (is(name, "skew"sv)) {
        node->setSkewX(value.x);
        node->setSkewY(value.y);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeCheck(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                       bool value, ORVReader* reader) {
    if (applyListed(kind::check, node, name, value, reader))
        return;
    if (is(name, "visible"sv)) {
        node->setVisible(value);
    } else if (is(name, "ignoreAnchorPointForPosition"sv)) {
        node->setIgnoreAnchorPointForPosition(value);
    } else if (is(name, "cascadeOpacityEnabled"sv)) {
        node->setCascadeOpacityEnabled(value);
    } else if (is(name, "cascadeColorEnabled"sv)) {
        node->setCascadeColorEnabled(value);
    } else {
        // Unknown names end up here without a log message, so a mistyped common name such as
        // "visble" shows up only among the custom properties.
        customProperties_[name] = engine::Value(value);
    }
}

void NodeLoader::onHandlePropTypeByte(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                      uint8_t value, ORVReader* reader) {
    if (applyListed(kind::byte, node, name, value, reader))
        return;
    if (is(name, "opacity"sv)) {
        node->setOpacity(value);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeColor3(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                        engine::Color3B color, ORVReader* reader) {
    if (applyListed(kind::color3, node, name, color, reader))
        return;
    if (is(name, "color"sv)) {
        node->setColor(color);
    } else {
        logUnexpected(name);
    }
}

void NodeLoader::onHandlePropTypeString(engine::Node* node, engine::Node* /*parent*/, const std::string& name,
                                        const std::string& text, ORVReader* reader) {
    if (!applyListed(kind::string, node, name, text, reader))
        customProperties_[name] = engine::Value(text);
}

// ---- Property types that only tables and subclasses handle

void NodeLoader::logUnexpected(const std::string& name) {
    engine::log("Unexpected property: '%s'!", name.c_str());
}

// Defines one handler per special kind: TYPE completes the method's name, KIND selects the
// PropertyKind constant, and PARAMETER is the type in which the value is passed. These handlers
// try no common names, so a value that no table takes is logged.
#define LUMORA_DEFINE_HANDLER(TYPE, KIND, PARAMETER)                                                       \
    void NodeLoader::onHandlePropType##TYPE(engine::Node* node, engine::Node* /*parent*/,                  \
                                            const std::string& name, PARAMETER value, ORVReader* reader) { \
        if (!applyListed(kind::KIND, node, name, value, reader))                                           \
            logUnexpected(name);                                                                           \
    }
LUMORA_SPECIAL_KINDS(LUMORA_DEFINE_HANDLER)
#undef LUMORA_DEFINE_HANDLER

void NodeLoader::onHandlePropTypeSkelFrame(engine::Node* node, engine::Node* /*parent*/,
                                           const std::string& name, const std::string& animation,
                                           float progress, bool loop, ORVReader* reader) {
    // The braced list can build the value because type_identity_t keeps this parameter out of type
    // deduction, which leaves the type to the kind alone. The value is a temporary that is gone
    // after this call, so a setter must copy what it wants to keep.
    if (!applyListed(kind::skelFrame, node, name, {animation, progress, loop}, reader))
        logUnexpected(name);
}

void NodeLoader::onHandlePropTypeBakeAnimation(engine::Node* node, engine::Node* /*parent*/,
                                               const std::string& name, const std::string& animation,
                                               float start, bool loop, ORVReader* reader) {
    if (!applyListed(kind::bakeAnimation, node, name, {animation, start, loop}, reader))
        logUnexpected(name);
}

}  // namespace lumora
