/*
 * Builds numbered names from a prefix and a random draw, even or weighted.
 */
#include "Classes/pieces/Variants.h"

#include "Classes/game/OrvUtil.h"

std::string variantOf(const std::string& prefix, int count) {
    return prefix + std::to_string(OrvUtil::randomInt(1, count));
}

std::string variantOf(const std::string& prefix, std::initializer_list<int> weights) {
    int total = 0;
    for (const int weight : weights)
        total += weight;
    const int* chosen = weights.begin();
    // With weights {3, 1}, a draw of 4 passes the 3, becomes 1 and stops at the second entry,
    // number 2.
    for (int draw = OrvUtil::randomInt(1, total); draw > *chosen; chosen++)
        draw -= *chosen;
    return prefix + std::to_string(chosen - weights.begin() + 1);
}
