#pragma once

#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/Value.h"
#include "lumora/loaders/PropertyKind.h"

namespace LumoraInfo {
class Node;
class Property;
class Value;
}  // namespace LumoraInfo

namespace lumora {

class ORVReader;
class PropertyTable;

/// Creates the nodes of one type and applies their stored properties. This one creates plain nodes. Loaders
/// of other types derive from LoaderOf, or override createNode(), and list the properties that their nodes
/// add in a table.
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

    /// Adds a table, which takes precedence over those added earlier by base classes. The table must outlive
    /// the loader.
    void use(const PropertyTable& table);

    // One handler per property type, such as onHandlePropTypeColor3(). The implementations here apply the
    // properties in the loader's tables and those common to all nodes. They keep other Float, Integer, Check
    // and String values as custom properties, and log the rest as unexpected. Override one only for what a
    // table cannot express. Pointer arguments are valid only during the call.
#define LUMORA_DECLARE_HANDLER(TYPE, KIND, PARAMETER)                                                      \
    virtual void onHandlePropType##TYPE(engine::Node* node, engine::Node* parent, const std::string& name, \
                                        PARAMETER value, ORVReader* reader);
    LUMORA_COMMON_KINDS(LUMORA_DECLARE_HANDLER)
    LUMORA_SPECIAL_KINDS(LUMORA_DECLARE_HANDLER)
#undef LUMORA_DECLARE_HANDLER
    virtual void onHandlePropTypeSkelFrame(engine::Node* node, engine::Node* parent, const std::string& name,
                                           const std::string& animation, float progress, bool loop,
                                           ORVReader* reader);
    virtual void onHandlePropTypeBakeAnimation(engine::Node* node, engine::Node* parent,
                                               const std::string& name, const std::string& animation,
                                               float start, bool loop, ORVReader* reader);

    static void logUnexpected(const std::string& name);

private:
    /// Applies the property if a table has it. Returns false and does nothing otherwise.
    template <typename Value>
    bool applyListed(PropertyKind<Value> kind, engine::Node* node, const std::string& name,
                     const std::type_identity_t<Value>& value, ORVReader* reader) const {
        return types_[static_cast<size_t>(kind.type)] && searchTables(kind.type, node, name, &value, reader);
    }
    bool searchTables(ORVNodeProperty::PropertyType type, engine::Node* node, const std::string& name,
                      const void* value, ORVReader* reader) const;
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

    std::vector<const PropertyTable*> tables_;
    // The property types used by any table. It lets the common properties, which are the majority and are in
    // no table, skip the search.
    PropertyTypes types_;
    std::unordered_map<std::string, engine::Value> customProperties_;
};

/// A loader that creates its nodes with T::create().
template <typename T, typename Base = NodeLoader>
class LoaderOf : public Base {
protected:
    engine::Node* createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) override { return T::create(); }
};

}  // namespace lumora
