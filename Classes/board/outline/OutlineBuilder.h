#pragma once

#include <array>
#include <functional>
#include <map>
#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/board/outline/GamePalace.h"
#include "engine/base/RefCounted.h"
#include "engine/base/WeakPtr.h"

/// Chooses the pieces that surround a region of the board, and remembers which cells each of them touches. A
/// subclass makes the pieces and shows them. They belong to their parent nodes, and outlive the builder.
class OutlineBuilder : public engine::RefCounted {
public:
    using Query = std::function<bool(const Cell&)>;

    /// Sets the test for the cells of the region. It is only asked about places within the board.
    void setQuery(Query query) { query_ = std::move(query); }

    /// Places the pieces of every cell of the region.
    virtual void build();
    /// Places the pieces that a cell of the region still lacks. Does nothing for any other place.
    void buildAtPos(const Cell& cell);
    /// Removes the pieces that touch a cell.
    void eraseAtPos(const Cell& cell);
    /// Closes the outline around the rest of the region. Call it after the cell has left the region.
    void melt(const Cell& cell);
    /// Removes all pieces.
    void clear();
    /// Forgets all pieces, and leaves them where they are.
    void reset();

protected:
    /// Where two cells touch only at a corner, a framed outline gives each an outer corner of its own. A
    /// plain one joins them with two inner corners.
    explicit OutlineBuilder(bool framed) : framed_(framed) {}

    bool isFramed() const { return framed_; }

    /// Shows a new piece at `offset` from the centre of the cell, and returns it.
    virtual GamePalace* placePiece(const Cell& cell, PALACES_POS position, const engine::Vec2& offset) = 0;

    std::vector<engine::RefPtr<GamePalace>> allPieces() const;
    std::vector<engine::RefPtr<GamePalace>> piecesAt(const Cell& cell) const;
    /// Forgets the pieces that touch a cell, and returns them.
    std::vector<engine::RefPtr<GamePalace>> takePiecesAt(const Cell& cell);

private:
    struct Rule;

    /// An id that is not in `pieces_` stands for no piece.
    struct CellPieces {
        std::vector<GamePalace::Id> touching;
        std::array<GamePalace::Id, 4> corners{};
    };

    bool contains(const Cell& cell) const;
    unsigned neighborsOf(const Cell& cell) const;
    void apply(const Rule& rule, const Cell& cell);

    const bool framed_;
    Query query_;
    board::PerCell<CellPieces> cells_;
    std::map<GamePalace::Id, engine::WeakPtr<GamePalace>> pieces_;
};
