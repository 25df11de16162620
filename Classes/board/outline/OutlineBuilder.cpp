/*
 * Works out which border pieces a region needs and keeps track of them. For each cell inside the
 * region, the neighbours that are also inside become a set of bits, which is matched against a
 * table of rules; each match asks the subclass for a piece through placePiece(). A piece lies on a
 * corner that several cells share, so its id is noted in each cell concerned, while pieces_ says
 * which ids still count. Lookups go through pieces_, because a cell may still list ids that were
 * taken away through a neighbour.
 */
#include "Classes/board/outline/OutlineBuilder.h"

#include <cstdlib>

#include "engine/base/Log.h"

using engine::RefPtr;
using engine::Vec2;

namespace {

/// The eight neighbours of a cell, as bits of a set.
enum Neighbor : unsigned { U = 1, D = 2, L = 4, R = 8, UR = 16, UL = 32, DR = 64, DL = 128 };

// Steps count cells, and rows grow downwards, so the neighbour above has a y of -1.
struct NeighborStep {
    Neighbor neighbor;
    Vec2 step;
};
/// In the order in which melt() rebuilds them.
constexpr NeighborStep neighborSteps[] = {{U, {0, -1}},  {D, {0, 1}},    {L, {-1, 0}}, {R, {1, 0}},
                                          {UR, {1, -1}}, {UL, {-1, -1}}, {DR, {1, 1}}, {DL, {-1, 1}}};

/// The low bit is set on the right and the high bit at the bottom.
enum Corner : unsigned { topLeft, topRight, bottomLeft, bottomRight };

// Unlike rows, these offsets grow upwards: bottomRight has both bits set and gives plus half a
// cell across and minus half a cell in height.
Vec2 offsetOf(Corner corner) {
    return {corner & topRight ? board::halfCell : -board::halfCell,
            corner & bottomLeft ? -board::halfCell : board::halfCell};
}

/// Returns what a corner of a cell is to the neighbour that shares it.
unsigned seenFrom(const Vec2& step, Corner corner) {
    // A sideways step swaps left and right, and a step up or down swaps top and bottom. The
    // bottomRight corner, 3, is bottomLeft, 2, to the cell on the right and topLeft, 0, to the one
    // at the lower right.
    return corner ^ (step.x != 0 ? topRight : topLeft) ^ (step.y != 0 ? bottomLeft : topLeft);
}

enum class Mode { both, framed, plain };

void removeAll(const std::vector<RefPtr<GamePalace>>& pieces) {
    for (const auto& piece : pieces) {
        piece->setVisible(false);
        piece->removeFromParent();
    }
}

}  // namespace

/// Puts a piece on a corner of a cell if some neighbours are inside the region and others outside. The piece
/// is shared with those inside.
struct OutlineBuilder::Rule {
    // Rules marked both apply to every outline, the others only to outlines with or without a
    // frame.
    Mode mode;
    // Neighbours in neither set do not matter to the rule.
    unsigned inside;
    unsigned outside;
    PALACES_POS position;
    Corner corner;
    /// Whether the piece is placed even if the corner has one.
    bool stacks = false;
};

void OutlineBuilder::build() {
    for (int column = 0; column < board::columns; ++column) {
        for (int row = 0; row < board::rows; ++row)
            buildAtPos(board::cellAt(column, row));
    }
}

void OutlineBuilder::buildAtPos(const Cell& cell) {
    using enum PALACES_POS;
    static constexpr Rule rules[] = {
        {Mode::both, R, U | UR, islandTop, topRight},
        {Mode::both, R, D | DR, islandBottom, bottomRight},
        {Mode::both, D, R | DR, holeLeft, bottomRight},
        {Mode::both, D, L | DL, holeRight, bottomLeft},
        {Mode::both, R | D | DR, 0, islandCenter, bottomRight},

        {Mode::framed, 0, L | U, islandTopLeft, topLeft},
        {Mode::framed, 0, R | U, islandTopRight, topRight},
        {Mode::framed, 0, L | D, islandBottomLeft, bottomLeft},
        {Mode::framed, 0, R | D, islandBottomRight, bottomRight},
        {Mode::framed, U | UL, L, holeTopRight, topLeft},
        {Mode::framed, U | UR, R, holeTopLeft, topRight},
        {Mode::framed, R | UR, U, holeBottomRight, topRight},
        {Mode::framed, R | U, UR, holeBottomLeft, topRight},

        {Mode::plain, 0, L | U | UL, islandTopLeft, topLeft},
        {Mode::plain, 0, R | U | UR, islandTopRight, topRight},
        {Mode::plain, 0, L | D | DL, islandBottomLeft, bottomLeft},
        {Mode::plain, 0, R | D | DR, islandBottomRight, bottomRight},
        {Mode::plain, UL, L, holeTopRight, topLeft, true},
        {Mode::plain, UR, R, holeTopLeft, topRight, true},
        {Mode::plain, UR, U, holeBottomRight, topRight, true},
        {Mode::plain, UL, U, holeBottomLeft, topLeft, true},
    };

    ENGINE_ASSERT(query_ != nullptr);
    // Pieces are placed only from cells inside the region. This also lets melt() pass neighbours
    // that lie off the board.
    if (!contains(cell))
        return;
    const unsigned neighbors = neighborsOf(cell);
    const Mode otherMode = framed_ ? Mode::plain : Mode::framed;
    for (const Rule& rule : rules) {
        // For the first rule the mask is R, U and UR. Neighbours R and D leave only R, which
        // matches; R and U leave both, which does not. The search goes on after a match, since a
        // cell can need several pieces.
        if (rule.mode != otherMode && (neighbors & (rule.inside | rule.outside)) == rule.inside)
            apply(rule, cell);
    }
}

