#pragma once

#include <map>
#include <string_view>

#include "Classes/game/Singleton.h"
#include "Classes/pieces/CandyType.h"
#include "engine/base/WeakPtr.h"

namespace engine {
class Node;
}

/// Chooses the layer of the board that each type of piece is drawn on. The rarer types get a layer for each
/// texture, so that pieces of one texture are drawn in one batch.
class CtlLyCandy : public Singleton<CtlLyCandy> {
public:
    void init() { textureLayers_.clear(); }
    void exit() { textureLayers_.clear(); }

    /// Returns the type's layer, which the board owns. It is created on first use.
    engine::Node* getLyCandy(CANDY_TYPE type);
    /// Returns the layer of the type's texture, whatever layer the type has. The type must be one that
    /// CANDY_TEXTURE_NAME knows.
    engine::Node* findLyCandyInArray(CANDY_TYPE type);
    /// Returns whether the type goes in the layer of the plain pieces in spite of its texture.
    static bool isForceLyCandyNormal(CANDY_TYPE type);

private:
    /// By the names in CANDY_TEXTURE_NAME.
    std::map<std::string_view, engine::WeakPtr<engine::Node>> textureLayers_;
};
