#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Trackable.h"

/// Tells the device's advertising id, which the app's Java side stores some time after the launch, or never.
/// Main thread only.
class IDFATool : public engine::Trackable {
public:
    using Callback = std::function<void(std::string)>;

    /// Returns the only instance, which is created on first use and never destroyed.
    static IDFATool* getInstance();

    /// Passes the id to `callback`, at once if it is known. Otherwise the tool looks for it every second,
    /// 30 times in the whole run. If the id does not arrive in that time, the callback waits for one that
    /// a later call finds, or for answerWaiting().
    void getIdfa(const Callback& callback);
    /// Passes the id to everybody who waits for it, if it is known.
    void answerWaiting();
    /// Returns the id, or "" while it is unknown or if the player has deleted it.
    std::string getIDFAForUnity() const;
    /// Does the same for the id by which the maker's attribution service knows the device.
    std::string getAttributionId() const;

private:
    IDFATool() = default;
    void check(float dt);

    std::vector<Callback> waiting_;
    int failedChecks_ = 0;
};
