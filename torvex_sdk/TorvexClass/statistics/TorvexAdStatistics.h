#pragma once

/// Keeps a row for each ad that was shown. It is not implemented yet.
class TorvexAdStatistics {
public:
    static TorvexAdStatistics* getInstance() {
        static auto* const instance = new TorvexAdStatistics();
        return instance;
    }

    /// Returns the number of days on which an ad was shown.
    int queryAdShowDays() const { return 0; }

private:
    TorvexAdStatistics() = default;
};
