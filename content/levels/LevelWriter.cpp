/*
 * Builds the text of one level by drawing from a pattern's zones, the fillings that suit them and
 * a set of colours. Dice set up from the level's number and the variant settle each choice. The
 * pattern's own lines go in first, then the zones are filled in turn, and each filling may add
 * goals, other lines or a colour rule. Colours and colour goals come last because they depend on
 * what the fillings brought. Until then the grids hold the placeholders "%" and "$c", which are
 * replaced as the text is put together.
 */
#include "content/levels/LevelWriter.h"

#include <algorithm>
#include <set>

#include "Classes/board/level/LevelRecord.h"
#include "content/levels/Dice.h"
#include "content/levels/Tokens.h"
#include "engine/base/Strings.h"

namespace content {

namespace {

// Taken from the record's own array, so the limit follows if that array changes size.
constexpr size_t maxGoals = std::tuple_size_v<decltype(s_level_cfg::goals)>;
/// One of these is drawn as the number of colours.
constexpr size_t colorCounts[] = {3, 4, 4, 4, 4, 4, 4, 5};
/// One of these is drawn as the least number of goals. Colours make up for what the fillings lack.
constexpr size_t goalCounts[] = {1, 2, 2, 2, 3};
// One of these is drawn per level, and all of its colour goals share it.
constexpr int colorGoalSizes[] = {25, 30, 35, 40, 45, 50};

struct Color {
    std::string letter;
    std::string name;
};

// The letter goes into grids and the "rule:" line, the name into goals.
const std::vector<Color> allColors = {{"r", "red"},   {"y", "yellow"}, {"b", "blue"},
                                      {"g", "green"}, {"p", "purple"}, {"o", "orange"}};

/// Returns the goals of a line such as "goals: 4 crate, 9 paper" one by one, or nothing for any other line.
Words listGoals(const std::string& line) {
    // The pieces keep the blank after the colon or comma: " 4 crate" and " 9 paper". format()
    // relies on it as the separator.
    constexpr std::string_view keyword = "goals:";
    return line.starts_with(keyword) ? engine::split(line.substr(keyword.size()), ',') : Words();
}

// Meant for a single write(), since goals, lines and grids pile up in the members.
class LevelWriter {
public:
    // The blank between the numbers keeps level 1, variant 12 apart from level 11, variant 2. The
    // tile grid takes its width from the first row, so the pattern needs at least one row and rows
    // of equal length.
    LevelWriter(const Pattern& pattern, int number, int variant)
        : pattern_(pattern),
          number_(number),
          dice_(engine::format("%d %d", number, variant)),
          pieces_(pattern.rows),
          tiles_(pieces_.size(), Words(pieces_.at(0).size(), emptyToken)) {}

    std::string write(const std::vector<Filling>& fillings) {
        if (canMirror() && dice_.roll("mirror", 2) == 0) {
            for (Words& row : pieces_)
                std::reverse(row.begin(), row.end());
        }
        // These go in before any filling, so that their goals count against the limit and a
        // filling's rule replaces the pattern's.
        addLines(pattern_.lines);
        for (size_t zone = 0; zone < pattern_.zones.size(); zone++)
            fillZone(zone, fillings);
        chooseColors();
        addColorGoals();
        return format();
    }

private:
    struct Place {
        size_t column;
        size_t row;
    };

    // A value that is listed more than once gets more of the draw: 4 fills six of the eight
    // entries in colorCounts.
    template <typename T, size_t size>
    T pick(const std::string& question, const T (&values)[size]) const {
        return values[dice_.roll(question, size)];
    }

    /// Lines that name columns would no longer fit the board.
    bool canMirror() const {
        // Checking the pattern's lines is enough, as fillings add theirs after the mirroring.
        const auto namesColumns = [](const std::string& line) { return line.starts_with("portal"); };
        return std::none_of(pattern_.lines.begin(), pattern_.lines.end(), namesColumns);
    }

    // ---- Zones

    /// Returns the places of the zone, row by row.
    std::vector<Place> findZone(const std::string& mark) const {
        // Must run before put() overwrites the marks. put() depends on the order, which reaches
        // the top left corner of a large piece before its other cells.
        std::vector<Place> places;
        for (size_t row = 0; row < pieces_.size(); row++) {
            for (size_t column = 0; column < pieces_[row].size(); column++) {
                if (pieces_[row][column] == mark)
                    places.push_back({column, row});
            }
        }
        return places;
    }

    // A run is an unbroken vertical stretch of the zone. With rows 2, 3 and 5 of a column in the
    // zone, rows 2 and 5 start one.
    static bool startsRun(const Place& place, const std::vector<Place>& zone) {
        return std::none_of(zone.begin(), zone.end(), [&place](const Place& other) {
            return other.column == place.column && other.row + 1 == place.row;
        });
    }

