/*
 * Holds a single instance, created on first use and never deleted, whose launch, activation and ad
 * handlers do nothing.
 */
#include "torvex_sdk/TorvexClass/OrvMusic.h"

namespace torvex {

OrvMusic* OrvMusic::getInstance() {
    static auto* const instance = new OrvMusic();
    return instance;
}

OrvMusic::OrvMusic() = default;

void OrvMusic::onGameLaunch() {}
void OrvMusic::onAppBecomeActive() {}
void OrvMusic::onAdShowStart() {}
void OrvMusic::onAdShowClosed() {}

}  // namespace torvex
