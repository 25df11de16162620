/*
 * Translates between the words of a level's text and the codes of pieces, tile objects and goals.
 * Constant tables drive the work: parsing looks an entry up by its name or letter, and writing
 * looks it up by its codes. A piece's token is a name, an optional number and an optional colour
 * letter, in that order, and parsePiece takes it apart from the colour end. Pieces that no entry
 * describes are written with their bare type code, which parsePiece reads as well. Goals are only
 * parsed.
 */
#include "content/levels/Tokens.h"

#include <algorithm>
#include <charconv>
#include <string_view>

#include "content/Script.h"
#include "engine/base/Strings.h"

namespace content {

namespace {

/// The letter of each colour, from red on.
constexpr std::string_view colorLetters = "rybgpos";
constexpr char digits[] = "0123456789";

/// Followed by a type code, it stands for whatever has no name.
constexpr char anyTypeName[] = "X";
// This bit in the data word tells a WISP from a GHOST, which share a type. "WISP3" is stored as 3
// + 16 = 19, and the writer subtracts the 16 again.
constexpr int greenGhost = 0x10;

/// What a piece's data word is to its token.
enum class Data {
    /// It is not shown.
    Ignored,
    /// It tells this name from the others of the type.
    Named,
    /// It follows the name, unless it is the usual one.
    Number,
    /// It counts the cells of a large piece, from the given value on.
    Part,
};

struct Notation {
    std::string_view name;
    CANDY_TYPE type;
    Data use = Data::Ignored;
    // Depends on `use`: the exact word for Named, the number that the token leaves out for Number,
    // and the word of the top left cell for Part. For Ignored it is merely what parsing puts into
    // the piece.
    int data = 0;
    int side = 1;
    /// Is added to the number.
    int flags = 0;

