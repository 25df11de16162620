#pragma once

#include "Classes/pieces/FigureCandy.h"

/// What the small and the big monster share: they have lives, which the groups beside them take away.
class MonsterCandy : public FigureCandy {
public:
    /// Returns how many of the `offered` pieces the monster takes, and sets aside a life for each.
    virtual int getBeatNum(int offered) = 0;
    /// Takes away lives that have been set aside.
    virtual void beatMonster(int lives) = 0;

protected:
    using FigureCandy::FigureCandy;
};