    void fillZone(size_t index, const std::vector<Filling>& fillings) {
        const Pattern::Zone& zone = pattern_.zones[index];
        const std::string mark = std::to_string(index + 1);
        const std::vector<Place> places = findZone(mark);
        const std::vector<const Filling*> candidates = shuffleFillings(zone.role, mark, fillings);
        require(!candidates.empty(),
                engine::format("level %d has no filling for \"%s\"", number_, zone.role.c_str()));

        // An optional zone counts as settled from the start on one of two rolls and then stays
        // random. The same happens if no candidate's goals fit, as the random pieces go in first
        // and replace the marks.
        bool settled = zone.optional && dice_.roll("fill " + mark, 2) != 0;
        put(randomToken, places);
        for (auto filling = candidates.begin(); !settled && filling != candidates.end(); ++filling)
            at((*filling)->place, [&] { settled = tryFilling(**filling, places); });
    }

    /// Returns false if the level cannot take the filling's goals.
    bool tryFilling(const Filling& filling, const std::vector<Place>& zone) {
        // The first word is the filler for put(), the rest are lines parted by ";". Splitting and
        // joining each line drops stray blanks, without which "goals:" or "rule:" after a ";"
        // would not be recognised.
        const Words words = expand(filling, zone);
        Words lines;
        for (const std::string& line : engine::split(joinWords({words.begin() + 1, words.end()}), ';'))
            lines.push_back(joinWords(splitWords(line)));
        // Nothing has been changed yet, so a refused filling leaves no trace and the next can be
        // tried.
        if (!canTakeGoals(lines))
            return false;
        addLines(lines);
        put(words[0], zone);
        return true;
    }

    // Only fillings that are already introduced at this level and have the role take part. The
    // mark in the key lets two zones of one role come out in different orders.
    std::vector<const Filling*> shuffleFillings(const std::string& role, const std::string& mark,
                                                const std::vector<Filling>& fillings) const {
        std::vector<const Filling*> fitting;
        for (const Filling& filling : fillings) {
            if (filling.from <= number_ && std::count(filling.roles.begin(), filling.roles.end(), role) > 0)
                fitting.push_back(&filling);
        }
        return dice_.shuffle(
            fitting, [&mark](const Filling* filling) { return mark + joinWords(filling->words); },
            [this](const Filling* filling) { return countTickets(filling->from, number_); });
    }

    /// Returns the filling's words for a zone, with one of its alternatives.
    Words expand(const Filling& filling, const std::vector<Place>& zone) const {
        // A zone two columns wide and three rows high gives 6 for "$n" and 2 for "$r".
        const auto runs = std::count_if(zone.begin(), zone.end(),
                                        [&zone](const Place& place) { return startsRun(place, zone); });
        Words words = filling.words;
        for (std::string& word : words)
            word =
                replaceAll(replaceAll(word, "$n", std::to_string(zone.size())), "$r", std::to_string(runs));
        const std::vector<Words> alternatives = expandPatterns(words, 0);
        require(!alternatives.empty(), "the piece has no alternative");
        return alternatives[dice_.roll(words[0], alternatives.size())];
    }

    /// Puts "TOP,REST/TILE" into the places.
    void put(const std::string& filler, const std::vector<Place>& zone) {
        // With "a,b/c", a column of three places gets the pieces a, b, b and the tile c
        // throughout. Without a comma one token serves all places, and without a slash the tiles
        // stay as they are.
        const Words layers = engine::split(filler, '/');
        const Words tokens = engine::split(layers[0], ',');
        for (const Place& place : zone) {
            if (layers.size() > 1)
                tiles_[place.row][place.column] = layers[1];
            // Cells covered by a large piece placed earlier in this loop are skipped, or its parts
            // would be overwritten.
            if (pieces_[place.row][place.column] != partToken)
                putPiece(startsRun(place, zone) ? tokens.front() : tokens.back(), place);
        }
    }

    void putPiece(const std::string& token, const Place& topLeft) {
        // The placeholders are taken out only to learn the size; the grid keeps the token with
        // them.
        const std::string colorless = replaceAll(replaceAll(token, "%", ""), "$c", "");
        const size_t side = token == holeToken ? 1 : parsePiece(colorless).side;
        require(topLeft.row + side <= pieces_.size() && topLeft.column + side <= pieces_[0].size(),
                "a large piece reaches beyond the board");
        // For side 2, parts 0 to 3 are top left, top right, bottom left and bottom right. Only the
        // first holds the token.
        for (size_t part = 0; part < side * side; part++)
            pieces_[topLeft.row + part / side][topLeft.column + part % side] = part == 0 ? token : partToken;
    }

    // ---- Goals and colours

