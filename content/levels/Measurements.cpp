/*
 * Turns the table of measured levels into a map and back. The reader has parseRow check the
 * columns of a statement, and the writer prints the same seven columns in the same order, so the
 * two have to change together. Star scores are divided by starStep on the way out and multiplied
 * by it on the way in.
 */
#include "content/levels/Measurements.h"

#include "Classes/board/level/LevelEncoder.h"
#include "content/Script.h"
#include "content/levels/Dice.h"
#include "content/levels/Tokens.h"
#include "engine/base/Strings.h"

namespace content {

namespace {

constexpr int fingerprints = 10000;
constexpr int maxByte = 0xff;

constexpr char heading[] =
    "# \"./playtest --measure\" writes this table. Its columns are the level, the variant of its pattern, "
    "the moves,\n"
    "# the three star scores in thousands, and a fingerprint of the level as it was measured.\n";

Measurement parseRow(const Words& words) {
    require(words.size() == 7, "a row has seven columns");
    // A column holds 1 to 65 thousands, so the score is at most 65000 and fits in 16 bits.
    const auto star = [&words](size_t column) {
        return toInteger(words[column], 1, maxStarSteps) * starStep;
    };
    return {.variant = toInteger(words[1], 0, maxByte),
            .moves = toInteger(words[2], 1, maxByte),
            .stars = {star(3), star(4), star(5)},
            .fingerprint = toInteger(words[6], 0, fingerprints - 1)};
}

}  // namespace

int fingerprintOf(const s_level_cfg& record) {
    const std::vector<uint8_t> bytes = level_encode(record);
    // The hash covers the encoded bytes, so a change that level_encode does not store leaves the
    // number alone.
    return static_cast<int>(hashOf(std::string(bytes.begin(), bytes.end())) % fingerprints);
}

Measurements readMeasurements(const std::string& file) {
    Measurements measurements;
    // A second row for the same slot replaces the first.
    for (const Statement& row : readStatements(file))
        at(row.place, [&] { measurements[parseSlot(row.words[0])] = parseRow(row.words); });
    return measurements;
}

void writeMeasurements(const std::string& file, const Measurements& measurements) {
    std::string text = heading;
    for (const auto& [slot, row] : measurements) {
        text += engine::format("%s %d %d %d %d %d %d\n", slot.getName().c_str(), row.variant, row.moves,
                               row.stars[0] / starStep, row.stars[1] / starStep, row.stars[2] / starStep,
                               row.fingerprint);
    }
    writeFile(file, text);
}

}  // namespace content
