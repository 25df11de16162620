#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace content {

/// Returns a well-mixed hash of the bytes, which is the same on every machine.
constexpr uint32_t hashOf(std::string_view bytes) {
    uint64_t hash = 0;
    for (const char byte : bytes) {
        hash = (hash + static_cast<uint8_t>(byte) + 1) * 0x9e3779b97f4a7c15;
        hash ^= hash >> 29;
    }
    return static_cast<uint32_t>(hash >> 32);
}

/// Makes the choices for one level. Each answer depends only on the seed and on the question, not on what was
/// asked before. So a new filling changes only the levels that take it, and the measurements of the others
/// stay valid.
class Dice {
public:
    explicit Dice(std::string seed) : seed_(std::move(seed)) {}

    /// Returns a number from 0 to `count` - 1.
    size_t roll(const std::string& question, size_t count) const { return ask(question) % count; }

    /// Shuffles the items. `nameOf` names an item, and `ticketsOf` returns how many chances it has to come
    /// first.
    template <typename T, typename NameOf, typename TicketsOf>
    std::vector<T> shuffle(const std::vector<T>& items, NameOf nameOf, TicketsOf ticketsOf) const {
        std::vector<std::pair<uint32_t, size_t>> draws;
        for (size_t i = 0; i < items.size(); i++) {
            uint32_t best = UINT32_MAX;
            for (int ticket = ticketsOf(items[i]); ticket > 0; ticket--)
                best = std::min(best, ask(nameOf(items[i]) + std::to_string(ticket)));
            draws.emplace_back(best, i);
        }
        std::sort(draws.begin(), draws.end());
        std::vector<T> shuffled;
        for (const auto& [draw, index] : draws)
            shuffled.push_back(items[index]);
        return shuffled;
    }

private:
    uint32_t ask(const std::string& question) const { return hashOf(seed_ + " " + question); }

    std::string seed_;
};

}  // namespace content
