#pragma once

// The words of a level's text that stand for pieces, tile objects and goals. FORMAT.md lists them.

#include <string>

#include "Classes/board/level/LevelRecord.h"

namespace content {

constexpr char holeToken[] = "_";
constexpr char emptyToken[] = ".";
constexpr char randomToken[] = "?";
/// Stands in every cell of a large piece but the top left one.
constexpr char partToken[] = "+";

/// What a token of the board's grid puts on the board.
struct PieceShape {
    /// The piece, with the type that it reports in play.
    LevelPiece piece;
    /// The number of cells along each of its sides.
    int side = 1;

    /// Returns what the piece map holds for one of its cells, counted from its top left.
    LevelPiece getPart(int column, int row) const;
};

/// These throw an Error for a word that they do not know.
PieceShape parsePiece(const std::string& token);
/// Returns TILE_ bits.
uint32_t parseTile(const std::string& token);
WIN_CANDY parseGoal(const std::string& name);

/// Returns the token for a piece in play, from its getType(), colour and data word. A large piece has it in
/// its top left cell. What changes without a hit, such as a hint picture or a clock's count, is not part of
/// it.
std::string pieceToken(CANDY_TYPE type, CANDY_COLOR color, int data);
/// Returns the token for an entry of the piece map.
std::string pieceToken(const LevelPiece& piece);
/// Returns the token for the objects among the TILE_ bits.
std::string tileToken(uint32_t tile);

/// Parses a whole number. Throws an Error if the word is anything else, or outside the range.
int toInteger(const std::string& word, int least, int most);

}  // namespace content
