#pragma once

#include "Classes/pieces/SpecialCandy.h"

class QCoreLayer;

/// The striped pieces and the bomb, which differ only in their assets and in the effect that they fire.
class BlastCandy : public SpecialCandy {
public:
    void showDebutAnim() override;
    void setWaitForDeadForSpe() override;

protected:
    struct Kind {
        const char* skeleton;
        float scale;
        /// The ending of the names of its animations.
        const char* suffix;
        /// The scene that is drawn over the piece while it waits for a colour bomb to fire it.
        const char* waitingOverlay;
        EFX_TYPE effect;
        WIN_CANDY goal;
    };

    explicit BlastCandy(const Kind& kind);

private:
    void initUI() override;
    void showWaiting();
    void fire() override;
    std::string getAnimation(const char* name) const { return std::string(name) + kind_.suffix; }

    Kind kind_;
    /// The scene that holds the skeleton of a piece that was created waiting.
    engine::WeakPtr<QCoreLayer> waitLayer_;
};

/// The striped piece that clears its row.
class GameCandyHor : public BlastCandy {
public:
    GameCandyHor()
        : BlastCandy({"Candy_Init_2", 1.1f, "_2", "Candy_Init_2_OO.lumora", EFX_TYPE_H, WIN_CANDY_HV}) {}
};

/// The striped piece that clears its column.
class GameCandyVer : public BlastCandy {
public:
    GameCandyVer()
        : BlastCandy({"Candy_Init_2", 1.1f, "_3", "Candy_Init_3_OO.lumora", EFX_TYPE_V, WIN_CANDY_HV}) {}
};

/// The bomb, which clears the cells around it.
class GameCandyBomb : public BlastCandy {
public:
    GameCandyBomb()
        : BlastCandy({"Candy_Init_5", 1, "", "Candy_Init_5_OO.lumora", EFX_TYPE_BOMB, WIN_CANDY_BOMB}) {}
};
