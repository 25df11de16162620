#pragma once

#include <functional>
#include <string>

#include "Classes/DarvCore/QCoreSpine.h"

/// A skeleton on the board. It plays one animation at a time, once, and then asks its owner for the next.
class Figure : public QCoreSpine {
public:
    /// Returns the animation that follows the one that has ended, or an empty name to hold the last pose.
    using NextAnimation = std::function<std::string(const std::string& ended)>;

    /// Creates a figure from NAME.skel and ATLAS.atlas, owned by the release pool. `scale` multiplies the
    /// skeleton's lengths, so the node's own scale is 1. Figures that are alive together share their data.
    /// If a file is missing or damaged, that is logged, and the figure shows nothing.
    static Figure* create(const std::string& name, const std::string& atlas, float scale = 1);

    /// Plays the animation once, in place of the current one.
    void play(const std::string& animation);
    /// Asks `next` whenever an animation ends, for as long as `owner` lives, so it may capture `owner`. This
    /// replaces the completion listener.
    void followWith(engine::Trackable* owner, NextAnimation next);
};
