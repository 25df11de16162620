#pragma once

#include <optional>
#include <string>

#include "Classes/board/outline/GamePalace.h"
#include "engine/base/RefPtr.h"
#include "engine/texture/Texture.h"

/// Cuts the pieces of an outline from its pictures, which it retains.
class Game9PalacesFactory {
public:
    /// Loads a hole and an island of the same size. If `island` is empty, `hole` names one picture of 9 x 3
    /// pieces: the island, the hole, and the variants for the top of a region. Returns nothing if a picture
    /// cannot be loaded.
    static std::optional<Game9PalacesFactory> load(const std::string& hole, const std::string& island);

    bool hasTwoPictures() const { return island_ != nullptr; }

    /// Returns a new piece, which the release pool owns. `top` asks for its top variant, if it has one.
    GamePalace* getPalaces(PALACES_POS position, bool top = false) const;

private:
    engine::RefPtr<engine::Texture> hole_;
    /// Null if all pieces are in `hole_`.
    engine::RefPtr<engine::Texture> island_;
};
