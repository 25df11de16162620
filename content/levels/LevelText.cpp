/*
 * Translates the text notation of levels into records, and the grids of a record back into text.
 * parseLevels() cuts the text into lines, which LineSorter groups by level and gives a keyword.
 * buildLevel() then goes through the table of keywords in its fixed order, not in the order of the
 * text, and each reader adds its share to the same record. The readers rely on that order: the
 * board creates the cells that tiles, portals and refills need, and entries need both refills and
 * exits. Last, checkWhole() tests the finished record.
 */
#include "content/levels/LevelText.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "Classes/board/level/LevelFormat.h"
#include "Classes/board/level/LevelRepair.h"
#include "content/Script.h"
#include "content/levels/Tokens.h"
#include "engine/base/Strings.h"

namespace content {

namespace {

// The largest numbers that fit into one byte and into two.
constexpr int maxByte = 0xff;
constexpr int maxWord = 0xffff;

/// "KEYWORD SUBJECTS: VALUES". A row of a grid is a line with the grid's keyword.
struct Line {
    std::string keyword;
    // The words between the keyword and the colon. "rule 2: r, b" has the subject "2" and the
    // values "r" and "b".
    Words subjects;
    Words values;
    // FILE:LINE, for error messages.
    std::string place;
    /// How many lines with this keyword the level has before this one.
    int index = 0;
};

using Lines = std::vector<Line>;

void requireValues(const Line& line, size_t count) {
    require(line.values.size() == count,
            engine::format("\"%s\" takes %zu values", line.keyword.c_str(), count));
}

// `most` must not be negative, since the cast would turn it into a huge limit.
void requireAtMost(size_t count, int most, const char* things) {
    require(count <= static_cast<size_t>(most), engine::format("more than %d %s", most, things));
}

// ---- Values

/// A word of a list, and the number before it.
struct Counted {
    // Depending on the keyword this is a weight, a goal's amount or a number of copies.
    int count;
    std::string word;
};

/// Parses a list such as "3 r, 2 b, D". A word without a number has 1.
std::vector<Counted> parseCounted(const Words& words, int most) {
    std::vector<Counted> list;
    for (auto word = words.begin(); word != words.end(); ++word) {
        int count = 1;
        // A word that starts with a digit is always read as a number, so no token in such a list
        // can start with one.
        if (word->front() >= '0' && word->front() <= '9') {
            count = toInteger(*word, 0, most);
            // The increment moves on to the word that the number belongs to. Without it the number
            // itself would be stored as the word.
            require(++word != words.end(), "the last number counts nothing");
        }
        list.push_back({count, *word});
    }
    return list;
}

LevelPiece parseSmallPiece(const std::string& token) {
    const PieceShape shape = parsePiece(token);
    // The callers copy only some fields of the piece and drop its size and rule, so a large or
    // random piece would lose its meaning.
    require(shape.side == 1 && !shape.piece.isRandom(), "\"" + token + "\" is not a piece of one cell");
    return shape.piece;
}

/// Parses "3" or "2..4".
std::pair<int, int> parseRange(const std::string& text, int size) {
    const size_t dots = text.find("..");
    // `size` itself is out of range. With a size of 9, "2..4" gives 2 and 4, "3" gives 3 twice,
    // and "4..2" fails because the second number may not be below the first.
    const int first = toInteger(text.substr(0, dots), 0, size - 1);
    return {first, dots == std::string::npos ? first : toInteger(text.substr(dots + 2), first, size - 1)};
}

// The cells come in the order of their indices. findBottom() relies on the last one being in the
// lowest row.
std::vector<Cell> listCells(const s_level_cfg& record) {
    std::vector<Cell> cells;
    for (int index = 0; index < board::cellCount; index++) {
        if (record.hasCell(board::cellAt(index)))
            cells.push_back(board::cellAt(index));
    }
    return cells;
}

/// Returns the cells that nothing falls into.
std::vector<Cell> findTop(const s_level_cfg& record) {
    std::vector<Cell> cells = listCells(record);
    std::erase_if(cells, [&record](const Cell& cell) {
        const auto leadsHere = [&cell](const s_portal& portal) { return portal.exit == cell; };
        // A cell below a hole counts as top too, unless a portal ends there. The portals must
        // therefore be read before anything asks for the top.
        return record.hasCell(cell - board::cellAt(0, 1)) ||
               std::any_of(record.portals.begin(), record.portals.end(), leadsHere);
    });
    return cells;
}

/// Returns the cells of the lowest row. The springs stand right below it, so they would hang in mid-air under
/// a column that ends higher up.
std::vector<Cell> findBottom(const s_level_cfg& record) {
    std::vector<Cell> cells = listCells(record);
    // On a board without cells the list simply stays empty, and noCell is compared with nothing.
    const Cell last = cells.empty() ? board::noCell : cells.back();
    std::erase_if(cells, [&last](const Cell& cell) { return cell.y != last.y; });
    return cells;
}

/// Parses "top", "bottom" or "COLUMNS,ROWS".
std::vector<Cell> parseCells(const std::string& word, const s_level_cfg& record) {
    if (word == "top" || word == "bottom")
        return word == "top" ? findTop(record) : findBottom(record);
    const size_t comma = word.find(',');
    require(comma != std::string::npos, "\"" + word + "\" names no cells");
    const auto [left, right] = parseRange(word.substr(0, comma), board::columns);
    const auto [top, bottom] = parseRange(word.substr(comma + 1), board::rows);
    std::vector<Cell> cells;
    // Goes row by row from the left, so "0..1,2..3" gives 0,2 then 1,2 then 0,3 then 1,3. Portals
    // are paired in this order.
    for (int row = top; row <= bottom; row++) {
        for (int column = left; column <= right; column++) {
            cells.push_back(board::cellAt(column, row));
            // One hole within the range makes the whole range invalid.
            require(record.hasCell(cells.back()), engine::format("there is no cell at %d,%d", column, row));
        }
    }
    return cells;
}

// Keeps the order of the words, and lists a cell twice if two words name it.
std::vector<Cell> parseCells(const Words& words, const s_level_cfg& record) {
    std::vector<Cell> cells;
    for (const std::string& word : words) {
        const std::vector<Cell> more = parseCells(word, record);
        cells.insert(cells.end(), more.begin(), more.end());
    }
    return cells;
}

// ---- Lines

void readLevel(const Line& line, LevelSource& level) {
    require(!line.values.empty(), "the level has no number");
    for (const std::string& word : line.values)
        level.slots.push_back(parseSlot(word));
    // Whoever stores the level under its other slots has to change this number, as LevelBook does.
    level.record.level = level.slots.front().number;
}

/// Calls `read` with each cell of a grid's row and its token.
template <typename Read>
void readRow(const Line& line, Read read) {
    // The index of the line among those with its keyword is the row on the board. Rows and columns
    // that the text leaves out are not visited, and so stay holes on the board.
    requireAtMost(line.index + 1, board::rows, "rows");
    requireAtMost(line.values.size(), board::columns, "columns");
    for (size_t column = 0; column < line.values.size(); column++)
        read(board::cellAt(static_cast<int>(column), line.index), line.values[column]);
}

/// Enters all cells of the piece. The rows below must then show them as its parts.
void placePiece(const PieceShape& shape, const Cell& topLeft, s_level_cfg& record) {
    // A piece with side 2 at 3,1 fills 3,1 then 4,1 then 3,2 then 4,2.
    for (int part = 0; part < shape.side * shape.side; part++) {
        const int column = part % shape.side;
        const int row = part / shape.side;
        const Cell cell = topLeft + board::cellAt(column, row);
        require(board::contains(cell), "a large piece reaches beyond the board");
        LevelPiece& piece = record.pieces[board::indexOf(cell)];
        // A cell that still equals a default piece is free. A large piece that starts to the left
        // or above may already have taken it.
        require(piece == LevelPiece(), "two large pieces overlap");
        piece = shape.getPart(column, row);
    }
}

void readBoard(const Line& line, LevelSource& level) {
    s_level_cfg& record = level.record;
    readRow(line, [&record](const Cell& cell, const std::string& token) {
        // Rows are read from the top and cells from the left, so the top left cell of a large
        // piece has entered the other parts before their tokens are reached.
        const bool isPart = record.pieces[board::indexOf(cell)] != LevelPiece();
        require(isPart || token != partToken, "a + belongs to no large piece");
        require(!isPart || token == partToken, "\"" + token + "\" stands where a large piece needs a +");
        if (token == holeToken)
            return;
        // This replaces the tile's whole value, so the board must come before the readers that add
        // flags. Cells that are empty or show a + become cells as well.
        record.tiles[board::indexOf(cell)] = TILE_CELL;
        if (!isPart && token != emptyToken)
            placePiece(parsePiece(token), cell, record);
    });
}

void readTiles(const Line& line, LevelSource& level) {
    s_level_cfg& record = level.record;
    readRow(line, [&record](const Cell& cell, const std::string& token) {
        uint32_t objects = parseTile(token);
        require(objects == 0 || record.hasCell(cell), "\"" + token + "\" lies on a hole");
        // The row above is already entered, so its flags are final. In a column with curtains in
        // rows 2 to 4, row 2 gets TILE_CURTAIN_TOP and the other two keep TILE_CURTAIN.
        const bool belowCurtain =
            (record.tileAt(cell - board::cellAt(0, 1)) & (TILE_CURTAIN | TILE_CURTAIN_TOP)) != 0;
        if ((objects & TILE_CURTAIN) != 0 && !belowCurtain)
            objects = (objects & ~TILE_CURTAIN) | TILE_CURTAIN_TOP;
        // Adds to the flags, because TILE_CELL from the board must survive.
        record.tiles[board::indexOf(cell)] |= objects;
    });
}

void readPortal(const Line& line, LevelSource& level) {
    const bool hidden = line.subjects == Words{"hidden"};
    require(hidden || line.subjects.empty(), "a portal can only be \"hidden\"");
    // The arrow has to be a word of its own, with spaces around it.
    const auto arrow = std::find(line.values.begin(), line.values.end(), ">");
    require(arrow != line.values.end(), "a portal is written as ENTRANCES > EXITS");
    const std::vector<Cell> entrances = parseCells(Words(line.values.begin(), arrow), level.record);
    const std::vector<Cell> exits = parseCells(Words(arrow + 1, line.values.end()), level.record);
    require(entrances.size() == exits.size(), "there are not as many entrances as exits");
    // The first entrance leads to the first exit, and so on: "0..1,5 > 3..4,2" joins 0,5 to 3,2
    // and 1,5 to 4,2.
    for (size_t i = 0; i < entrances.size(); i++)
        level.record.portals.push_back({entrances[i], exits[i], !hidden});
    requireAtMost(level.record.portals.size(), level_format::maxPortals, "portals");
}

int readRuleIndex(const Line& line) {
    requireAtMost(line.subjects.size(), 1, "number of a rule");
    // A rule without a number is rule 0.
    return line.subjects.empty() ? 0 : toInteger(line.subjects[0], 0, spawnRuleCount - 1);
}

void readRule(const Line& line, LevelSource& level) {
    s_level_cfg::RuleGroup group{readRuleIndex(line), {}};
    require(!level.record.definesRule(group.index), "the rule is defined twice");
    // The numbers are weights here: in "2 r, b" the r weighs twice as much as the b.
    for (const auto& [weight, token] : parseCounted(line.values, maxWord)) {
        const LevelPiece piece = parseSmallPiece(token);
        group.entries.push_back({piece.type, piece.color, piece.data, weight});
    }
    requireAtMost(group.entries.size(), level_format::groupSize.max(), "pieces in a rule");
    level.record.rules.push_back(group);
}

void readRefill(const Line& line, LevelSource& level) {
    // Adds no spawn cells, yet the line counts as given and so keeps the fallback "?" away.
    if (line.values == Words{"none"})
        return;
    s_level_cfg& record = level.record;
    const std::vector<Counted> options = parseCounted(line.values, level_format::spawnWeight.max());
    // Without subjects the refill goes to the top cells, as findTop() sees them after the portals
    // are read.
    for (const Cell& cell : parseCells(line.subjects.empty() ? Words{"top"} : line.subjects, record)) {
        record.tiles[board::indexOf(cell)] |= TILE_SPAWN;
        // Each cell gets one entry for each option, so 9 cells with 2 options use up 18 of the
        // places that the limit below allows.
        for (const auto& [weight, token] : options) {
            const int rule = parsePiece(token).piece.rule;
            require(record.definesRule(rule), "\"" + token + "\" names no rule of the level");
            record.spawnTiles.push_back({cell, rule, weight});
        }
    }
    requireAtMost(record.spawnTiles.size(), level_format::maxSpawnTiles, "rules in all spawn cells together");
}

void readExits(const Line& line, LevelSource& level) {
    for (const Cell& cell : parseCells(line.values, level.record))
        level.record.tiles[board::indexOf(cell)] |= TILE_EXIT;
}

void readEntries(const Line& line, LevelSource& level) {
    for (const Cell& cell : parseCells(line.values, level.record)) {
        uint32_t& tile = level.record.tiles[board::indexOf(cell)];
        // Works only after the refill lines, which set TILE_SPAWN.
        require((tile & TILE_SPAWN) != 0, "an entry is not refilled");
        // A spawn cell without a way to an exit is passed over in silence, so a line may name
        // "top" even if only some columns have an exit.
        if (leadsToExit(cell, level.record))
            tile |= TILE_ANIMAL_ENTRY;
    }
}

void readMoves(const Line& line, LevelSource& level) {
    requireValues(line, 1);
    level.record.moveLimit = toInteger(line.values[0], 0, maxByte);
}

void readStars(const Line& line, LevelSource& level) {
    auto& targets = level.record.scoreTargets;
    // Either all targets are given or the line is missing.
    requireValues(line, targets.size());
    for (size_t i = 0; i < targets.size(); i++)
        targets[i] = toInteger(line.values[i], 0, maxWord);
}

void readGoals(const Line& line, LevelSource& level) {
    const std::vector<Counted> goals = parseCounted(line.values, maxByte);
    // Must come before the loop, which would otherwise write past the end of the array. Goals that
    // are not given keep their default, and LevelBook refuses a level whose first goal is such a
    // default.
    requireAtMost(goals.size(), static_cast<int>(level.record.goals.size()), "goals");
    for (size_t i = 0; i < goals.size(); i++)
        level.record.goals[i] = {parseGoal(goals[i].word), goals[i].count};
}

// The position in the list gives the kind: CANDY_TYPE_PIGGY is at index 2 and becomes
// ITEM_KIND_FILBERT + 2. A new kind must be entered at the same place in both.
ITEM_KIND parseItem(const std::string& token) {
    // By ITEM_KIND, from 1 on.
    constexpr CANDY_TYPE types[] = {CANDY_TYPE_FILBERT,  CANDY_TYPE_GIFT,   CANDY_TYPE_PIGGY,
                                    CANDY_TYPE_DOUGHNUT, CANDY_TYPE_EGG,    CANDY_TYPE_CANDYJAR,
                                    CANDY_TYPE_UFO,      CANDY_TYPE_WASHER, CANDY_TYPE_DIAMOND};
    const auto* const found = std::find(std::begin(types), std::end(types), parsePiece(token).piece.type);
    require(found != std::end(types), "\"" + token + "\" cannot be limited");
    return static_cast<ITEM_KIND>(ITEM_KIND_FILBERT + (found - types));
}

void readLimit(const Line& line, LevelSource& level) {
    // "1..3 every 5" has three words and gives least 1, most 3 and interval 5. A plain "2" sets
    // both least and most to 2, with interval 0.
    const bool hasInterval = line.values.size() == 3 && line.values[1] == "every";
    require(line.subjects.size() == 1 && (hasInterval || line.values.size() == 1),
            "a limit is written as \"limit PIECE: LEAST..MOST\", optionally with \"every MOVES\"");
    // One is added because parseRange() takes a size, which lies just above the largest number
    // allowed.
    const auto [least, most] = parseRange(line.values[0], level_format::itemMaximum.max() + 1);
    const int interval = hasInterval ? toInteger(line.values[2], 0, level_format::itemInterval.max()) : 0;
    level.record.items.push_back({parseItem(line.subjects[0]), {least, most, interval}});
    requireAtMost(level.record.items.size(), level_format::maxItems, "limits");
}

void readHat(const Line& line, LevelSource& level) {
    for (const auto& [count, token] : parseCounted(line.values, maxByte)) {
        const LevelPiece piece = parseSmallPiece(token);
        // Each copy is a separate entry, so "3 r, b" adds four.
        level.record.hat.insert(level.record.hat.end(), count, {piece.type, piece.color});
    }
    // Each piece accounts for four of the bytes that the format allows a hat.
    requireAtMost(level.record.hat.size(), level_format::maxHatBytes / 4, "pieces in a hat");
}

void readFlags(const Line& line, LevelSource& level) {
    for (const std::string& flag : line.values) {
        // Once this check has passed, a flag other than "drop" can only be "time", which the
        // choice below relies on.
        require(flag == "drop" || flag == "time", "\"" + flag + "\" is not a flag");
        (flag == "drop" ? level.record.dropLevel : level.record.timeLevel) = true;
    }
}

// How the lines of one keyword are read, and what they may look like.
struct Keyword {
    const char* name;
    void (*read)(const Line&, LevelSource&);
    // If false, a second line with the keyword is an error.
    bool repeats;
    // If false, no words may stand between the keyword and the colon.
    bool takesSubjects;
    /// The values for a level without such a line.
    const char* fallback = nullptr;
};

/// Lines are read in this order, so each can rely on those above it.
constexpr Keyword keywords[] = {
    {"level", readLevel, false, false, "100"},
    {"board", readBoard, true, false},
    {"tiles", readTiles, true, false},
    {"portal", readPortal, true, true},
    {"rule", readRule, true, true, "r y b g"},
    {"refill", readRefill, true, true, "?"},
    {"exits", readExits, false, false},
    {"entries", readEntries, false, false},
    {"moves", readMoves, false, false, "20"},
    {"stars", readStars, false, false},
    {"goals", readGoals, false, false},
    {"limit", readLimit, true, true},
    {"hat", readHat, false, false},
    {"flags", readFlags, false, false},
};

// ---- Levels

void readLines(const Keyword& keyword, const Lines& lines, LevelSource& level) {
    // Keeps the lines in the order of the text, which gives a grid its rows.
    Lines own;
    std::copy_if(lines.begin(), lines.end(), std::back_inserter(own),
                 [&keyword](const Line& line) { return line.keyword == keyword.name; });
    // A level that defines only further rules still gets the usual first one.
    const auto isFurtherRule = [](const Line& line) {
        return line.keyword == "rule" && !line.subjects.empty() && line.subjects[0] != "0";
    };
    // The test also holds for an empty list, so it covers a missing keyword as well as a level
    // that has only, say, "rule 2: r, b". The latter gets rule 0 from the fallback in addition.
    if (keyword.fallback && std::all_of(own.begin(), own.end(), isFurtherRule))
        own.insert(own.begin(), {keyword.name, {}, splitWords(keyword.fallback), level.place});

    // Counts anew for each keyword, so a grid's rows are numbered from 0 whatever other lines
    // stand between them.
    int index = 0;
    for (Line& line : own) {
        line.index = index++;
        at(line.place, [&] {
            require(keyword.repeats || line.index == 0, "\"" + line.keyword + "\" is given twice");
            require(keyword.takesSubjects || line.subjects.empty(),
                    "the colon belongs after \"" + line.keyword + "\"");
            keyword.read(line, level);
        });
    }
}

// Takes a copy, so that nothing repairLevel() does to it changes the level.
void checkWhole(s_level_cfg record) {
    for (int index = 0; index < board::cellCount; index++) {
        const LevelPiece& piece = record.pieces[index];
        // placePiece() enters all parts at once, but only a token creates a cell. So this finds
        // the parts in rows that are too short or missing.
        require(piece == LevelPiece() || record.hasCell(board::cellAt(index)), "a large piece lacks a +");
    }
    // The first problem ends the check, and the others are not reported.
    for (const std::string& problem : repairLevel(record))
        throw Error(problem);
}

LevelSource buildLevel(const Lines& lines) {
    LevelSource level;
    // LineSorter starts a level only when it has a line to put in, so there is always a first one.
    level.place = lines.front().place;
    for (const Keyword& keyword : keywords)
        readLines(keyword, lines, level);
    at(level.place, [&level] { checkWhole(level.record); });
    return level;
}

/// Commas after words are only there for the reader.
Words splitList(const std::string& text) {
    // The added space lets a comma at the very end be removed too. A comma without a space after
    // it stays, as in "0..2,3".
    return splitWords(replaceAll(text + " ", ", ", " "));
}

/// Sorts a file's lines into levels.
class LineSorter {
public:
    // To be called after the last add(), since further lines still go into the last level.
    const std::vector<Lines>& getLevels() const { return levels_; }

