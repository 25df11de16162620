#include "Classes/board/level/CtlLevelData.h"

#include <algorithm>
#include <optional>

#include "Classes/board/level/LevelDecoder.h"
#include "Classes/board/level/LevelFormat.h"
#include "Classes/board/level/LevelRepair.h"
#include "Classes/game/game.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace {

constexpr std::array<float, 3> defaultScoreTargets = {10000, 30000, 50000};
/// A target that is not above the one before it is put this far above it.
constexpr float scoreTargetStep = 2000;

const SpawnRule emptyRule;

const level_format::LevelSet& getPlayersSet() {
    for (const level_format::LevelSet& set : level_format::levelSets) {
        if (set.type == game::_levelType)
            return set;
    }
    return level_format::levelSets[0];
}

/// Returns the level's record, repaired if need be, or nothing. Every problem is logged.
std::optional<s_level_cfg> level_decode_process(int level) {
    const level_format::LevelSet& set = getPlayersSet();
    const auto report = [&set, level](const std::string& problem) {
        engine::log("CtlLevelData: level %d of %s and %s: %s", level, set.dataFile().c_str(),
                    set.indexFile().c_str(), problem.c_str());
    };
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::vector<uint8_t> data = files->getDataFromFile(set.dataFile());
    const std::vector<uint8_t> index = files->getDataFromFile(set.indexFile());

    s_level_cfg record;
    std::string problem;
    if (data.empty() || index.empty())
        problem = data.empty() ? "the data file is missing or empty" : "the index file is missing or empty";
    else
        level_decode(level, data, index, &record, &problem);
    if (!problem.empty()) {
        report(problem);
        return std::nullopt;
    }
    // A win is stored under the level's number, and opens the next level.
    if (record.level != level)
        report("the record has the number " + std::to_string(record.level));
    record.level = level;
    for (const std::string& repaired : repairLevel(record))
        report(repaired);
    if (addMissingGoal(record))
        report("there is no goal to meet");
    return record;
}

std::array<float, 3> scoreTargetsOf(const s_level_cfg& record) {
    if (record.scoreTargets == std::array<int, 3>{})
        return defaultScoreTargets;
    std::array<float, 3> targets{};
    for (size_t i = 0; i < targets.size(); i++) {
        targets[i] = static_cast<float>(record.scoreTargets[i]);
        if (i > 0 && targets[i - 1] != 0 && targets[i] <= targets[i - 1])
            targets[i] = targets[i - 1] + scoreTargetStep;
    }
    return targets;
}

/// Adds the goal to the one of its kind, if there is one, since a piece counts for a single goal.
void addGoal(std::vector<LevelGoal>& goals, const LevelGoal& added) {
    const auto listed = std::find_if(goals.begin(), goals.end(),
                                     [&added](const LevelGoal& goal) { return goal.kind == added.kind; });
    if (listed != goals.end())
        listed->count += added.count;
    else
        goals.push_back(added);
}

std::vector<LevelGoal> goalsOf(const s_level_cfg& record) {
    std::vector<LevelGoal> goals;
    int swapGhosts = 0;
    for (const LevelGoal& goal : record.goals) {
        // A level may start without paper and have it laid during play.
        if (goal.count == 0 && goal.kind != WIN_CANDY_PAPER)
            continue;
        if (goal.kind == WIN_CANDY_SWAP_PIGGY)
            swapGhosts = goal.count;
        else
            addGoal(goals, goal);
    }
    // Ghosts of the second kind are shown and counted with the first.
    if (swapGhosts > 0)
        addGoal(goals, {WIN_CANDY_PIGGY, swapGhosts});
    return goals;
}

bool isMonsterGoal(const LevelGoal& goal) {
    return goal.kind >= WIN_CANDY_MONSTER_BIG_1 && goal.kind <= WIN_CANDY_MONSTER_2;
}

}  // namespace

s_level_cfg CtlLevelData::emptyLevel(int level) {
    s_level_cfg record;
    record.level = level;
    return record;
}

int CtlLevelData::initLvMesById(int level) {
    const std::optional<s_level_cfg> record = level_decode_process(level);
    setLevelData(record ? *record : emptyLevel(level));
    return record ? 0 : -1;
}

void CtlLevelData::setLevelData(const s_level_cfg& record) {
    record_ = record;
    scoreTargets_ = scoreTargetsOf(record);
    goals_ = goalsOf(record);
    game::_isMonsterMode = std::any_of(goals_.begin(), goals_.end(), isMonsterGoal);
    rules_.clear();
    // Of two groups with one index, the first counts.
    for (const s_level_cfg::RuleGroup& group : record.rules)
        rules_.emplace(group.index, group.entries);
    dropBigLevel_ = false;
}

LevelPiece CtlLevelData::getCandyAt(const Cell& cell) const {
    return board::contains(cell) ? record_.pieces[board::indexOf(cell)] : LevelPiece();
}

bool CtlLevelData::getTileInCandyFront(const Cell& cell) const {
    const auto entersAbove = [above = cell - board::cellAt(0, 1)](const s_portal& portal) {
        return portal.visible && portal.entrance == above;
    };
    return getTileAt(cell) != 0 && std::any_of(record_.portals.begin(), record_.portals.end(), entersAbove);
}

bool CtlLevelData::hasPortals() const {
    return std::any_of(record_.portals.begin(), record_.portals.end(),
                       [](const s_portal& portal) { return portal.visible; });
}

const SpawnRule& CtlLevelData::getRule(int index) const {
    const auto rule = rules_.find(index);
    return rule != rules_.end() ? rule->second : emptyRule;
}

const SpawnRule& CtlLevelData::getFirstRule() const {
    return rules_.empty() ? emptyRule : rules_.begin()->second;
}

s_candy_mes CtlLevelData::getCandyMes(ITEM_KIND kind) const {
    // Of two entries of one kind, the last counts.
    const auto item = std::find_if(record_.items.rbegin(), record_.items.rend(),
                                   [kind](const s_level_cfg::Item& entry) { return entry.kind == kind; });
    return item != record_.items.rend() ? item->limits : s_candy_mes();
}
