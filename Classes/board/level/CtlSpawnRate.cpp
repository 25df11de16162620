/*
 * Deals random pieces from the level's spawn rules and shifts the odds of plain pieces towards or
 * away from a colour. A start piece is drawn straight from one rule. A drop first draws one of its
 * cell's options, then an entry of that option's rule, with the weights of plain pieces multiplied
 * by ratios_. newDropLogic() works out ratios_ from the moves left, the open goals and the tally
 * in counts_, so it has to run before the drops it is meant to influence. init() comes before all
 * of this, since it clears the tally and the low-moves flag.
 */
#include "Classes/board/level/CtlSpawnRate.h"

#include <algorithm>
#include <numeric>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandyFactory.h"
#include "Classes/pieces/controllers/CtlCandyFilbert.h"

namespace {

// Shares are computed as floats and compared with these doubles. Levels are tuned to the result: 28 moves of
// 40 are less than 0.7, while 6 of 40 are more than 0.15 and two pieces of five more than 0.4.
constexpr double helpBelowMoveShare = 0.7;
constexpr double lowMoveShare = 0.15;
constexpr double largestFavouredShare = 0.4;

/// The factors for a favoured colour where the player's stored ones do not apply.
constexpr float fixedRate = 2.5f;
constexpr float fixedRateOfTwo = 2;
constexpr float leastRateWhenLow = 2;
constexpr float rarerRate = 0.3f;

bool usesStoredRates() {
    return game::_dropRateBalanceEnable && game::_lvId > game::_banlance_drop_enable_lv;
}

const SpawnRule& ruleOf(const s_spawn_tile& option) {
    return CtlLevelData::getInstance()->getRule(option.rule);
}

/// Draws one of the items, each as likely as its weight. Returns null if they weigh less than 1 together.
template <typename Item, typename Weigh>
const Item* draw(const std::vector<Item>& items, Weigh weigh) {
    // No level reaches this, but a damaged stored rate could.
    constexpr float largestTotal = 1 << 24;
    float total = 0;
    for (const Item& item : items)
        total += weigh(item);
    // Written as a negation so that a total that is not a number ends here too, since comparing
    // NaN with >= is false.
    if (!(total >= 1))
        return nullptr;
    // Weights of 3, 0 and 1 add up to 4: draws of 1 to 3 take the first item and 4 takes the last.
    // An item of weight 0 leaves sum as it was, so it cannot be taken.
    const auto drawn =
        static_cast<float>(OrvUtil::randomInt(1, static_cast<int>(std::min(total, largestTotal))));
    float sum = 0;
    for (const Item& item : items) {
        sum += weigh(item);
        if (sum >= drawn)
            return &item;
    }
    return nullptr;
}

LevelPiece pieceOf(const s_drop_candy_mes* entry) {
    // A piece of several cells cannot be dealt into one.
    if (!entry || GameCandyFactory::getPart(entry->type, entry->data).side != 1)
        return {};
    return {entry->type, entry->color, entry->data};
}

const CtlCandyNum* counterOf(CANDY_TYPE type) {
    switch (type) {
        case CANDY_TYPE_DOUGHNUT:
            return CtlCandyNumDoughnut::getInstance();
        case CANDY_TYPE_PIGGY:
            return CtlCandyNumPiggy::getInstance();
        case CANDY_TYPE_DIAMOND:
            return CtlCandyNumCandyDiamond::getInstance();
        case CANDY_TYPE_GIFT:
            return CtlCandyNumGift::getInstance();
        case CANDY_TYPE_WASHER:
            return CtlCandyNumSoap::getInstance();
        case CANDY_TYPE_UFO:
            return CtlCandyNumUfo::getInstance();
        case CANDY_TYPE_CANDYJAR:
            return CtlCandyNumCandyjar::getInstance();
        case CANDY_TYPE_EGG:
            return CtlCandyNumEgg::getInstance();
        default:
            return nullptr;
    }
}

bool isAnimal(const s_drop_candy_mes& entry) {
    return entry.type == CANDY_TYPE_FILBERT;
}

bool isCapped(const s_drop_candy_mes& entry) {
    if (isAnimal(entry))
        return CtlCandyFilbert::getInstance()->isMaxFilbertNum();
    const CtlCandyNum* const counter = counterOf(entry.type);
    return counter && counter->isMaxCandyNum();
}

bool listsAnimal(const s_spawn_tile& option) {
    const SpawnRule& rule = ruleOf(option);
    return std::any_of(rule.begin(), rule.end(), isAnimal);
}

/// A rule is out of the draw while any of its items is at its limit.
float weighOption(const s_spawn_tile& option) {
    // An empty rule keeps its weight here. If it wins the draw, the draw among its entries finds
    // nothing and the cell gets the plain piece.
    const SpawnRule& rule = ruleOf(option);
    return std::any_of(rule.begin(), rule.end(), isCapped) ? 0 : static_cast<float>(option.weight);
}

}  // namespace

