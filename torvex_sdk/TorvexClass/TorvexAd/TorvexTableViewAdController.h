#pragma once

#include <memory>
#include <string>

class TorvexAd;

/// Owns the placement of the house ads that are listed after a level. Main thread only.
class TorvexTableViewAdController {
public:
    static TorvexTableViewAdController* getInstance();

    /// Creates the placement, and requests its ads if the device id is known.
    void init(const std::string& placementId);
    /// Stores the device id, which the Java side has found, and requests the ads. Does nothing if the id is
    /// empty, or before init().
    void firstRequestAd(const std::string& deviceId);

    /// Returns the placement, which lives until the process ends, or null before init().
    TorvexAd* getTorvex() const { return torvexAd_.get(); }

private:
    TorvexTableViewAdController();
    ~TorvexTableViewAdController();

    std::unique_ptr<TorvexAd> torvexAd_;
};
