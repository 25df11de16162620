#pragma once

#include "Classes/pieces/GameCandy.h"

namespace engine {
class FiniteTimeAction;
}

/// What a piece throws onto the cell of another, and what becomes of it there.
struct Throw {
    /// The picture that flies. It is in the effect layer or has no parent yet, and is removed when it lands.
    engine::Node* picture;
    /// The action that takes the picture to the cell.
    engine::FiniteTimeAction* flight;
    /// The piece that is made of it.
    CANDY_TYPE type;
    int data = 0;
    CANDY_FAKE fake = CANDY_FAKE_NONE;
    /// What the new piece's figure plays when it appears, if it has one.
    const char* landing = nullptr;
};

/// Replaces `target`, without a hit. The new piece takes the cell at once, so that it counts from now on, but
/// the cell is held and still shows the old piece until the picture lands. Then `onLanded` is called.
void throwOnto(GameCandy* target, const Throw& thrown, const std::function<void()>& onLanded = nullptr);

/// Returns the usual flight, one hop to the cell of `target`.
engine::FiniteTimeAction* createHop(float seconds, const GameCandy& target);