void OutlineBuilder::eraseAtPos(const Cell& cell) {
    removeAll(takePiecesAt(cell));
}

// The query must already exclude the cell, or its neighbours would be built as if it were still
// there. They need rebuilding because the pieces they shared with it are gone.
void OutlineBuilder::melt(const Cell& cell) {
    eraseAtPos(cell);
    for (const auto& [neighbor, step] : neighborSteps)
        buildAtPos(cell + step);
}

void OutlineBuilder::clear() {
    removeAll(allPieces());
    reset();
}

// Forgets the records only; pieces on a layer stay there. clear() takes them off first.
void OutlineBuilder::reset() {
    cells_.fill({});
    pieces_.clear();
}

std::vector<RefPtr<GamePalace>> OutlineBuilder::allPieces() const {
    std::vector<RefPtr<GamePalace>> pieces;
    for (const auto& [id, piece] : pieces_) {
        if (piece)
            pieces.emplace_back(piece.get());
    }
    return pieces;
}

std::vector<RefPtr<GamePalace>> OutlineBuilder::piecesAt(const Cell& cell) const {
    std::vector<RefPtr<GamePalace>> pieces;
    if (!board::contains(cell))
        return pieces;
    for (const GamePalace::Id id : cells_[board::indexOf(cell)].touching) {
        // An id that is no longer in pieces_ was taken through another cell, and is passed over.
        const auto found = pieces_.find(id);
        if (found != pieces_.end() && found->second)
            pieces.emplace_back(found->second.get());
    }
    return pieces;
}

std::vector<RefPtr<GamePalace>> OutlineBuilder::takePiecesAt(const Cell& cell) {
    std::vector<RefPtr<GamePalace>> pieces = piecesAt(cell);
    // Erasing the ids here frees the corners in the neighbouring cells too, although those still
    // list them. Ids are never reused, so an old one cannot match a newer piece.
    for (const auto& piece : pieces)
        pieces_.erase(piece->id());
    if (board::contains(cell))
        cells_[board::indexOf(cell)].touching.clear();
    return pieces;
}

bool OutlineBuilder::contains(const Cell& cell) const {
    // The bounds are checked before the query, which therefore never sees a cell off the board.
    // Such cells count as outside, so the region gets a border along the board's edge.
    return query_ && board::contains(cell) && query_(cell);
}

unsigned OutlineBuilder::neighborsOf(const Cell& cell) const {
    unsigned neighbors = 0;
    for (const auto& [neighbor, step] : neighborSteps) {
        if (contains(cell + step))
            neighbors |= neighbor;
    }
    return neighbors;
}

void OutlineBuilder::apply(const Rule& rule, const Cell& cell) {
    // A corner is taken while its id is in pieces_. That is why earlier rules, and cells built
    // earlier, win over later ones that do not stack.
    if (!rule.stacks && pieces_.contains(cells_[board::indexOf(cell)].corners[rule.corner]))
        return;
    // Both pictures have a bottom edge. Mixing the two keeps a long one from repeating.
    const bool otherBottom = rule.position == PALACES_POS::islandBottom && std::rand() % 2 == 1;
    // A swapped bottom edge is a hole piece to the subclass, but it is recorded on the same
    // corner.
    GamePalace* piece =
        placePiece(cell, otherBottom ? PALACES_POS::holeTop : rule.position, offsetOf(rule.corner));
    pieces_[piece->id()] = piece;

    const auto record = [&](const Vec2& step) {
        CellPieces& pieces = cells_[board::indexOf(cell + step)];
        pieces.touching.push_back(piece->id());
        // With stacked pieces the corner remembers the latest one, while the touching list keeps
        // them all.
        pieces.corners[seenFrom(step, rule.corner)] = piece->id();
    };
    record({0, 0});
    for (const auto& [neighbor, step] : neighborSteps) {
        // Only neighbours that the rule requires inside are recorded. They have passed contains(),
        // so the index is within the board.
        if (rule.inside & neighbor)
            record(step);
    }
}
