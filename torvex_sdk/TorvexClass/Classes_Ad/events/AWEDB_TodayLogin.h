#pragma once

#include "engine/base/Trackable.h"

namespace ad::event {

/// Counts how often the player has come to the game today: at the first start of a day, and at each return
/// after 20 minutes of absence. A day lasts 24 hours from the time of the first launch. Main thread only.
class AWEDB_TodayLogin : public engine::Trackable {
public:
    /// Counts the start of the app.
    AWEDB_TodayLogin();

    void onPause();
    void onResume();

    int getTodayLoginCount() const { return todayLoginCount_; }

private:
    bool _updateLastDayIndex();
    void _scheduleCheck(float dt);
    void _saveData() const;

    // These are -1 until they are known.
    int lastDayIndex_;     ///< the day of the count, from 0
    int todayLoginCount_;  ///< at least 1 from the first start on
    int lastPauseTime_;    ///< in seconds since 1970
};

}  // namespace ad::event
