#pragma once

#include <string>

#include "engine/sprite/Sprite.h"

/// A sprite that selects its frame by a name prefix and an index. For example, "coin_" and 3
/// select "coin_3.png".
class KelmFrameActionSprite : public engine::Sprite {
public:
    static KelmFrameActionSprite* create();

    /// Sets the prefix. It takes effect the next time the index is set.
    void setFrameNamePrefix(const std::string& prefix) { prefix_ = prefix; }
    /// Shows the frame with this index, from the current image's sprite sheet if several have it. Keeps the
    /// current image if there is no such frame.
    void setFrameIndex(int index);
    int getFrameIndex() const { return index_; }

    void updateFramePrefixAndIndex();

private:
    std::string prefix_;
    int index_ = -1;
};
