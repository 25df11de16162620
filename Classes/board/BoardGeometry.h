#pragma once

#include <array>

#include "engine/math/Geometry.h"

/// A place on the board, in whole numbers: x is the column from the left and y the row from the top.
using Cell = engine::Vec2;

namespace board {

constexpr int columns = 9;
constexpr int rows = 10;
constexpr int cellCount = columns * rows;

/// The side of a cell, in the points of the board's layers.
constexpr float cellSize = 90;
constexpr float halfCell = cellSize / 2;
constexpr float width = columns * cellSize;
constexpr float height = rows * cellSize;

constexpr Cell noCell{-1, -1};

/// One value for each place on the board; see indexOf().
template <typename T>
using PerCell = std::array<T, cellCount>;

constexpr Cell cellAt(int column, int row) {
    return {static_cast<float>(column), static_cast<float>(row)};
}

constexpr Cell cellAt(int index) {
    return cellAt(index % columns, index / columns);
}

/// Returns whether the place lies within the 9 x 10 board. A level need not have a cell there.
constexpr bool contains(const Cell& cell) {
    return cell.x >= 0 && cell.x < columns && cell.y >= 0 && cell.y < rows;
}

/// Returns the index of a place that lies within the board, row by row from the top left.
constexpr int indexOf(const Cell& cell) {
    return static_cast<int>(cell.y) * columns + static_cast<int>(cell.x);
}

/// Returns the centre of any place, measured from the lower left corner of the board.
constexpr engine::Vec2 centerOf(const Cell& cell) {
    return {cell.x * cellSize + halfCell, height - cell.y * cellSize - halfCell};
}

}  // namespace board