    static WIN_CANDY kindOf(const std::string& goal) {
        const Words words = splitWords(goal);
        require(!words.empty(), "a goal is missing");
        return parseGoal(words.back());
    }

    /// A level has at most four goals, and no two of one kind.
    bool canTakeGoals(const Words& lines) const {
        // Works on a copy. If "4 crate" is already a goal, a line "goals: 9 crate" makes two goals
        // of one kind and is refused.
        Words goals = goals_;
        for (const std::string& line : lines) {
            for (const std::string& goal : listGoals(line))
                goals.push_back(goal);
        }
        std::set<WIN_CANDY> kinds;
        for (const std::string& goal : goals)
            kinds.insert(kindOf(goal));
        return kinds.size() == goals.size() && goals.size() <= maxGoals;
    }

    // Goals add up, but a later rule replaces an earlier one. The stored rule includes the word
    // "rule:" itself, so it is empty only if there was no such line.
    void addLines(const Words& lines) {
        for (const std::string& line : lines) {
            if (const Words goals = listGoals(line); !goals.empty())
                goals_.insert(goals_.end(), goals.begin(), goals.end());
            else if (line.starts_with("rule:"))
                rule_ = splitWords(line);
            else if (!line.empty())
                lines_.push_back(line);
        }
    }

    // The shuffled order matters later: the first colour stands for "$c" and the outermost stripe,
    // while goals are taken from the end. At least one colour must remain for formatRow().
    void chooseColors() {
        colors_ = dice_.shuffle(
            allColors, [](const Color& color) { return color.name; }, [](const Color&) { return 1; });
        if (rule_.empty()) {
            colors_.resize(pick("colours", colorCounts));
            return;
        }
        std::erase_if(colors_, [this](const Color& color) {
            return std::count(rule_.begin(), rule_.end(), color.letter) == 0;
        });
    }

    void addColorGoals() {
        // Colours only fill the gap: with one crate goal and 3 drawn, two are added; with three
        // goals already there, none.
        const int size = pick("goal size", colorGoalSizes);
        // One colour alone would be no level.
        const size_t wanted = std::max<size_t>(pick("goals", goalCounts), goals_.empty() ? 2 : 1);
        for (auto color = colors_.rbegin(); goals_.size() < wanted && color != colors_.rend(); ++color)
            goals_.push_back(engine::format(" %d %s", size, color->name.c_str()));
    }

    // ---- The text

    /// Colours run in stripes from both edges to the middle.
    std::string formatRow(const Words& row) const {
        std::string text;
        for (size_t column = 0; column < row.size(); column++) {
            // The distance to the nearer edge. Seven columns and three colours give the colours 0,
            // 1, 2, 0, 2, 1, 0.
            const size_t stripe = std::min(column, row.size() - 1 - column);
            text += replaceAll(row[column], "%", colors_[stripe % colors_.size()].letter) + " ";
        }
        return text + "\n";
    }

    std::string format() const {
        std::string text = engine::format("level: %d\ngoals:", number_);
        // Comparing addresses finds the first goal, which gets no comma, so the loop variable must
        // stay a reference.
        for (const std::string& goal : goals_)
            text += (&goal == goals_.data() ? "" : ",") + goal;
        text += "\nrule:";
        for (const Color& color : colors_)
            text += " " + color.letter;
        text += "\n";
        for (const std::string& line : lines_)
            text += line + "\n";
        for (const Words& row : pieces_)
            text += formatRow(row);
        text += "tiles:\n";
        for (const Words& row : tiles_)
            text += formatRow(row);
        // Replaced in the whole text at once, because the pattern's and fillings' lines may hold
        // "$c" as well as the grids.
        return replaceAll(text, "$c", colors_[0].letter);
    }

    const Pattern& pattern_;
    const int number_;
    const Dice dice_;
    // One token per cell; a zone's cells hold its number, counted from 1, until it is filled.
    std::vector<Words> pieces_;
    std::vector<Words> tiles_;
    /// Each is " COUNT NAME".
    Words goals_;
    /// The words of the line with which a filling asks for certain colours, if one does.
    Words rule_;
    Words lines_;
    std::vector<Color> colors_;
};

}  // namespace

std::string writeLevel(const Pattern& pattern, const std::vector<Filling>& fillings, int number,
                       int variant) {
    return LevelWriter(pattern, number, variant).write(fillings);
}

int countTickets(int from, int number) {
    // Something from level 20 has 8 tickets up to level 29 and 1 from level 30. A level before
    // `from` would also get 8, so callers must leave such entries out first, as shuffleFillings()
    // does.
    constexpr int newForLevels = 10;
    constexpr int ticketsWhileNew = 8;
    return number - from < newForLevels ? ticketsWhileNew : 1;
}

}  // namespace content