void CtlSpawnRate::init() {
    *this = {};
    // The reset leaves the factors at 0, which would keep coloured plain pieces out of the drops
    // until newDropLogic() runs.
    ratios_.fill(1);
    for (const s_spawn_tile& option : CtlLevelData::getInstance()->getSpawnTiles())
        options_[board::indexOf(option.pos)].push_back(option);
}

std::vector<CANDY_COLOR> CtlSpawnRate::getInitColorArray() const {
    std::vector<CANDY_COLOR> colors;
    for (const s_spawn_tile& option : CtlLevelData::getInstance()->getSpawnTiles()) {
        for (const s_drop_candy_mes& entry : ruleOf(option)) {
            if (isOrdinaryColor(entry.color))
                colors.push_back(entry.color);
        }
    }
    return colors;
}

void CtlSpawnRate::incNorColor(CANDY_COLOR color) {
    if (static_cast<size_t>(color) < counts_.size())
        counts_[color]++;
}

void CtlSpawnRate::decNorColor(CANDY_COLOR color) {
    if (static_cast<size_t>(color) < counts_.size() && counts_[color] > 0)
        counts_[color]--;
}

// ---- Drawing

LevelPiece CtlSpawnRate::drawInitCandy(int rule) const {
    const auto weigh = [](const s_drop_candy_mes& entry) { return static_cast<float>(entry.weight); };
    return pieceOf(draw(CtlLevelData::getInstance()->getRule(rule), weigh));
}

LevelPiece CtlSpawnRate::drawDropCandy(const Cell& cell) const {
    if (!board::contains(cell))
        return {};
    const std::vector<s_spawn_tile>& options = options_[board::indexOf(cell)];
    // An animal that is due goes ahead of weights and limits, but only in a cell with a rule that
    // lists one; elsewhere the normal draw goes on. The number becomes the piece's data, and -1
    // means that none is due.
    const int animal = CtlCandyFilbert::getInstance()->checkNeedCreateFilbert();
    if (animal != -1 && std::any_of(options.begin(), options.end(), listsAnimal))
        return {CANDY_TYPE_FILBERT, CANDY_COLOR_NONE, animal};

    const s_spawn_tile* const option = draw(options, weighOption);
    if (!option)
        return {};
    // With four colours of weight 10 and a factor of 2.5 for one of them, that one weighs 25 of 55
    // and comes up in about 45 % of the draws instead of 25 %.
    const auto weigh = [this](const s_drop_candy_mes& entry) {
        return static_cast<float>(entry.weight) *
               (entry.type == CANDY_TYPE_NORMAL ? getColorRatio(entry.color) : 1);
    };
    return pieceOf(draw(ruleOf(*option), weigh));
}

GameCandy* CtlSpawnRate::spawnInitCandy(const s_rule_grp_cfg& cell) const {
    const LevelPiece piece = drawInitCandy(cell.rule);
    return game::_IG_TileMap->createCandyWithFadeIn(cell.pos, piece.type, piece.color, piece.data);
}

GameCandy* CtlSpawnRate::spawnDropCandy(const Cell& cell) const {
    const LevelPiece piece = drawDropCandy(cell);
    return game::_IG_TileMap->createCandy(cell, piece.type, piece.color, piece.data);
}

// ---- Favouring a colour

void CtlSpawnRate::newDropLogic() {
    const int limit = std::max(CtlLevelData::getInstance()->getMoveLimit(), 1);
    const float share =
        static_cast<float>(CtlMoveLimit::getInstance()->getMoveLimit()) / static_cast<float>(limit);
    // Without this, the colour favoured last time would keep its factor beside the new one.
    ratios_.fill(1);
    // This has to come before the choice below, which reads lowMoves_ through getDropRate(). With
    // 40 moves the flag is set at 5 left, and it stays set if moves are added later.
    if (double{share} <= lowMoveShare)
        lowMoves_ = true;
    if (double{share} < helpBelowMoveShare)
        incRatioOfWinCondition();
}

