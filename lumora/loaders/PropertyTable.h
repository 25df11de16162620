#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/scene/Node.h"
#include "lumora/loaders/PropertyKind.h"

namespace lumora {

class ORVReader;

/// Maps the type and name of a property to the setter that applies it.
class PropertyTable {
public:
    /// Applies the property to the node. Returns false and does nothing if the property is not in the table
    /// or the node is not of the table's class. `value` must point to the C++ type of the property's kind.
    bool apply(ORVNodeProperty::PropertyType type, const std::string& name, engine::Node* node,
               const void* value, ORVReader* reader) const;

    /// Returns the set of property types that occur in the table.
    PropertyTypes getTypes() const;

protected:
    struct Entry {
        ORVNodeProperty::PropertyType type;
        std::string name;
        std::function<bool(engine::Node*, const void*, ORVReader*)> apply;
    };

    std::vector<Entry> entries_;
};

/// The property table for nodes of class T. Each entry has a kind, a name and a setter. The setter is a
/// member function of T, or any callable that takes the node, the value and optionally the reader.
template <typename T>
class PropertiesOf : public PropertyTable {
public:
    class Property : public Entry {
    public:
        template <typename Value, typename Setter>
        Property(PropertyKind<Value> kind, const std::string& name, Setter setter)
            : Entry{kind.type, name,
                    [setter](engine::Node* node, const void* value, [[maybe_unused]] ORVReader* reader) {
                        T* const target = dynamic_cast<T*>(node);
                        if (!target)
                            return false;
                        const Value& typed = *static_cast<const Value*>(value);
                        if constexpr (std::is_invocable_v<Setter, T&, const Value&, ORVReader*>) {
                            std::invoke(setter, *target, typed, reader);
                        } else {
                            std::invoke(setter, *target, typed);
                        }
                        return true;
                    }} {}

        /// Adapts a setter that takes an enum, which scene files store as an integer.
        template <typename Class, typename Enum>
        requires std::is_enum_v<Enum> Property(PropertyKind<int> kind, const std::string& name,
                                               void (Class::*setter)(Enum))
            : Property(kind, name,
                       [setter](T& node, int number) { (node.*setter)(static_cast<Enum>(number)); }) {}
    };

    PropertiesOf(std::initializer_list<Property> properties) { add(properties); }

    void add(std::initializer_list<Property> properties) {
        entries_.insert(entries_.end(), properties.begin(), properties.end());
    }
};

/// A setter that does nothing, for properties that only the scene editor uses.
inline constexpr auto ignored = [](const auto& /*node*/, const auto& /*value*/) {};

/// Wraps a setter so that null values are skipped.
template <typename T, typename Value>
auto unlessNull(void (T::*setter)(Value*)) {
    return [setter](T& node, Value* value) {
        if (value)
            (node.*setter)(value);
    };
}

}  // namespace lumora
