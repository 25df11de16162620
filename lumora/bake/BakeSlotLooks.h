#pragma once

#include <string>
#include <unordered_map>

#include "engine/base/RefPtr.h"
#include "engine/math/Color.h"
#include "engine/texture/Texture.h"
#include "lumora/bake/BakeRecords.h"

/// The colours and pictures that a baked node shows instead of those that were baked, by slot name.
class BakeSlotLooks {
public:
    void setColor(const std::string& slotName, const engine::Color4F& color) { colors_[slotName] = color; }
    /// Returns the colour that was set for the slot, or all zeros.
    engine::Color4F getColor(const std::string& slotName) const;
    /// Returns the colour to draw the slot with, given the one that was baked. Both are premultiplied.
    engine::Color4B tint(const std::string& slotName, engine::Color4B baked) const;

    /// A picture in place of the baked one.
    struct Picture {
        OrvSkinInfo skin;
        engine::RefPtr<engine::Texture> texture;  ///< null while there is no such sprite frame
        bool isNew = true;                        ///< it has not been drawn yet
    };

    void setPicture(const std::string& slotName, const OrvSkinInfo& skin);
    /// Returns the picture to draw the slot with, or null for the baked one. If it is another one than in the
    /// last call, the state is told to write new texture coordinates.
    const Picture* findPicture(const std::string& slotName, BKAE_FRAME_PLAY* state);

private:
    std::unordered_map<std::string, engine::Color4F> colors_;
    std::unordered_map<std::string, Picture> pictures_;
};
