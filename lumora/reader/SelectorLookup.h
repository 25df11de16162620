#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "lumora/reader/Binding.h"
#include "lumora/reader/ORVReader.h"

namespace lumora {

/// Looks up a handler by name, first in the target itself if it is an ORVSelectorResolver, then in the
/// reader's resolver. Returns null if the name is unknown or `target` is null.
template <typename Selector>
Selector findSelector(const ORVReader& reader, engine::RefCounted* target, const std::string& name,
                      Selector (ORVSelectorResolver::*resolve)(engine::RefCounted*, const char*)) {
    if (!target || name.empty())
        return nullptr;
    ORVSelectorResolver* const ownResolver = dynamic_cast<ORVSelectorResolver*>(target);
    const Selector selector = ownResolver ? (ownResolver->*resolve)(target, name.c_str()) : nullptr;
    ORVSelectorResolver* const resolver = reader.getORVSelectorResolver();
    return selector || !resolver ? selector : (resolver->*resolve)(target, name.c_str());
}

/// Returns a callback that calls the handler on the target. The target is retained only during the call; once
/// it is destroyed the callback does nothing.
template <typename... Arguments>
auto bindSelector(engine::RefCounted* target, void (engine::RefCounted::*selector)(Arguments...)) {
    return [weakTarget = engine::WeakPtr(target), selector](Arguments... arguments) {
        if (const engine::RefPtr<engine::RefCounted> holder = weakTarget.get())
            (holder.get()->*selector)(arguments...);
    };
}

}  // namespace lumora
