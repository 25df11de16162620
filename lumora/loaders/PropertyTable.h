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

/// Finds what is to be done with a property by its type and name.
class PropertyTable {
public:
    /// False, without doing anything, for a property that is not in the table and for a node of another class
    /// than the table is for. `value` points to a value of the property's kind.
    bool apply(ORVNodeProperty::PropertyType type, const std::string& name, engine::Node* node,
               const void* value, ORVReader* reader) const;

    /// Those that its properties have, by number.
    PropertyTypes getTypes() const;

protected:
    struct Entry {
        ORVNodeProperty::PropertyType type;
        std::string name;
        std::function<bool(engine::Node*, const void*, ORVReader*)> apply;
    };

    std::vector<Entry> entries_;
};

/// The properties of the nodes of class T, a line for each: its kind, its name, and what takes its value.
/// That is a member function of T or any callable, which gets the node, the value and, if it wants, the
/// reader.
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

        /// Files store an enumeration as its number.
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

/// For properties that only the scene editor uses.
inline constexpr auto ignored = [](const auto& /*node*/, const auto& /*value*/) {};

/// Leaves the node alone when the value is null.
template <typename T, typename Value>
auto unlessNull(void (T::*setter)(Value*)) {
    return [setter](T& node, Value* value) {
        if (value)
            (node.*setter)(value);
    };
}

}  // namespace lumora
