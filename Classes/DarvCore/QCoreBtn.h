#pragma once

#include <functional>
#include <string>

#include "Classes/DarvCore/QCoreLayer.h"

/// The game's button, made from a scene file of its own. That has a control whose callback is
/// "OnClickCCBButton" and, if the button shall shrink under the finger, a node named "btn" below the one that
/// does.
///
/// A click disables the button until ResetButton().
class QCoreBtn : public QCoreLayer {
public:
    /// Null when the scene file cannot be read or its root is no QCoreLayer.
    static engine::Node* Layer(const std::string& fileName);

    /// Called 0.1 s after each click, with the tag of the control that was touched.
    std::function<void(QCoreBtn*, int)> _cbOnClick;

    virtual void ResetButton() { _touchEnabled = true; }
    virtual void setTouchEnable(bool enable) { _touchEnabled = enable; }
    /// Clicks make no sound from now on.
    virtual void ingroPlayEffect() { _clickSound = false; }
    /// Restarts the named particle system.
    virtual void resetParticle(const std::string& name);
    /// Calls back as after a click, with the tag -1.
    virtual void clScheduOnce(float delay);

    /// What the button's control does, as a ControlEvent.
    virtual void OnClickCCBButton(engine::RefCounted* sender, int event);
    virtual void clickBtnSechel(float dt);

    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

private:
    void springBack();
    void scaleTo(float scale, float seconds);
    engine::Vec2 getWorldOrigin() const { return convertToWorldSpace({0, 0}); }

    int _senderTag = 0;
    bool _touchEnabled = false;
    bool _clickSound = true;
    engine::Vec2 _touchDownPos;
    // Not pressed.
    bool _released = true;
};

/// The node type "QCoreBtn".
class QCoreBtnLoader : public SceneClassLoader<QCoreBtn> {};
