#pragma once

#include <functional>
#include <string>

#include "Classes/DarvCore/QCoreLayer.h"

/// The game's button, loaded from its own scene file. The file must contain a control whose callback is
/// "OnClickCCBButton". If it also has a node named "btn", that node's parent shrinks while the
/// button is pressed, and then returns to the scale 1. To resize the button, scale any other of its nodes.
///
/// A click disables the button until ResetButton() is called.
class QCoreBtn : public QCoreLayer {
public:
    /// Loads a button from a scene file and returns it, owned by the release pool. Returns null if the file
    /// cannot be read or its root is not a QCoreLayer.
    static engine::Node* Layer(const std::string& fileName);

    /// Called 0.1 s after each click, with the tag of the control that was touched.
    std::function<void(QCoreBtn*, int)> _cbOnClick;

    /// Enables the button again after a click.
    virtual void ResetButton() { _touchEnabled = true; }
    virtual void setTouchEnable(bool enable) { _touchEnabled = enable; }
    /// Turns the click sound off.
    virtual void ingroPlayEffect() { _clickSound = false; }
    /// Restarts the named particle system.
    virtual void resetParticle(const std::string& name);
    /// Calls `_cbOnClick` with the tag -1 after `delay` seconds.
    virtual void clScheduOnce(float delay);

    /// Handles an event of the button's control. `event` is a ControlEvent.
    virtual void OnClickCCBButton(engine::RefCounted* sender, int event);
    virtual void clickBtnSechel(float dt);

    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

protected:
    /// These show that a finger has come down on the button, and that it has left with or without a click.
    virtual void showPressed();
    virtual void showReleased(bool clicked);

private:
    void scaleTo(float scale, float seconds);
    engine::Vec2 getWorldOrigin() const { return convertToWorldSpace({0, 0}); }

    int _senderTag = 0;
    bool _touchEnabled = false;
    bool _clickSound = true;
    engine::Vec2 _touchDownPos;
    // False while the button is pressed.
    bool _released = true;
};

/// The loader for the node type "QCoreBtn".
class QCoreBtnLoader : public SceneClassLoader<QCoreBtn> {};
