#pragma once

#include "Classes/UI/GameTools/GameTool.h"
#include "engine/base/WeakPtr.h"

namespace engine {
class Node;
}

class GameCandy;
class QCoreLayer;

/// The glove swaps two pieces, and takes a touch for each. The swap clears nothing and costs no move.
class ChangeTool : public GameTool {
public:
    void onProcess(const Cell& cell) override;
    bool isHoldingPiece() const override { return first_.cell != board::noCell; }
    void cancelToolUsing() override;

private:
    /// A piece that has been picked up. It stays in its cell, hidden, while a glove carries a copy of it.
    struct Pick {
        Cell cell = board::noCell;
        engine::WeakPtr<GameCandy> piece;
        /// The parent of the copy and the glove. The level screen's score layer owns it.
        engine::WeakPtr<engine::Node> floating;
        engine::WeakPtr<QCoreLayer> glove;

        bool isStillThere() const;
    };

    bool accepts(const Cell& cell) const override;
    static Pick pickUp(const Cell& cell);
    void onGloveMoveStart();
    void openGloves();
    void onGloveMoveEnd();

    Pick first_;
    Pick second_;
};
