/*
 * Checks the text form of levels in both directions: parseLevel() and parseLevels() turn text into
 * records, while formatPieces(), formatTiles() and pieceToken() turn records back into one
 * standard text. Cells are named by column and then row, from the top left. Marks that a text
 * leaves out, such as where columns refill, are worked out from the holes and portals of its grid,
 * and showMark() prints them one bit at a time.
 */
#include "content/levels/LevelText.h"

#include <gmock/gmock.h>

#include "Classes/pieces/GameCandyFactory.h"
#include "content/Script.h"
#include "content/levels/Tokens.h"

using board::cellAt;
using namespace content;
using testing::ElementsAre;

namespace {

/// Returns the cells that have the TILE_ bit as "x", and the others as ".".
std::string showMark(const std::string& text, uint32_t mark) {
    const s_level_cfg record = parseLevel(text);
    return formatGrid([&](const Cell& cell) {
        return !record.hasCell(cell) ? "_" : record.tileAt(cell) & mark ? "x" : ".";
    });
}

TEST(LevelTextTest, TokensGiveTheCodesOfTheirPieces) {
    // Each row has the token, then its type, colour and data. GHOST2 and WISP2 share a type and
    // differ in bit 0x10 of the data. The X tokens spell out the codes: X22.5r is type 22 with
    // data 5 in red.
    const std::tuple<const char*, int, int, int> pieces[] = {
        {"r", 1, 1, 1},       {"o", 1, 6, 1},         {"=", 2, 0, 0},     {"|", 3, 0, 0},
        {"@p", 6, 5, 0},      {"C", 10, 0, 1},        {"C3", 10, 0, 3},   {"Cs", 10, 7, 1},
        {"BAG1g", 33, 4, 1},  {"E", 9, 0, 2},         {"BIRDy", 9, 2, 1}, {"RABBIT", 22, 0, 9},
        {"GHOST2", 29, 0, 2}, {"WISP2", 29, 0, 0x12}, {"v", 31, 0, 5},    {"SOAP", 35, 0, 2},
        {"F", 27, 0, 0},      {"X22.5r", 22, 1, 5},   {"X1", 1, 0, 0},    {"X0", 0, 0, 0},
    };
    for (const auto& [token, type, color, data] : pieces) {
        const LevelPiece piece = parsePiece(token).piece;
        EXPECT_EQ(std::tuple(int{piece.type}, int{piece.color}, piece.data), std::tuple(type, color, data))
            << token;
        // The way back must give the same spelling, so these tokens are the standard ones.
        EXPECT_EQ(pieceToken(piece.type, piece.color, piece.data), token);
    }
}

TEST(LevelTextTest, APieceInPlayKeepsItsToken) {
    // Data that differs from the value a token stands for does not turn the name into an X token.
    EXPECT_EQ(pieceToken(CANDY_TYPE_NORMAL, CANDY_COLOR_RED, 5), "r");
    EXPECT_EQ(pieceToken(CANDY_TYPE_CLOCK, CANDY_COLOR_RED, 7), "Tr");
    EXPECT_EQ(pieceToken(CANDY_TYPE_ICE_EAT, CANDY_COLOR_NONE, 3), "FF");
    EXPECT_EQ(pieceToken(CANDY_TYPE_SUPER_BIG, CANDY_COLOR_NONE, 6), "AAA");
}

TEST(LevelTextTest, TheFactoryFindsEveryPartOfALargePiece) {
    for (const std::string token : {"AA2", "FF", "KK2", "LL3", "MM", "CHESTr", "NEST5", "STAGE", "AAA"}) {
        const PieceShape shape = parsePiece(token);
        // The token stands at the top left of its square, and a + marks each other cell that the
        // piece covers.
        const std::string text = token + (shape.side == 3 ? " + + / + + + / + + +" : " + / + +");
        const s_level_cfg record = parseLevel(text);
        EXPECT_EQ(formatPieces(record), text);
        for (int index = 0; index < shape.side * shape.side; index++) {
            // The piece lies in the corner of the board, so a part's place within the piece is
            // also its cell. With side 3, index 5 is column 2, row 1.
            const Cell cell = cellAt(index % shape.side, index / shape.side);
            const LevelPiece& piece = record.pieces[board::indexOf(cell)];
            const GameCandyFactory::Part part = GameCandyFactory::getPart(piece.type, piece.data);
            EXPECT_EQ(part.type, shape.piece.type) << token;
            EXPECT_EQ(cellAt(part.column, part.row), cell) << token;
        }
    }
}

TEST(LevelTextTest, GridsArePrintedInOneForm) {
    const s_level_cfg record = parseLevel(R"(
        _ _  _ _   # a row of holes
        r C1 _ ?1 _
        . g  b
        . .
        tiles: . / pl c / c c c / c C
        rule 1: D)");
    // Holes at the end of a row are dropped, down to one for an empty row, and C1 becomes C
    // because 1 is its usual data.
    EXPECT_EQ(formatPieces(record), "_ / r C _ ?1 / . g b / . .");
    // The case of c follows from the cell and not from the text: it is C where column and row add
    // up to an even number, as at (1, 1).
    EXPECT_EQ(formatTiles(record), "_ / lp C _ . / C c C / c C");
}

TEST(LevelTextTest, ColumnsAreRefilledAtTheirTopsUnlessTheTextSaysOtherwise) {
    const std::string grid = "; . _ . / . . . / _ . . / . . .";
    // Column 0 gets a second mark in its last row because the hole above cuts it off from the
    // first.
    EXPECT_EQ(showMark(grid, TILE_SPAWN), "x _ x / . x . / _ . . / x . .");
    // The portal's exit at the top of column 2 feeds that column, so it needs no refill of its
    // own.
    EXPECT_EQ(showMark("portal: 0,1 > 2,0" + grid, TILE_SPAWN), "x _ . / . x . / _ . . / x . .");
    // Naming one cell replaces the marks that would have been worked out.
    EXPECT_EQ(showMark("refill 2,0: ?" + grid, TILE_SPAWN), ". _ x / . . . / _ . . / . . .");
    EXPECT_EQ(showMark("refill: none" + grid, TILE_SPAWN), ". _ . / . . . / _ . . / . . .");
    EXPECT_EQ(showMark("exits: bottom; portal: 0,1 > 2,0" + grid, TILE_EXIT),
              ". _ . / . . . / _ . . / x x x");
    // Two rules on one cell make two entries, and a missing weight is 1.
    EXPECT_THAT(parseLevel("refill: 9 ?, ?2; rule 2: D; r").spawnTiles,
                ElementsAre(s_spawn_tile{cellAt(0, 0), 0, 9}, s_spawn_tile{cellAt(0, 0), 2, 1}));
}

TEST(LevelTextTest, AnimalsLeaveAtTheLowestRowAndComeInOnlyWhereTheyGetThere) {
    const std::string lines = "exits: bottom; entries: top; portal: 1,1 > 3,1; ";
    const std::string grid = ". . . / . . . . / . _ _ .";
    EXPECT_EQ(showMark(lines + grid, TILE_EXIT), ". . . / . . . . / x _ _ x");
    // Column 0 drops straight to an exit, and column 1 gets to one through the portal. Column 2
    // ends above a hole, and column 3 starts at the portal's exit, so neither lets animals in.
    EXPECT_EQ(showMark(lines + grid, TILE_ANIMAL_ENTRY), "x x . / . . . . / . _ _ .");
}

TEST(LevelTextTest, AFileHoldsSeveralLevels) {
    const std::vector<LevelSource> levels =
        parseLevels("level: 3\nr r\ntiles: p\n\nlevel: C4 E2\ng g\n", "some.levels");
    ASSERT_EQ(levels.size(), 2u);
    EXPECT_EQ(formatTiles(levels[0].record), "p .");
    EXPECT_EQ(formatPieces(levels[1].record), "g g");
    // The place is the line of the level's own "level:" keyword, counted through the whole file.
    EXPECT_EQ(levels[1].place, "some.levels:5");
    EXPECT_THAT(levels[1].slots, ElementsAre(testing::FieldsAre("C", 4), testing::FieldsAre("E", 2)));
}

TEST(LevelTextTest, AMistakeIsReportedWithItsLine) {
    const std::pair<std::string, std::string> mistakes[] = {
        {"r Q", "3: \"Q\" is not a piece"},
        {"r D2", "3: \"D2\" is not a piece"},
        {"r r r r r r r r r r", "3: more than 9 columns"},
        {"r +", "3: a + belongs to no large piece"},
        {"MM +\nr +", "4: \"r\" stands where a large piece needs a +"},
        {"MM +\n+", "1: a large piece lacks a +"},
        {"tiles: . . p", "3: \"p\" lies on a hole"},
        {"move: 3", "3: \"move\" is not a keyword"},
        {"moves: 256", "3: \"256\" is not a number from 0 to 255"},
        {"moves: 3\nmoves: 4", "4: \"moves\" is given twice"},
        {"goals: 3 reds", "3: \"reds\" is not a goal"},
        {"goals: 10 coin", "1: a goal of coins is no multiple of three"},
        {"rule: MM", "3: \"MM\" is not a piece of one cell"},
        {"refill: ?1", "3: \"?1\" names no rule of the level"},
        {"?3", "1: a cell draws from a rule that the level does not define"},
        {"exits: 1..2,0", "3: there is no cell at 2,0"},
        {"portal: 0,0 > 0,0", "1: portals lead round in a circle"},
        {"limit C: 2", "3: \"C\" cannot be limited"},
        {"level: D4", "3: there is no level set \"D\""},
    };
    for (const auto& [lines, message] : mistakes) {
        const std::string text = "level: 1\nr r\n" + lines;
        // The message is compared as a whole, so a change of wording fails here too.
        EXPECT_THAT([&text] { parseLevels(text, "f"); }, testing::ThrowsMessage<Error>("f:" + message));
    }
}

}  // namespace
