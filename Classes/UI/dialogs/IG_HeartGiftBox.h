#pragma once

#include <functional>

#include "Classes/DarvCore/QCoreLayer.h"

class QCoreBtn;

/// The gift box of the free-life pop-up. Its timeline "open" brings the heart out.
class IG_HeartGiftBox : public QCoreLayer {
public:
    /// Sets what a tap on the box does. The box takes only one tap.
    virtual void registerCallBack(std::function<void(QCoreBtn*, int)> callback);
    /// Returns false if the scene file has no button, so that the box can never be opened.
    bool canBeTapped() const;

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

private:
    engine::WeakPtr<QCoreBtn> button_;
};

/// The loader for the node type "IG_HeartGiftBox".
class IG_HeartGiftBoxLoader : public SceneClassLoader<IG_HeartGiftBox> {};
