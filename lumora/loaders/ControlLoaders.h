/*
 * Declares the loaders for controls, whose constructors register their property tables, with the
 * two button loaders building on the properties that ControlLoader registers for every control.
 */
#pragma once

#include "engine/ui/ControlButton.h"
#include "engine_ext/ui/ORVNodeButton.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Loads the properties common to all controls.
class ControlLoader : public NodeLoader {
public:
    ControlLoader();
};

class ControlButtonLoader : public LoaderOf<engine::ControlButton, ControlLoader> {
public:
    ControlButtonLoader();
};

class ORVNodeButtonLoader : public LoaderOf<ORVNodeButton, ControlLoader> {
public:
    ORVNodeButtonLoader();
};

}  // namespace lumora