    void add(const std::string& text, const std::string& place) {
        const size_t colon = text.find(':');
        // A line without a colon belongs to the grid that was begun last.
        Line line{grid_, {}, splitList(colon == std::string::npos ? text : text.substr(colon + 1)), place};
        if (colon != std::string::npos)
            readHead(splitList(text.substr(0, colon)), line);
        // Drops blank lines, and also a bare "board:" or "tiles:", which has then done its work by
        // choosing the grid. Kept, it would count as a row.
        if (line.keyword == grid_ && line.values.empty())
            return;
        // Lines before the first "level" belong to the same level as that line. From then on each
        // "level" begins a new one.
        if (levels_.empty() || (line.keyword == "level" && hasNumber_))
            levels_.emplace_back();
        hasNumber_ = hasNumber_ || line.keyword == "level";
        levels_.back().push_back(line);
    }

private:
    void readHead(const Words& head, Line& line) {
        require(!head.empty(), "a colon follows no keyword");
        line.keyword = head[0];
        line.subjects.assign(head.begin() + 1, head.end());
        // Checked here, because readLines() only picks out the keywords it knows and would ignore
        // a misspelt one.
        const auto isKeyword = [&line](const Keyword& keyword) { return line.keyword == keyword.name; };
        require(std::any_of(std::begin(keywords), std::end(keywords), isKeyword),
                "\"" + line.keyword + "\" is not a keyword");
        // Other keywords leave the grid as it is, so rows may go on after a line such as "moves:
        // 20".
        if (line.keyword == "tiles")
            grid_ = "tiles";
        else if (line.keyword == "board" || line.keyword == "level")
            grid_ = "board";
    }

