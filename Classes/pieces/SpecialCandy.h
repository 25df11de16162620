#pragma once

#include <string>

#include "Classes/pieces/GameCandy.h"

/// What the striped pieces, the bomb and the colour bomb share. A hit makes them fire a clear effect, which
/// takes over their skeleton and releases their cell. They glow beside each other.
class SpecialCandy : public GameCandy {
public:
    /// Plays the animation with which the piece appears.
    virtual void showDebutAnim() = 0;

    /// Starts the glow that shows that the piece is part of a combination.
    void addConnectLayer();
    void removeConnectLayer() override;

    /// Marks the piece as used up by a combination, so that it fires no effect of its own.
    void setSpe() { combined_ = true; }
    /// Hands the skeleton to the combination's effect, which pulls it into the cell `target`.
    virtual void mergeAnim(const Cell& target, EfxCandyDie* effect);

    void playInAniWithDuration(float delay, float duration) override;
    void setCandyZOrder() override { setLocalZOrder(frontZOrder); }

protected:
    using GameCandy::GameCandy;

    /// Starts the piece's clear effect.
    virtual void fire() = 0;
    void beatSelf(bool delayed) override;

    /// Returns a skeleton from the pool, which plays `idle` whenever an animation has ended. If the files are
    /// missing, it is a skeleton that shows nothing.
    static QCoreSpine* createSkeleton(const std::string& name, const std::string& atlas, float scale,
                                      const std::string& idle);
    /// Creates the effect, and hands it the skeleton if the piece still has one.
    EfxCandyDie* createEffect(EFX_TYPE kind);

    /// Null once it has been handed over.
    engine::WeakPtr<QCoreSpine> skeleton_;

private:
    // The glow is drawn under and over the piece, in two other layers.
    engine::WeakPtr<engine::Node> glowBelow_;
    engine::WeakPtr<engine::Node> glowAbove_;
    /// The glow was asked for before the piece's entrance.
    bool glowPending_ = false;
    bool combined_ = false;
};
