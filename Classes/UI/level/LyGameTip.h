#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// The banner that shows a level's goals at its start. It blocks input while it moves in, brings in the
/// board, and removes itself.
class LyGameTip : public QCoreLayer {
public:
    /// Returns the tip, owned by the release pool. If its scene cannot be read, it is an empty layer that
    /// starts the level all the same.
    static LyGameTip* Layer();

    void onEnter() override;

private:
    void finish();
};

class LyGameTipLoader : public SceneClassLoader<LyGameTip> {};