    std::vector<Lines> levels_;
    /// The keyword of lines that have none.
    std::string grid_ = "board";
    // Whether a "level" line has been seen. It stays true for the rest of the text.
    bool hasNumber_ = false;
};

}  // namespace

// The name is the set followed by the number, and a number alone means the levels that all sets
// share. The suffixes in levelSets have an underscore in front, which the name leaves out.
LevelSlot parseSlot(const std::string& name) {
    const std::string set = name.substr(0, name.find_first_of("0123456789"));
    const auto isNamed = [&set](const level_format::LevelSet& known) { return known.suffix == "_" + set; };
    require(set.empty() ||
                std::any_of(std::begin(level_format::levelSets), std::end(level_format::levelSets), isNamed),
            "there is no level set \"" + set + "\"");
    return {set, toInteger(name.substr(set.size()), 1, level_format::levelCount)};
}

std::vector<LevelSource> parseLevels(const std::string& text, const std::string& file) {
    LineSorter sorter;
    std::istringstream in(text);
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        const std::string place = file + ":" + std::to_string(++number);
        // The comment is cut off first, so that a slash in it separates nothing. "/" and ";" both
        // end a line here, so "r y / b g" makes two rows, and both report the same place.
        for (const std::string& part :
             engine::split(replaceAll(line.substr(0, line.find('#')), "/", ";"), ';'))
            at(place, [&] { sorter.add(part, place); });
    }
    std::vector<LevelSource> levels;
    // Levels are built only after the whole text is sorted, because a fallback depends on all
    // lines of a level.
    for (const Lines& lines : sorter.getLevels())
        levels.push_back(buildLevel(lines));
    return levels;
}

