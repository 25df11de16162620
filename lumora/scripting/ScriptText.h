#pragma once

#include <cstddef>
#include <string>
#include <utility>

namespace lumora {

/// A text that scripts keep: the name or the value of a variable, or an item of a list. It adds up what all
/// such texts take, so that a faulty script cannot fill the memory. Main thread only.
class ScriptText : public std::string {
public:
    ScriptText(std::string text = {}) : std::string(std::move(text)), cost_(size() + costOfEntry) {
        used += cost_;
    }
    ScriptText(const char* text) : ScriptText(std::string(text)) {}
    ScriptText(const ScriptText& other) : ScriptText(static_cast<const std::string&>(other)) {}
    ~ScriptText() { used -= cost_; }
    ScriptText& operator=(ScriptText other) {
        swap(other);
        std::swap(cost_, other.cost_);
        return *this;
    }

    /// Returns true if the texts take more than any game needs, which is a few hundred short ones.
    static bool isTooMuchUsed() { return used > 1'000'000; }

private:
    /// About what a map or a list needs for an entry besides the characters.
    static constexpr size_t costOfEntry = 100;
    static inline size_t used = 0;

    size_t cost_;
};

}  // namespace lumora
