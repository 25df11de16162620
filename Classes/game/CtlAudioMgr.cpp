#include "Classes/game/CtlAudioMgr.h"

#include "engine/base/Log.h"

CtlAudioMgr* CtlAudioMgr::getInstance() {
    static auto* const instance = new CtlAudioMgr();
    return instance;
}

int CtlAudioMgr::playEffect(const std::string& name) {
    engine::log("CtlAudioMgr: no sounds yet for %s", name.c_str());
    return -1;
}