    // Only Named and Number entries can turn a word down. Where several entries share a type, the
    // narrower one has to stand first: BIRD takes the word 1 before E accepts the rest, and F
    // takes 0 before FF.
    bool describes(int word) const {
        switch (use) {
            case Data::Named:
                return word == data;
            case Data::Number:
                // Without flags this holds for any word, so GHOST has to come after WISP in the
                // table.
                return (word & flags) == flags;
            default:
                return true;
        }
    }
};

/// The first entry that describes a piece gives its token.
constexpr Notation notations[] = {
    // A plain candy is written as its colour alone.
    {"", CANDY_TYPE_NORMAL, Data::Ignored, 1},
    {"=", CANDY_TYPE_HOR},
    {"|", CANDY_TYPE_VER},
    {"*", CANDY_TYPE_BOMB},
    {"@", CANDY_TYPE_RAINBOW},
    {"T", CANDY_TYPE_CLOCK},
    {"A", CANDY_TYPE_FILBERT, Data::Number, 1},
    {"AA", CANDY_TYPE_FILBERT_BIG, Data::Number, 1, 2},
    {"AAA", CANDY_TYPE_SUPER_BIG, Data::Part, 0, 3},
    {"B", CANDY_TYPE_BOX},
    {"C", CANDY_TYPE_COCO, Data::Number, 1},
    {"D", CANDY_TYPE_DOUGHNUT},
    {"BIRD", CANDY_TYPE_BIRD, Data::Named, 1},
    {"E", CANDY_TYPE_BIRD, Data::Number, 2},
    {"F", CANDY_TYPE_ICE_EAT, Data::Named, 0},
    {"FF", CANDY_TYPE_ICE_EAT, Data::Part, 1, 2},
    {"H", CANDY_TYPE_HAT, Data::Number, 3},
    {"J", CANDY_TYPE_CANDYJAR},
    {"K", CANDY_TYPE_MONSTER, Data::Number, 1},
    {"KK", CANDY_TYPE_MONSTER_BIG, Data::Number, 1, 2},
    {"L", CANDY_TYPE_LEAF, Data::Number, 1},
    {"LL", CANDY_TYPE_FLOWER_BIG, Data::Number, 1, 2},
    {"M", CANDY_TYPE_MELON, Data::Number, 1},
    {"MM", CANDY_TYPE_MELON_BIG, Data::Number, 1, 2},
    {"S", CANDY_TYPE_SNOW, Data::Named, 0},
    {"BELL", CANDY_TYPE_SNOW, Data::Named, 1},
    {"G", CANDY_TYPE_SNOW, Data::Named, 8},
    {"RABBIT", CANDY_TYPE_SNOW, Data::Named, 9},
    {"W", CANDY_TYPE_DIAMOND},
    {"Z", CANDY_TYPE_PUZZLE},
    {"^", CANDY_TYPE_PACMAN, Data::Named, 3},
    {"v", CANDY_TYPE_PACMAN, Data::Named, 5},
    {"<", CANDY_TYPE_PACMAN, Data::Named, 7},
    {">", CANDY_TYPE_PACMAN, Data::Named, 9},
    {"~", CANDY_TYPE_PACMAN, Data::Named, 0},
    {"BAG", CANDY_TYPE_GIFT, Data::Number, 2},
    {"CAGE", CANDY_TYPE_CAGE, Data::Number, 1},
    {"CANDLE", CANDY_TYPE_UFO, Data::Number, 2},
    {"CHEST", CANDY_TYPE_CHEST, Data::Number, 3, 2},
    {"WISP", CANDY_TYPE_PIGGY, Data::Number, 1, 1, greenGhost},
    {"GHOST", CANDY_TYPE_PIGGY, Data::Number, 1},
    {"HIVE", CANDY_TYPE_TOASTER},
    {"MAKER", CANDY_TYPE_DOUGHNUT_MAKER, Data::Number, 3},
    {"NEST", CANDY_TYPE_NEST, Data::Number, 4, 2},
    {"SHELL", CANDY_TYPE_PEARL_BOX, Data::Number, 1},
    {"SHROOM", CANDY_TYPE_EGG, Data::Number, 1},
    {"STAGE", CANDY_TYPE_PIGGY_BIG, Data::Ignored, 4, 2},
    {"TREE", CANDY_TYPE_EGG_MAKER},
    {"WASHER", CANDY_TYPE_WASHER, Data::Named, 1},
    {"SOAP", CANDY_TYPE_WASHER, Data::Named, 2},
};

// A letter may stand for several bits at once, as "p" does.
struct TileLetter {
    char letter;
    uint32_t bits;
};

constexpr TileLetter tileLetters[] = {
    {'l', TILE_LOCK},   {'p', TILE_PAPER | TILE_PAPER_LAYER}, {'C', TILE_CURTAIN_TOP}, {'c', TILE_CURTAIN},
    {'z', TILE_PUZZLE},
};

// Two names may share a kind, as "bird" and "jar" do, because the table is only searched by name.
struct GoalName {
    std::string_view name;
    WIN_CANDY kind;
};

constexpr GoalName goalNames[] = {
    {"red", WIN_CANDY_RED},
    {"yellow", WIN_CANDY_YELLOW},
    {"blue", WIN_CANDY_BLUE},
    {"green", WIN_CANDY_GREEN},
    {"purple", WIN_CANDY_PURPLE},
    {"orange", WIN_CANDY_PINK},
    {"striped", WIN_CANDY_HV},
    {"bomb", WIN_CANDY_BOMB},
    {"rainbow", WIN_CANDY_RAINBOW},
    {"paper", WIN_CANDY_PAPER},
    {"lock", WIN_CANDY_LOCK},
    {"curtain", WIN_CANDY_CURTAIN},
    {"puzzle", WIN_CANDY_PUZZLE},
    {"animal", WIN_CANDY_DROP_1},
    {"animal2", WIN_CANDY_DROP_2},
    {"animal3", WIN_CANDY_DROP_3},
    {"animal4", WIN_CANDY_DROP_4},
    {"animal5", WIN_CANDY_DROP_5},
    {"animal6", WIN_CANDY_DROP_6},
    {"animal7", WIN_CANDY_DROP_7},
    {"animal8", WIN_CANDY_DROP_8},
    {"big-animal", WIN_CANDY_DROP_BIG_1},
    {"big-animal2", WIN_CANDY_DROP_BIG_2},
    {"giant", WIN_CANDY_DROP_BIG_3},
    {"pearl", WIN_CANDY_BALL},
    {"crate", WIN_CANDY_COCO},
    {"colour-crate", WIN_CANDY_COCO_COLOR},
    {"silver-crate", WIN_CANDY_COCO_SILVER},
    {"doughnut", WIN_CANDY_DOUGHNUT},
    {"bird", WIN_CANDY_CANDYJAR},
    {"jar", WIN_CANDY_CANDYJAR},
    {"flower", WIN_CANDY_ICE_EAT},
    {"big-flower", WIN_CANDY_ICE_EAT_BIG},
    {"hat", WIN_CANDY_HAT},
    {"knight", WIN_CANDY_MONSTER_1},
    {"knight2", WIN_CANDY_MONSTER_2},
    {"big-knight", WIN_CANDY_MONSTER_BIG_1},
    {"big-knight2", WIN_CANDY_MONSTER_BIG_2},
    {"leaf", WIN_CANDY_CURTAIN},
    {"big-leaf", WIN_CANDY_FLOWER_BIG},
    {"melon", WIN_CANDY_MELON},
    {"snow", WIN_CANDY_SNOW},
    {"bell", WIN_CANDY_BELL},
    {"grass", WIN_CANDY_GRASS},
    {"rabbit", WIN_CANDY_RABBIT},
    {"windmill", WIN_CANDY_DIAMOND},
    {"eater", WIN_CANDY_PACMAN},
    {"bag", WIN_CANDY_GIFT},
    {"candle", WIN_CANDY_UFO},
    {"coin", WIN_CANDY_COIN},
    {"ghost", WIN_CANDY_PIGGY},
    {"wisp", WIN_CANDY_SWAP_PIGGY},
    {"bee", WIN_CANDY_TOAST},
    {"nest-bird", WIN_CANDY_NEST},
    {"shell", WIN_CANDY_PEARL},
    {"mushroom", WIN_CANDY_EGG},
    {"soap", WIN_CANDY_SOAP},
};

/// Returns the first entry of the table that `matches`, or null.
template <typename Entry, size_t size, typename Matches>
const Entry* findIn(const Entry (&table)[size], Matches matches) {
    const Entry* const found = std::find_if(table, table + size, matches);
    return found != table + size ? found : nullptr;
}

/// These large pieces have one type code for all cells. The others have four, of which they report the third.
bool countsPartsInData(CANDY_TYPE type) {
    return type == CANDY_TYPE_ICE_EAT || type == CANDY_TYPE_SUPER_BIG;
}
// Counted from zero, so a large piece with the reported type 50 would have the codes 48, 49, 50
// and 51, row by row from its top left cell.
constexpr int reportedCode = 2;

/// Removes the colour's letter from the end of the token, if it has one.
CANDY_COLOR takeColor(std::string& token) {
    // Calling back() on an empty token is undefined, hence the check. A piece's name must not end
    // in one of the colour letters, or its last letter would be taken for a colour.
    const size_t index = token.empty() ? std::string::npos : colorLetters.find(token.back());
    if (index == std::string::npos)
        return CANDY_COLOR_NONE;
    token.pop_back();
    // Relies on the colours being numbered from red on in the order of colorLetters: "r" adds 0
    // and "y" adds 1.
    return static_cast<CANDY_COLOR>(CANDY_COLOR_RED + index);
}

std::string colorLetter(CANDY_COLOR color) {
    // A colour that has no letter makes at() throw std::out_of_range.
    return color == CANDY_COLOR_NONE ? "" : std::string(1, colorLetters.at(color - CANDY_COLOR_RED));
}

/// Parses "TYPE" or "TYPE.DATA".
LevelPiece parseCodes(const std::string& numbers, CANDY_COLOR color) {
    // The colour is already gone here, so "X12.3r" arrives as "12.3" and gives type 12 with data
    // 3. Without a dot the data is 0.
    const size_t dot = numbers.find('.');
    const int data =
        dot == std::string::npos ? 0 : toInteger(numbers.substr(dot + 1), 0, LevelPiece::maxData);
    return {static_cast<CANDY_TYPE>(toInteger(numbers.substr(0, dot), 0, CANDY_TYPE_SUPER_BIG)), color, data};
}

}  // namespace

int toInteger(const std::string& word, int least, int most) {
    int value = 0;
    const char* const end = word.data() + word.size();
    const auto [stop, error] = std::from_chars(word.data(), end, value);
    // from_chars stops at the first character that does not fit, so "12a" is caught by comparing
    // `stop` with the end. An empty word and a number too large for an int set `error`. Leading
    // spaces and a plus sign are refused too.
    if (error != std::errc() || stop != end || value < least || value > most)
        throw Error(engine::format("\"%s\" is not a number from %d to %d", word.c_str(), least, most));
    return value;
}

// Both arguments run from 0 to side - 1.
LevelPiece PieceShape::getPart(int column, int row) const {
    LevelPiece part = piece;
    // Cells count row by row, so in a piece of side 2 the lower left one has index 2. That is the
    // cell whose code equals the reported type.
    const int index = row * side + column;
    // FF starts at data 1, so its four cells hold 1 to 4. A single-cell F also comes this way, but
    // its index is 0 and its data stays as it is.
    if (countsPartsInData(piece.type))
        part.data += index;
    else if (side > 1)
        part.type = static_cast<CANDY_TYPE>(piece.type - reportedCode + index);
    return part;
}

// The tokens for a hole, an empty cell and a further part of a large piece are no pieces, and
// throw here like any unknown word.
PieceShape parsePiece(const std::string& token) {
    std::string rest = token;
    const CANDY_COLOR color = takeColor(rest);
    // The name ends at the first digit: "A2r" has lost its "r" by now and splits into "A" and "2".
    // Without a digit the name is all that is left.
    const std::string name = rest.substr(0, rest.find_first_of(digits));
    const std::string number = rest.substr(name.size());
    // A random piece takes no colour. "?r" goes on to the table, where no entry has that name, and
    // is refused.
    if (name == randomToken && color == CANDY_COLOR_NONE)
        return {{.rule = number.empty() ? 0 : toInteger(number, 0, spawnRuleCount - 1)}};
    // The side stays 1, even if the type code belongs to a large piece.
    if (name == anyTypeName)
        return {parseCodes(number, color)};

    const Notation* const notation =
        findIn(notations, [&name](const Notation& entry) { return entry.name == name; });
    // Besides unknown names, this refuses a number where the entry has no use for one, as in
    // "BELL2", and a plain candy without an ordinary colour.
    if (!notation || (notation->use != Data::Number && !number.empty()) ||
        (name.empty() && !isOrdinaryColor(color)))
        throw Error(engine::format("\"%s\" is not a piece", token.c_str()));
    // A missing number means the usual one, so "A" and "A1" give the same piece.
    const int data = number.empty() ? notation->data : toInteger(number, 0, LevelPiece::maxData);
    return {{notation->type, color, data | notation->flags}, notation->side};
}

std::string pieceToken(CANDY_TYPE type, CANDY_COLOR color, int data) {
    const Notation* const notation =
        findIn(notations, [=](const Notation& entry) { return entry.type == type && entry.describes(data); });
    // The nameless entry would leave just a colour letter, which parsePiece accepts only for
    // ordinary colours. Other plain pieces fall through to the bare type code.
    if (notation && (!notation->name.empty() || isOrdinaryColor(color))) {
        const int number = data - notation->flags;
        // With the usual number 1, a data word of 1 gives "A" and one of 3 gives "A3".
        const bool showsNumber = notation->use == Data::Number && number != notation->data;
        return std::string(notation->name) + (showsNumber ? std::to_string(number) : "") + colorLetter(color);
    }
    // The data word of a plain piece only chooses its picture.
    const bool showsData = data != 0 && type > CANDY_TYPE_NORMAL;
    return anyTypeName + std::to_string(type) + (showsData ? "." + std::to_string(data) : "") +
           colorLetter(color);
}

std::string pieceToken(const LevelPiece& piece) {
    if (piece.isRandom())
        return randomToken + (piece.rule == 0 ? "" : std::to_string(piece.rule));
    if (piece.type == CANDY_TYPE_NONE)
        return emptyToken;
    // The map holds a code for each cell, not the reported type, so large pieces have to be
    // recognised before the plain lookup at the end.
    for (const Notation& large : notations) {
        const bool byData = countsPartsInData(large.type);
        // The inverse of getPart: the cell's index if the entry were part of this large piece. FF
        // turns data 1 to 4 into 0 to 3, while data 0 gives -1 and is left to F.
        const int index = byData ? piece.data - large.data : piece.type - (large.type - reportedCode);
        // An index taken from the data says nothing about the type, so the type is compared
        // separately. An index taken from the type already settles it.
        if (large.side > 1 && (!byData || piece.type == large.type) && index >= 0 &&
            index < large.side * large.side)
            return index == 0 ? pieceToken(large.type, piece.color, piece.data) : partToken;
    }
    return pieceToken(piece.type, piece.color, piece.data);
}

uint32_t parseTile(const std::string& token) {
    if (token == emptyToken || token == holeToken)
        return 0;
    uint32_t bits = 0;
    // Letters may come in any order, and repeating one changes nothing.
    for (const char letter : token) {
        const TileLetter* const found =
            findIn(tileLetters, [letter](const TileLetter& entry) { return entry.letter == letter; });
        if (!found)
            throw Error(engine::format("\"%c\" is not a tile object", letter));
        bits |= found->bits;
    }
    return bits;
}

// Letters come out in the order of the table, so "cl" is written back as "lc". Bits that match no
// letter are dropped.
std::string tileToken(uint32_t tile) {
    std::string token;
    for (const auto& [letter, bits] : tileLetters) {
        // All bits of an entry must be set, so one of the two behind "p" is not enough.
        if ((tile & bits) == bits)
            token += letter;
    }
    return token.empty() ? emptyToken : token;
}

WIN_CANDY parseGoal(const std::string& name) {
    const GoalName* const found =
        findIn(goalNames, [&name](const GoalName& entry) { return entry.name == name; });
    if (!found)
        throw Error(engine::format("\"%s\" is not a goal", name.c_str()));
    return found->kind;
}

}  // namespace content
