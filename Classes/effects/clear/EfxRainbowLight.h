#pragma once

#include <vector>

#include "Classes/effects/clear/EfxCandyDie.h"

/// The effect of a colour bomb. It holds all pieces of its colour and sends a beam to each. On its own it
/// then clears them all at once. Combined with a bomb or a striped piece, it turns each into one, and fires
/// those one after the other.
class EfxRainbowLight : public EfxCandyDie {
public:
    /// `kind` is EFX_TYPE_RAINBOW, EFX_TYPE_RAINBOW_BOMB or EFX_TYPE_RAINBOW_HV.
    explicit EfxRainbowLight(EFX_TYPE kind) : EfxCandyDie(kind) {}

    void onExit() override;

private:
    /// A cell that the effect holds, and the piece that it holds it for.
    struct Target {
        Cell cell;
        engine::WeakPtr<GameCandy> piece;

        /// Returns the piece, or null if something else has taken it out of the cell.
        GameCandy* getPiece() const;
    };

    bool converts() const { return kind_ != EFX_TYPE_RAINBOW; }
    void addEfx() override;
    void playSkeleton(const char* animation);
    void startHits() override;
    void findMatchCandy();
    void showLight(size_t target);
    void beatSingleEffectCandy(Target& target);
    void endLight();
    void beatTarget(const Target& target);
    void finish();

    /// Row by row from the top left, which is the order of the beams and of the hits.
    std::vector<Target> targets_;
    /// What is removed when the light ends, while the rest of the pictures play their closing animations.
    std::vector<engine::WeakPtr<engine::Node>> lights_;
    engine::WeakPtr<QCoreLayer> halo_;
    int soundId_ = -1;
};
