#pragma once

#include <string>

#include "engine/sprite/Sprite.h"

/// Shows the sprite frame named by a prefix and a number: "coin_" and 3 for "coin_3.png".
class KelmFrameActionSprite : public engine::Sprite {
public:
    static KelmFrameActionSprite* create();

    /// Takes effect with the next index.
    void setFrameNamePrefix(const std::string& prefix) { prefix_ = prefix; }
    const std::string& getFrameNamePrefix() const { return prefix_; }
    /// An index without frame keeps the picture.
    void setFrameIndex(int index);
    int getFrameIndex() const { return index_; }

    void updateFramePrefixAndIndex();

private:
    std::string prefix_;
    int index_ = -1;
};
