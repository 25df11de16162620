#pragma once

#include "engine/base/RefPtr.h"
#include "lumora/loaders/NodeLoader.h"

/// Reads the scene file that has the name of its root's class, which `loader` creates. Returns the root,
/// owned by the release pool, or null if the file cannot be read.
engine::Node* readIconAdScene(const char* className, const engine::RefPtr<lumora::NodeLoader>& loader);
