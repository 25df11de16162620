#pragma once

#include <string>

#include "engine/base/LogOnce.h"
#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "lumora/reader/Binding.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

/// Logs once that nobody has the handler that a scene names.
inline void reportMissingHandler(const std::string& sceneFile, const std::string& name) {
    engine::logOnce("The scene \"%s\" calls \"%s\", which the game does not have", sceneFile.c_str(),
                    name.c_str());
}

/// Looks up a handler by name, first in the target itself if it is an ORVSelectorResolver, then in the
/// reader's resolver. Returns null if `target` is null, or if the name is unknown, which is logged.
template <typename Selector>
Selector findSelector(const ORVReader& reader, engine::RefCounted* target, const std::string& name,
                      Selector (ORVSelectorResolver::*resolve)(engine::RefCounted*, const char*)) {
    if (!target || name.empty())
        return nullptr;
    ORVSelectorResolver* const ownResolver = dynamic_cast<ORVSelectorResolver*>(target);
    Selector selector = ownResolver ? (ownResolver->*resolve)(target, name.c_str()) : nullptr;
    ORVSelectorResolver* const resolver = reader.getORVSelectorResolver();
    if (!selector && resolver)
        selector = (resolver->*resolve)(target, name.c_str());
    if (!selector)
        reportMissingHandler(reader.getAnimationManager()->getORVFileName(), name);
    return selector;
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
