/*
 * Offers a revival for a video and passes on one answer. The time-out, the close button, a closed
 * video and a reward all end in leave(), where leaving_ lets just the first call through. While a
 * video is opening, videoOpening_ makes closing ineffective. The result waits in granted_ until
 * the exit timeline is over, and then goes to the answer callback.
 */
#include "Classes/UI/dialogs/ReviveOffer.h"

#include <utility>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/game/CtlAudioMgr.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

namespace {

constexpr char placement[] = "LevelFail";
constexpr char timeOutTimer[] = "SCHEDULE_ONCE_REMOVE_REVIVE";
constexpr char videoOpeningTimer[] = "videoOpening";
constexpr float videoOpeningSeconds = 1;

}  // namespace

bool ReviveOffer::isAvailable() {
    return ad::AdUtils::shared()->getVideoUtils()->hasVideo(placement);
}

bool ReviveOffer::loadVideo() {
    return ad::AdUtils::shared()->getVideoUtils()->loadVideo(placement);
}

ReviveOffer* ReviveOffer::create(Answer answer) {
    QCoreLayer* const face = QCoreLayer::Layer("lyGameRevive.lumora");
    // The scene is loaded first, so a failure gives null before an offer exists.
    return face ? engine::createWith<ReviveOffer>(&ReviveOffer::initWithFace, face, std::move(answer))
                : nullptr;
}

bool ReviveOffer::initWithFace(QCoreLayer* face, Answer answer) {
    face_ = face;
    answer_ = std::move(answer);
    addChild(face);
    setTouchEnabled(true);
    if (auto* const button = face->getMember<QCoreBtn>("btnRevive"))
        button->_cbOnClick = [this](QCoreBtn*, int) { onRevive(); };
    if (auto* const button = face->getMember<QCoreBtn>("btnClose")) {
        button->_cbOnClick = [this](QCoreBtn* clicked, int) {
            // onClose() may ignore the tap while a video is opening, so the button is made ready
            // for another one first.
            clicked->ResetButton();
            onClose();
        };
    }
    return Layer::init();
}

void ReviveOffer::onEnter() {
    Layer::onEnter();
    QQplaySoundEffect("sound_game_window.mp3");
    face_->iPlayAnim("in");
    scheduleOnce([this](float) { onClose(); }, face_->iAnimTime("in"), timeOutTimer);
}

void ReviveOffer::onClose() {
    if (leaving_ || videoOpening_)
        return;
    QQplaySoundEffect("sound_game_window_out.mp3");
    leave();
}

void ReviveOffer::onRevive() {
    if (leaving_)
        return;
    // Otherwise the time-out could withdraw the offer after the player has accepted it.
    unschedule(timeOutTimer);
    // The player has accepted, and is not to blame if the video has expired since.
    if (!isAvailable()) {
        grant();
        return;
    }
    videoOpening_ = true;
    // If neither callback has come after a second, closing works again, so a video that does not
    // open cannot trap the player.
    scheduleOnce([this](float) { videoOpening_ = false; }, videoOpeningSeconds, videoOpeningTimer);
    // This wraps a method so that it does nothing once the offer is gone, as the video's callbacks
    // may outlive it.
    const auto ifAlive = [self = engine::WeakPtr(this)](void (ReviveOffer::*handler)()) {
        return [self, handler] {
            if (self)
                (self.get()->*handler)();
        };
    };
    ad::AdUtils::shared()->getVideoUtils()->showVideo(placement, ifAlive(&ReviveOffer::grant),
                                                      ifAlive(&ReviveOffer::onVideoClosed));
}

void ReviveOffer::onVideoClosed() {
    videoOpening_ = false;
    unschedule(videoOpeningTimer);
    // If the video opens late, its reward must still find the offer.
    const bool isOverdue = ad::AdUtils::shared()->getVideoUtils()->getOpenAd().isOverdue();
    // The offer gives up if no further video is ready and none is overdue. Otherwise it stays, and
    // the button is reset for another try.
    if (!isOverdue && !isAvailable())
        leave();
    else if (auto* const button = face_->getMember<QCoreBtn>("btnRevive"))
        button->ResetButton();
}

void ReviveOffer::grant() {
    // The flag is set before leave(), which returns at once if the offer is already leaving; the
    // pending exit timer then still reads true.
    granted_ = true;
    leave();
}

void ReviveOffer::leave() {
    // exchange() returns the old value while setting the new one: the first call gets false and
    // goes on, a second gets true and stops.
    if (std::exchange(leaving_, true))
        return;
    face_->iPlayAnim("out");
    scheduleOnce(
        [this](float) {
            // Removal may drop the last other reference, and the next line still reads two
            // members.
            const engine::RefPtr<ReviveOffer> alive(this);
            removeFromParent();
            answer_(granted_);
        },
        face_->iAnimTime("out"), "leave");
}