float CtlSpawnRate::getColorRatio(CANDY_COLOR color) const {
    return isOrdinaryColor(color) ? ratios_[color] : 1;
}

bool CtlSpawnRate::incRatioOfWinCondition() {
    const std::vector<LevelGoal>& goals = CtlLevelData::getInstance()->getWinCondition();
    const std::vector<int>& remaining = CtlWinCondition::getInstance()->getConditionNumArray();
    int most = 0;
    int color = CANDY_COLOR_NONE;
    // Goals and remaining numbers are paired by index. Only colour goals with something left
    // compete, and the earlier one wins a tie: with 5 red and 12 pink to go, pink is favoured.
    for (size_t i = 0; i < std::min(goals.size(), remaining.size()); i++) {
        if (goals[i].kind <= WIN_CANDY_PINK && remaining[i] > most) {
            most = remaining[i];
            color = CANDY_COLOR_RED + (goals[i].kind - WIN_CANDY_RED);
        }
    }
    if (color == CANDY_COLOR_NONE) {
        incRatioOfCurMaxColor();
        return false;
    }
    ratios_[color] = getDropRate();
    return true;
}

bool CtlSpawnRate::incRatioOfCurMaxColor() {
    const CANDY_COLOR color = getCommonestColor();
    // With nothing counted, getCommonestColor() still names a colour, so the count has to be
    // checked.
    if (counts_[color] == 0 || double{getShare(color)} > largestFavouredShare)
        return false;
    ratios_[color] = getDropRate();
    return true;
}

bool CtlSpawnRate::incRatioOfCurMaxTwoColor() {
    // This call serves as the test; the factor it sets is replaced below. As the commonest colour
    // holds at most 40 %, the others share at least 60 %, so the second one has a count above 0.
    if (!incRatioOfCurMaxColor())
        return false;
    const CANDY_COLOR first = getCommonestColor();
    ratios_[first] = usesStoredRates() ? getDropRateBalance() : fixedRateOfTwo;
    ratios_[getCommonestColor(first)] = usesStoredRates() ? getDropRateBalanceSecond() : fixedRate;
    return true;
}

bool CtlSpawnRate::decRatioOfCurMaxColor() {
    const CANDY_COLOR color = getCommonestColor();
    // Equal counts divide to exactly 1, so a single piece of another colour is enough to stop
    // here. An empty tally gives 0 and stops as well.
    if (getShare(color) < 1)
        return false;
    ratios_[color] = rarerRate;
    return true;
}

CANDY_COLOR CtlSpawnRate::getCommonestColor(int except) const {
    int commonest = CANDY_COLOR_NONE;
    int most = 0;
    for (int color = CANDY_COLOR_NONE; color <= CANDY_COLOR_PINK; color++) {
        if (color != except && counts_[color] >= most) {
            commonest = color;
            most = counts_[color];
        }
    }
    return static_cast<CANDY_COLOR>(commonest);
}

float CtlSpawnRate::getShare(CANDY_COLOR color) const {
    const int total = std::accumulate(counts_.begin(), counts_.end(), 0);
    return static_cast<float>(counts_[color]) / static_cast<float>(std::max(total, 1));
}

float CtlSpawnRate::getDropRate() const {
    return usesStoredRates() ? getDropRateBalance() : fixedRate;
}

float CtlSpawnRate::getDropRateBalance() const {
    return raiseIfMovesAreLow(PlayerData::getInstance()->getBalanceDropRate());
}

float CtlSpawnRate::getDropRateBalanceSecond() const {
    return raiseIfMovesAreLow(PlayerData::getInstance()->getBalanceDropRateSecond());
}

// A stored 0.85 becomes 2 when moves are low, while 2.3 stays. dropRateBalance() reads the factors
// through here too, so it then adapts the raised value.
float CtlSpawnRate::raiseIfMovesAreLow(float rate) const {
    return lowMoves_ ? std::max(rate, leastRateWhenLow) : rate;
}
