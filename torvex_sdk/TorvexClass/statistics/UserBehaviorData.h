#pragma once

#include <string>

#include "engine/math/Geometry.h"

/// Collects how a level is played, shot by shot. Nothing is collected yet.
class UserBehaviorData {
public:
    static UserBehaviorData* getInstance() {
        static auto* const instance = new UserBehaviorData();
        return instance;
    }

    void sendUserInfo() {}
    void sendGameOutInfo(bool /*launched*/) {}
    void sendPlayLevelInfo() {}
    void addLevelInfoForShootStep(int /*level*/, int /*playNum*/, const std::string& /*record*/) {}

    void addCurShootStepNum() {}
    void resetCurShootStepNum() {}
    int getCurShootStepNum() const { return 0; }
    void resetCurClickSwapNum() {}
    int getCurClickSwapNum() const { return 0; }
    void resetCurShootCollisionNum() {}
    int getCurShootCollisionNum() const { return 0; }
    void resetCurShootExplodeNum() {}
    int getCurShootExplodeNum() const { return 0; }
    void resetCurShootDropNum() {}
    int getCurShootDropNum() const { return 0; }
    void resetCurContinueShootNum() {}
    int getCurContinueShootNum() const { return 0; }
    void resetCurShootScoreNum() {}
    void resetCurMoveTimeMsecString() {}
    std::string getCurMoveTimeMsecString() const { return {}; }

    /// The area that the player touched during the shot.
    void resetCurAreaVer2() {}
    engine::Vec2 getCurAreaMinVec2() const { return {}; }
    engine::Vec2 getCurAreaMaxVec2() const { return {}; }

    /// Sets 0 while the level is played, and then its result.
    void setCurGameState(int /*state*/) {}
    void setCurPlayLevelTimeSec(int /*seconds*/) {}
    void setCurLevelStar(int /*stars*/) {}

private:
    UserBehaviorData() = default;
};
