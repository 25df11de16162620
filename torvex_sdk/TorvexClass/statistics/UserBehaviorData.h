#pragma once

#include <map>
#include <string>

#include "engine/math/Geometry.h"

/// Collects how the player starts the game and plays a level, shot by shot, and reports that. TorvexSdk calls
/// the reports; they are off unless its setIsUserBehaviorData() has switched them on. The game tells the
/// figures, which are lost when it ends. Times with "Msec" are in milliseconds. Main thread only.
class UserBehaviorData {
public:
    /// Returns the instance, which is created on first use and never destroyed.
    static UserBehaviorData* getInstance();

    // ---- Reports

    /// Reports the install, the device and the totals.
    void sendUserInfo();
    /// Reports this run, if the player had reached level 10 at most when it began. The first call of a run
    /// must say that the game was just `launched`; without that, the later ones report nothing.
    void sendGameOutInfo(bool launched);
    /// Reports the attempt that is being played, up to level 10.
    void sendPlayLevelInfo();

    // ---- The start of the game

    /// Only the first call counts.
    void setStartButtonTimeMsec(int time);
    /// Returns -1 until the time is set.
    int getSrartButtonTimeMsec() const { return _startButtonTimeMsec; }
    /// Counts a click, unless the start button was pressed before.
    void addClickNumBeforeStartButton();
    int getClickNumBeforeStartButton() const { return _clickNumBeforeStartButton; }
    /// Records where the start animation was skipped, and as the time what the stopwatch "ClickSkipAnimTime"
    /// reads.
    void setSkipStartAnimPosition(int position);
    int getSkipStartAnimPosition() const { return _skipStartAnimPosition; }
    void setSkipStartAnimTimeMsec(int time) { _skipStartAnimTimeMsec = time; }
    int getSkipStartAnimTimeMsec() const { return _skipStartAnimTimeMsec; }

    // ---- The attempt

    /// The reports need level type 6, which is the default.
    void setGameLevelType(int type) { _gameLevelType = type; }
    int getGameLevelType() const { return _gameLevelType; }
    /// Sets 0 while the level is played, and then its result.
    void setCurGameState(int state) { _curGameState = state; }
    void resetCurGameState() { _curGameState = 0; }
    int getCurGameState() const { return _curGameState; }
    void setCurPlayLevelTimeSec(int seconds) { _curPlayLevelTimeSec = seconds; }
    int getCurPlayLevelTimeSec() const { return _curPlayLevelTimeSec; }
    void setCurLevelStar(int stars) { _curLevelStar = stars; }
    int getCurLevelStar() const { return _curLevelStar; }
    void setCurShootBubbleNum(int count) { _curShootBubbleNum = count; }
    int getCurShootBubbleNum() const { return _curShootBubbleNum; }
    void setCurRemainShootBubbleNum(int count) { _curRemainShootBubbleNum = count; }
    int getCurRemainShootBubbleNum() const { return _curRemainShootBubbleNum; }
    /// These count the shots of the attempt.
    void addCurShootStepNum() { ++_curShootStepNum; }
    void resetCurShootStepNum() { _curShootStepNum = 0; }
    int getCurShootStepNum() const { return _curShootStepNum; }

    /// Appends the record of a shot to those of an attempt. `playNum` tells how often the level was started.
    void addLevelInfoForShootStep(int level, int playNum, const std::string& record);
    /// Returns the records of an attempt, followed by "@".
    std::string getLevelInfoForShootStep(int level, int playNum) const;

    // ---- The shot

    void addCurClickSwapNum() { ++_curClickSwapNum; }
    void resetCurClickSwapNum() { _curClickSwapNum = 0; }
    int getCurClickSwapNum() const { return _curClickSwapNum; }
    void setCurShootCollisionNum(int count) { _curShootCollisionNum = count; }
    void resetCurShootCollisionNum() { _curShootCollisionNum = 0; }
    int getCurShootCollisionNum() const { return _curShootCollisionNum; }
    void setCurShootExplodeNum(int count) { _curShootExplodeNum = count; }
    void resetCurShootExplodeNum() { _curShootExplodeNum = 0; }
    int getCurShootExplodeNum() const { return _curShootExplodeNum; }
    void setCurShootDropNum(int count) { _curShootDropNum = count; }
    void resetCurShootDropNum() { _curShootDropNum = 0; }
    int getCurShootDropNum() const { return _curShootDropNum; }
    void setCurContinueShootNum(int count) { _curContinueShootNum = count; }
    void resetCurContinueShootNum() { _curContinueShootNum = 0; }
    int getCurContinueShootNum() const { return _curContinueShootNum; }
    /// The score of the shot. No report carries it.
    void setCurShootScoreNum(int score) { _curShootScoreNum = score; }
    void resetCurShootScoreNum() { _curShootScoreNum = 0; }
    int getCurShootScoreNum() const { return _curShootScoreNum; }

    /// The times of the player's moves, each followed by a comma.
    void addCurMoveTimeMsecString(int time) { _curMoveTimeMsecString += std::to_string(time) + ','; }
    void resetCurMoveTimeMsecString() { _curMoveTimeMsecString.clear(); }
    std::string getCurMoveTimeMsecString() const { return _curMoveTimeMsecString; }

    /// The area that the player has touched since the last reset, which must come first.
    void setCurAreaVec2(engine::Vec2 point);
    void resetCurAreaVer2();
    engine::Vec2 getCurAreaMinVec2() const { return _curAreaMin; }
    engine::Vec2 getCurAreaMaxVec2() const { return _curAreaMax; }

private:
    UserBehaviorData() = default;
    bool isReporting() const;

    /// Whether the player was a beginner when the game was launched.
    bool _gameOutInfoOn = false;
    int _startButtonTimeMsec = -1;
    int _clickNumBeforeStartButton = 0;
    int _skipStartAnimPosition = 0;
    int _skipStartAnimTimeMsec = 0;

    int _gameLevelType = 6;
    int _curGameState = 0;
    int _curPlayLevelTimeSec = 0;
    int _curLevelStar = 0;
    int _curShootBubbleNum = 0;
    int _curRemainShootBubbleNum = 0;
    int _curShootStepNum = 0;
    std::map<int, std::string> _levelInfoForShootStep;  ///< the records, by level and attempt

    int _curClickSwapNum = 0;
    int _curShootCollisionNum = 0;
    int _curShootExplodeNum = 0;
    int _curShootDropNum = 0;
    int _curContinueShootNum = 0;
    int _curShootScoreNum = 0;
    std::string _curMoveTimeMsecString;
    engine::Vec2 _curAreaMin;
    engine::Vec2 _curAreaMax;
};
