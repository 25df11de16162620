/*
 * Replaces a scene's placeholder with an animated hand, and shows or hides it through the anchor
 * node above it.
 */
#include "Classes/UI/HandHint.h"

#include "Classes/DarvCore/QCoreLayer.h"

void HandHint::place(const QCoreLayer& screen, const std::string& placeholder) {
    anchor_ = screen.getMember<engine::Node>(("nd_" + placeholder).c_str());
    engine::Node* const standIn = screen.getMember<engine::Node>(placeholder.c_str());
    if (!anchor_ || !standIn)
        return;
    standIn->setVisible(false);
    hand_ = QCoreLayer::Layer("IG_Hand.lumora");
    if (hand_) {
        hand_->setPosition(standIn->getPosition());
        anchor_->addChild(hand_.get());
    }
}

void HandHint::show() const {
    // place() loads a hand only after it has found the anchor, which then owns the hand.
    if (!hand_)
        return;
    anchor_->setVisible(true);
    hand_->iPlayAnim("Init");
}

void HandHint::hide() const {
    if (anchor_)
        anchor_->setVisible(false);
}
