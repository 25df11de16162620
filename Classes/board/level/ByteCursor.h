#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

/// Reads little-endian numbers from bytes that it does not own. After the first problem everything reads as 0
/// or empty, so a caller needs to ask for the problem only once, at the end.
class ByteCursor {
public:
    ByteCursor(std::span<const uint8_t> bytes, size_t offset) : rest_(bytes) { take(offset); }

    std::span<const uint8_t> take(size_t size) {
        if (size > rest_.size()) {
            fail("the data ends too early");
            return {};
        }
        const std::span<const uint8_t> taken = rest_.first(size);
        rest_ = rest_.subspan(size);
        return taken;
    }

    /// Reads a number of up to four bytes.
    uint32_t word(int size) {
        uint32_t value = 0;
        int shift = 0;
        for (const uint32_t byte : take(size)) {
            value |= byte << shift;
            shift += 8;
        }
        return value;
    }

    int byte() { return static_cast<int>(word(1)); }

    /// Stops reading. Only the first problem is kept.
    void fail(const std::string& problem) {
        if (problem_.empty())
            problem_ = problem;
        rest_ = {};
    }
    /// Returns "" if there has been none.
    const std::string& getProblem() const { return problem_; }

private:
    std::span<const uint8_t> rest_;
    std::string problem_;
};

/// Appends the lowest `size` bytes of a whole number, as ByteCursor::word() reads them.
template <typename Number>
void putWord(std::vector<uint8_t>& bytes, Number value, int size = 1) {
    for (int i = 0; i < size; i++)
        bytes.push_back(static_cast<uint8_t>(static_cast<uint32_t>(value) >> 8 * i));
}
