/*
 * Finds a property by a linear scan over type and name, and collects the set of types that lets a
 * loader skip that scan.
 */
#include "lumora/loaders/PropertyTable.h"

namespace lumora {

bool PropertyTable::apply(ORVNodeProperty::PropertyType type, const std::string& name, engine::Node* node,
                          const void* value, ORVReader* reader) const {
    for (const Entry& entry : entries_) {
        // The first match decides, even if its setter returns false, so a later entry with the
        // same type and name is never reached.
        if (entry.type == type && entry.name == name)
            return entry.apply(node, value, reader);
    }
    return false;
}

PropertyTypes PropertyTable::getTypes() const {
    PropertyTypes types;
    for (const Entry& entry : entries_)
        types.set(static_cast<size_t>(entry.type));
    return types;
}

}  // namespace lumora
