#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/RefCounted.h"

namespace gtuser2 {

/// What the player did on one day.
class GTDataDay : public engine::RefCounted {
public:
    struct LevelRecord {
        int levelId = 0;
        int endState = 0;  ///< 0 until the level ends, then a value of OrvGoogleAnalytics::ANA_LEVEL_END_TYPE
        int seconds = 0;   ///< how long it was played
    };

    /// How often something happened to the ads of a placement.
    struct AdPlacement {
        int shouldCount = 0;     ///< an ad was to be shown
        int netShouldCount = 0;  ///< the same while there was a network
        int displayCount = 0;
        int clickCount = 0;
        int torvexDisplayCount = 0;  ///< the displays of house ads
    };

    bool loggedIn = false;  ///< the app was used; otherwise the day is not stored
    int gameSeconds = 0;
    int useCount = 0;
    int levelStarts = 0;
    int levelWins = 0;
    int levelFails = 0;
    int levelReplays = 0;
    int levelQuits = 0;
    float paySum = 0;  ///< the prices of the purchases
    int payCount = 0;
    int costGems = 0;
    std::vector<LevelRecord> levels;  ///< those that were started
    std::map<std::string, AdPlacement> placements;
    std::vector<LevelRecord> interruptedLevels;  ///< for each use of the app, the last level before it

    /// Returns an empty day. The release pool owns it.
    static GTDataDay* create();
    /// Returns the day that toJsonString() has described, or an empty one if the text is not in that form.
    static GTDataDay* create(const std::string& text);

    /// Marks the day as one on which the app was used. Returns the day, for a change.
    GTDataDay& loginGame();
    /// Does the same, but returns the counters of a placement. Its name is stored without "*", "|" and ",".
    AdPlacement& loginPlacement(std::string name);

    /// Returns the day as it is stored and sent, with commas between its figures, or "" if the app was not
    /// used.
    std::string toJsonString() const;

    bool init() { return true; }
    bool init(const std::string& text);
};

}  // namespace gtuser2