s_level_cfg parseLevel(const std::string& text) {
    const std::vector<LevelSource> levels = parseLevels(text, "level");
    // Also refuses a text without any level, so that the access below is valid.
    require(levels.size() == 1, "the text does not hold exactly one level");
    return levels[0].record;
}

bool leadsToExit(Cell cell, const s_level_cfg& record) {
    // A way without a loop visits each cell at most once, so the count of cells is enough steps.
    // Without this limit, portals that lead back up could keep the loop running forever.
    for (int step = 0; step < board::cellCount && record.hasCell(cell); step++) {
        if ((record.tileAt(cell) & TILE_EXIT) != 0)
            return true;
        const auto portal =
            std::find_if(record.portals.begin(), record.portals.end(),
                         [&cell](const s_portal& candidate) { return candidate.entrance == cell; });
        // A portal takes precedence over the cell below. Without one, the way ends at the first
        // hole or at the edge of the board.
        cell = portal != record.portals.end() ? portal->exit : cell + board::cellAt(0, 1);
    }
    return false;
}

std::string formatGrid(const std::function<std::string(const Cell&)>& tokenAt) {
    // Holes are held back until something follows them.
    std::string text;
    // Rows wait here with their separators until a row with content follows. Holes at the end of
    // the board are thus left out, which reads back the same because missing rows stay holes.
    std::string heldRows;
    for (int row = 0; row < board::rows; row++) {
        std::string line;
        std::string held;
        for (int column = 0; column < board::columns; column++) {
            const std::string token = tokenAt(board::cellAt(column, row));
            held += (column == 0 ? "" : " ") + token;
            // Releases the holes before this token together with it. A row of r, hole, b, hole
            // keeps the first hole and drops the last.
            if (token != holeToken)
                line += std::exchange(held, "");
        }
        // A row of holes shrinks to a single hole token, which keeps the rows below at their
        // height.
        heldRows += (row == 0 ? "" : " / ") + (line.empty() ? holeToken : line);
        if (!line.empty())
            text += std::exchange(heldRows, "");
    }
    // Empty if the whole board consists of holes.
    return text;
}

std::string formatPieces(const s_level_cfg& record) {
    return formatGrid([&record](const Cell& cell) {
        return record.hasCell(cell) ? pieceToken(record.pieces[board::indexOf(cell)]) : holeToken;
    });
}

std::string formatTiles(const s_level_cfg& record) {
    return formatGrid([&record](const Cell& cell) {
        return record.hasCell(cell) ? tileToken(record.tileAt(cell)) : holeToken;
    });
}

}  // namespace content
