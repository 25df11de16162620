/*
 * Holds the figures of one day and converts them to a line of text and back. The text has 14
 * fields between commas: the mark of use, seven counters, three figures on payments and gems, and
 * three lists, whose entries are separated by "|" and their parts by "*". toJsonString() and
 * init() must agree on this order; for the counters both follow the same array, so reordering that
 * changes how stored texts are read.
 */
#include "torvex_sdk/TorvexClass/statistics/user/GTDataDay.h"

#include <iterator>

#include <fmt/format.h>

#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"

namespace gtuser2 {
namespace {

// Stands for an empty list.
constexpr char noEntries[] = "N";

/// The first numbers of the text.
constexpr int GTDataDay::*counters[] = {
    &GTDataDay::gameSeconds, &GTDataDay::useCount,     &GTDataDay::levelStarts, &GTDataDay::levelWins,
    &GTDataDay::levelFails,  &GTDataDay::levelReplays, &GTDataDay::levelQuits,
};

/// Appends a comma and the entries. `writeEntry` appends one.
template <typename Entries, typename WriteEntry>
void appendList(std::string& text, const Entries& entries, WriteEntry writeEntry) {
    text += ',';
    if (entries.empty())
        text += noEntries;
    const char* separator = "";
    for (const auto& entry : entries) {
        text += separator;
        writeEntry(std::back_inserter(text), entry);
        separator = "|";
    }
}

/// Calls `readEntry` with the parts of each entry that has at least `leastParts`.
template <typename ReadEntry>
void readList(const std::string& text, size_t leastParts, ReadEntry readEntry) {
    if (text == noEntries)
        return;
    for (const std::string& entry : engine::split(text, '|')) {
        const std::vector<std::string> parts = engine::split(entry, '*');
        // An entry that is too short is skipped, and the others are still read.
        if (parts.size() >= leastParts)
            readEntry(parts);
    }
}

}  // namespace

GTDataDay* GTDataDay::create() {
    return engine::create<GTDataDay>();
}

GTDataDay* GTDataDay::create(const std::string& text) {
    return engine::create<GTDataDay>(text);
}

bool GTDataDay::init(const std::string& text) {
    const std::vector<std::string> parts = engine::split(text, ',');
    // 1 + 7 + 3 + 3 fields. With any other number the day keeps its default values, and the result
    // is still true.
    if (parts.size() != 14)
        return true;
    loggedIn = string2Int(parts[0]) == 1;
    for (size_t i = 0; i < std::size(counters); i++)
        this->*counters[i] = string2Int(parts[1 + i]);
    paySum = string2Float(parts[8]);
    payCount = string2Int(parts[9]);
    costGems = string2Int(parts[10]);

    // An entry needs only the level and its end state. "5*1*30" is level 5 with end state 1 after
    // 30 seconds, while "5*1" leaves the seconds at 0.
    readList(parts[11], 2, [this](const std::vector<std::string>& level) {
        levels.push_back(
            {string2Int(level[0]), string2Int(level[1]), level.size() == 3 ? string2Int(level[2]) : 0});
    });
    // The sixth part, the displays of house ads, may be absent and is then 0.
    readList(parts[12], 5, [this](const std::vector<std::string>& placement) {
        placements[placement[0]] = {string2Int(placement[1]), string2Int(placement[2]),
                                    string2Int(placement[3]), string2Int(placement[4]),
                                    placement.size() > 5 ? string2Int(placement[5]) : 0};
    });
    readList(parts[13], 2, [this](const std::vector<std::string>& level) {
        interruptedLevels.push_back({string2Int(level[0]), string2Int(level[1])});
    });
    return true;
}

GTDataDay& GTDataDay::loginGame() {
    loggedIn = true;
    return *this;
}

GTDataDay::AdPlacement& GTDataDay::loginPlacement(std::string name) {
    // These characters separate the parts of the stored text, so a name with one of them would be
    // split when read back. Names that differ only in them share their counters: "a*b" counts as
    // "ab".
    std::erase_if(name, [](char c) { return c == '*' || c == '|' || c == ','; });
    // A new name starts with zeros. The reference stays valid when other placements are added,
    // because std::map does not move its entries.
    return loginGame().placements[name];
}

std::string GTDataDay::toJsonString() const {
    if (!loggedIn)
        return {};
    std::string text = "1";
    for (const auto counter : counters)
        fmt::format_to(std::back_inserter(text), ",{}", this->*counter);
    fmt::format_to(std::back_inserter(text), ",{:.3f},{},{}", paySum, payCount, costGems);
    appendList(text, levels, [](auto out, const LevelRecord& level) {
        fmt::format_to(out, "{}*{}*{}", level.levelId, level.endState, level.seconds);
    });
    appendList(text, placements, [](auto out, const auto& entry) {
        const auto& [name, placement] = entry;
        fmt::format_to(out, "{}*{}*{}*{}*{}*{}", name, placement.shouldCount, placement.netShouldCount,
                       placement.displayCount, placement.clickCount, placement.torvexDisplayCount);
    });
    appendList(text, interruptedLevels, [](auto out, const LevelRecord& level) {
        // The seconds are not written for these, so they are 0 after reading.
        fmt::format_to(out, "{}*{}", level.levelId, level.endState);
    });
    return text;
}

}  // namespace gtuser2
