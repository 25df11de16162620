#pragma once

#include <functional>

#include "Classes/DarvCore/QCoreLayer.h"

/// Offers more moves for a rewarded video after a loss, for as long as its entrance timeline lasts. It
/// swallows the touches that its buttons do not take, and removes itself when it has its answer.
class ReviveOffer : public engine::Layer {
public:
    /// Is called once, after the offer has left.
    using Answer = std::function<void(bool granted)>;

    /// Returns whether a video is ready for an offer. If not, one starts to load.
    static bool isAvailable();
    /// Starts to load a video for a later offer, unless one is ready. Returns whether it has.
    static bool loadVideo();
    /// Creates an offer, owned by the release pool. Returns null if the scene file cannot be read.
    static ReviveOffer* create(Answer answer);

    void onEnter() override;
    bool onTouchBegan(engine::Touch* /*touch*/, engine::Event* /*event*/) override { return true; }

private:
    bool initWithFace(QCoreLayer* face, Answer answer);
    void onClose();
    void onRevive();
    void onVideoClosed();
    void grant();
    void leave();

    /// The layer of the offer's scene file.
    engine::RefPtr<QCoreLayer> face_;
    Answer answer_;
    /// The video is about to cover the game. A stray tap on the close button must not throw its reward away.
    bool videoOpening_ = false;
    bool leaving_ = false;
    /// A reward that arrives while the offer is leaving still counts.
    bool granted_ = false;
};
