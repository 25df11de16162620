/*
 * Gives dialogs their buttons, their back key and a timed exit, all tied together by leaving_.
 * leave() sets that flag at once and runs its callback when the timeline has had time to finish,
 * while handOverTo() removes the dialog without any exit timeline.
 */
#include "Classes/UI/dialogs/Dialog.h"

#include <utility>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/ScreenHelpers.h"
#include "engine/app/Director.h"
#include "engine/scene/Scene.h"

bool Dialog::init() {
    setTouchEnabled(true);
    return QCoreLayer::init();
}

void Dialog::onClick(const char* button, std::function<void()> handler) {
    if (auto* const member = getMember<QCoreBtn>(button)) {
        member->_cbOnClick = [this, handler = std::move(handler)](QCoreBtn* clicked, int /*tag*/) {
            if (leaving_)
                return;
            handler();
            // The button is made usable again only if the handler did not start the exit.
            if (!leaving_)
                clicked->ResetButton();
        };
    }
}

void Dialog::onBackKey(std::function<void()> handler) {
    backKeyHandler_ = std::move(handler);
    setKeyboardEnabled(true);
}

void Dialog::onKeyBack() {
    if (backKeyHandler_ && !leaving_)
        backKeyHandler_();
}

void Dialog::leave(std::function<void()> then, const std::string& timeline) {
    // The flag is set and tested in one step; a second call is dropped together with its callback.
    if (std::exchange(leaving_, true))
        return;
    iPlayAnim(timeline);
    scheduleOnce(
        [this, then = std::move(then)](float) {
            // The callback may remove the dialog, so this reference keeps it alive until the
            // callback has returned.
            const engine::RefPtr<Dialog> alive(this);
            then();
        },
        iAnimTime(timeline), "leave");
}

void Dialog::close() {
    leave([this] { removeFromParent(); });
}

void Dialog::handOverTo(Dialog* next) {
    if (next)
        engine::Director::getInstance()->getRunningScene()->addChild(next, 0, dialogTag);
    removeFromParent();
}
