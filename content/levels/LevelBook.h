#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Classes/board/level/LevelFormat.h"
#include "content/levels/LevelText.h"
#include "content/levels/Measurements.h"
#include "content/levels/Pattern.h"

namespace content {

/// All levels of all sets, from their sources. A level that is not written out is made from a pattern, and
/// the moves and stars of each come from the table of measurements.
///
/// Every operation throws an Error that begins with "FILE:LINE: " when it meets a mistake in the sources.
class LevelBook {
public:
    /// Reads the sources in the folder.
    explicit LevelBook(const std::string& folder);

    /// Returns the set's own slot with that number if it has one, and otherwise the one that all sets share.
    LevelSlot findSlot(const level_format::LevelSet& set, int number) const;

    // The slots below must come from findSlot().

    bool isWrittenOut(const LevelSlot& slot) const { return written_.contains(slot); }
    /// Returns the level as the game gets it. Without a measurement it has the moves and stars of its text.
    LevelSource getLevel(const LevelSlot& slot) const;
    /// Returns the level without its measurement. A level that is written out has only one variant.
    LevelSource getDraft(const LevelSlot& slot, int variant) const;
    /// Returns nothing if the level has not been measured, or has changed since.
    std::optional<Measurement> findMeasurement(const LevelSlot& slot) const;

    /// Enters the measurements into the table, and writes its file.
    void save(const Measurements& measurements);

private:
    void readLevels(const std::string& file);
    void dealPatterns(const std::string& kindsFile);

    std::string measurementsFile_;
    std::map<LevelSlot, LevelSource> written_;
    std::vector<Pattern> patterns_;
    std::vector<Filling> fillings_;
    /// The index of its pattern, for each number that has no level written out.
    std::map<int, size_t> patternOf_;
    Measurements measurements_;
};

}  // namespace content
