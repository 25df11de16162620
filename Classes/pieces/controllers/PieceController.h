#pragma once

#include <algorithm>
#include <vector>

#include "Classes/game/Singleton.h"
#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"

/// The base of a controller, `Self`, that knows the level's pieces of one class, mostly to give them their
/// turn once per move. A piece registers when it is created. It need not unregister: it is left out as soon
/// as it is no longer on the board, in whichever way it leaves, and a fake never is.
template <typename Self, typename Piece>
class PieceController : public Singleton<Self> {
public:
    /// Called at the start and at the end of each level.
    void init() { pieces_.clear(); }
    void exit() { pieces_.clear(); }

    void registerCandy(Piece* piece) {
        std::erase(pieces_, nullptr);
        pieces_.emplace_back(piece);
    }
    /// Forgets a piece that stays on the board.
    void removeCandy(const Piece* piece) { std::erase(pieces_, piece); }

protected:
    /// Returns the pieces that are on the board, in the order of their registration. The result retains them,
    /// so anything may happen to the board while it is iterated.
    std::vector<engine::RefPtr<Piece>> getPieces() const {
        std::vector<engine::RefPtr<Piece>> onBoard;
        for (const engine::WeakPtr<Piece>& piece : pieces_) {
            if (isOnBoard(piece))
                onBoard.emplace_back(piece.get());
        }
        return onBoard;
    }
    /// Returns the number of pieces that are on the board.
    int getCount() const {
        return static_cast<int>(std::count_if(pieces_.begin(), pieces_.end(), isOnBoard));
    }
    /// Returns the number of those for which `test` holds.
    int count(bool (Piece::*test)() const) const {
        const auto holds = [test](const auto& piece) { return isOnBoard(piece) && (piece.get()->*test)(); };
        return static_cast<int>(std::count_if(pieces_.begin(), pieces_.end(), holds));
    }

private:
    static bool isOnBoard(const engine::WeakPtr<Piece>& piece) { return piece && piece->isOnBoard(); }

    std::vector<engine::WeakPtr<Piece>> pieces_;
};
