#pragma once

#include <set>
#include <string>

#include "Classes/game/Singleton.h"

// The reasons for which the board takes no input.
constexpr char INPUT_CONTROL_GAME_FIRST_START[] = "INPUT_CONTROL_GAME_FIRST_START";
constexpr char INPUT_CONTROL_BOOST_SELECT[] = "INPUT_CONTROL_BOOST_SELECT";
constexpr char INPUT_CONTROL_BOOST_USE[] = "INPUT_CONTROL_BOOST_USE";
constexpr char INPUT_CONTROL_REROLL[] = "INPUT_CONTROL_REROLL";
constexpr char INPUT_CONTROL_GAME_WIN[] = "INPUT_CONTROL_GAME_WIN";
constexpr char INPUT_CONTROL_GAME_LOSE_MOVELIMIT[] = "INPUT_CONTROL_GAME_LOSE_MOVELIMIT";
constexpr char INPUT_CONTROL_GAME_LOSE_REROLL[] = "INPUT_CONTROL_GAME_LOSE_REROLL";
constexpr char INPUT_CONTROL_MONSTER_BIG2[] = "INPUT_CONTROL_MONSTER_BIG2";

/// Decides whether the player may act on the board. Whatever must not be interrupted adds a reason, and
/// removes it when it is done.
class CtlGameInput : public Singleton<CtlGameInput> {
public:
    void init() { reasons_.clear(); }
    void exit() { reasons_.clear(); }

    /// Removes the reason if `enable` is true, and adds it otherwise. Reasons are not counted: one removal
    /// undoes any number of additions.
    void enableInput(bool enable, const std::string& reason) {
        if (enable)
            reasons_.erase(reason);
        else
            reasons_.insert(reason);
    }
    bool canInput() const { return reasons_.empty(); }

private:
    std::set<std::string> reasons_;
};
