#pragma once

#include <functional>
#include <string>

#include "Classes/DarvCore/QCoreLayer.h"

class QCoreBtn;

/// The base class of the dialogs. A dialog swallows the touches that its buttons do not take, and it leaves
/// only once: from then on it ignores its buttons and the back key.
class Dialog : public QCoreLayer {
public:
    bool isLeaving() const { return leaving_; }

    bool init() override;
    bool onTouchBegan(engine::Touch* /*touch*/, engine::Event* /*event*/) override { return true; }

protected:
    /// Sets what a click on the member `button` does. The button stays usable afterwards.
    void onClick(const char* button, std::function<void()> handler);
    /// Enables the back key and sets what it does.
    void onBackKey(std::function<void()> handler);

    /// Plays the exit timeline and then calls `then`, which may remove the dialog.
    void leave(std::function<void()> then, const std::string& timeline = "out");
    /// Leaves, and removes the dialog.
    void close();

    /// Adds `next` to the running scene, unless it is null, and removes this dialog.
    void handOverTo(Dialog* next);

private:
    void onKeyBack() override;

    std::function<void()> backKeyHandler_;
    bool leaving_ = false;
};
