// How the stored factors for favoured colours follow the player's results.

#include <algorithm>
#include <optional>
#include <span>

#include "Classes/board/level/CtlSpawnRate.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"

namespace {

/// A value for the first favoured colour and one for the second.
struct Rates {
    float first;
    float second;

    Rates operator*(const Rates& other) const { return {first * other.first, second * other.second}; }
};

constexpr Rates lowest{0.2f, 0.6f};
constexpr Rates highest{2.5f, 2};

constexpr Rates afterLosingThisLevel{2, 1.5f};
constexpr Rates afterTwoLosses{1.5f, 1.3f};
constexpr Rates afterCloseWins{1.1f, 1.1f};

/// The factors for a player who has won at least `wins` levels with at least `movesLeft` of their moves left.
struct EasyWins {
    float movesLeft;
    int wins;
    Rates factors;
};

/// The first row that applies counts.
constexpr EasyWins easyWins[] = {
    {0.5f, 10, {0.5f, 0.7f}},  {0.5f, 6, {0.75f, 0.8f}}, {0.5f, 4, {0.85f, 0.9f}},
    {0.3f, 10, {0.75f, 0.8f}}, {0.3f, 6, {0.85f, 0.9f}}, {0.3f, 4, {0.95f, 0.95f}},
    {0.2f, 10, {0.85f, 0.9f}}, {0.2f, 6, {0.9f, 0.95f}}, {0.2f, 4, {0.95f, 0.95f}},
    {0.1f, 10, {0.9f, 0.95f}}, {0.1f, 6, {0.95f, 1}},    {0.1f, 4, {1, 1}},
};

/// A result is the share of the moves that were left after a win, or 1 for a loss.
bool isLoss(float result) {
    return result >= 1;
}

bool hasJustLostThisLevel() {
    constexpr int lost = 1;
    int level = 0;
    int result = 0;
    PlayerData::getInstance()->getBalanceLastLv(&level, &result);
    return level == game::_lvId && result == lost;
}

Rates adapt(const Rates& rates, std::span<const float> results) {
    if (hasJustLostThisLevel())
        return rates * afterLosingThisLevel;
    const auto losses = std::count_if(results.begin(), results.end(), isLoss);
    if (losses >= 3)
        return highest;
    if (losses == 2 && std::any_of(results.end() - 2, results.end(), isLoss))
        return rates * afterTwoLosses;
    for (const EasyWins& row : easyWins) {
        const auto isEasyWin = [&row](float result) { return !isLoss(result) && result >= row.movesLeft; };
        if (std::count_if(results.begin(), results.end(), isEasyWin) >= row.wins)
            return rates * row.factors;
    }
    return rates * afterCloseWins;
}

/// Returns nothing while balancing is off or the player has too few results.
std::optional<Rates> rebalance(const CtlSpawnRate& spawnRate) {
    const PlayerData* const player = PlayerData::getInstance();
    if (!game::_dropRateBalanceEnable || player->getBalanceLastMoveRateLen() < PlayerData::leftMoveRateCount)
        return std::nullopt;
    const Rates rates = adapt({spawnRate.getDropRateBalance(), spawnRate.getDropRateBalanceSecond()},
                              {player->getLeftMoveRate(), PlayerData::leftMoveRateCount});
    return Rates{std::clamp(rates.first, lowest.first, highest.first),
                 std::clamp(rates.second, lowest.second, highest.second)};
}

}  // namespace

void CtlSpawnRate::dropRateBalance() const {
    if (const std::optional<Rates> rates = rebalance(*this))
        PlayerData::getInstance()->updateBalanceDropRate(rates->first);
}

void CtlSpawnRate::dropRateBalanceTwoColor() const {
    if (const std::optional<Rates> rates = rebalance(*this)) {
        PlayerData::getInstance()->updateBalanceDropRate(rates->first);
        PlayerData::getInstance()->updateBalanceDropRateSecond(rates->second);
    }
}
