#pragma once

#include <functional>
#include <memory>
#include <string>

namespace orvprotocol {

/// The interface that shows ads for scene scripts. The host application overrides the methods that it
/// supports. The defaults show nothing, so that the ad is over at once.
class OrvAdImpl {
public:
    using Callback = std::function<void()>;

    /// Shows an interstitial and calls `onDone` when it has closed, or at once if there is none to show or
    /// another ad is open.
    virtual void show(const std::string& placement, const Callback& onDone);
    /// Returns whether a rewarded video is ready.
    virtual bool hasVideo(const std::string& /*placement*/) { return false; }
    /// Shows a rewarded video. Calls `onReward` when the reward is earned, and `onClosedWithoutReward` if the
    /// video closes before that, or at once if there is none to show or another ad is open. Some ad networks
    /// report the reward shortly after the close: then it calls both.
    virtual void showVideo(const std::string& placement, const Callback& onReward,
                           const Callback& onClosedWithoutReward);
    /// Discards the callbacks of the ad that is currently showing.
    virtual void cancelShowCallback() {}
    virtual ~OrvAdImpl() = default;
};

/// Forwards the ad requests of scene scripts to the host application's OrvAdImpl.
class OrvAd {
public:
    using Callback = OrvAdImpl::Callback;

    static OrvAd* getInstance();

    /// Sets the implementation. The host application may keep its own reference to it. Null stands for one
    /// that has no ads.
    void setOrvAdImpl(std::shared_ptr<OrvAdImpl> implementation);

    // These forward to OrvAdImpl.

    void show(const std::string& placement, const Callback& onDone);
    bool hasVideo(const std::string& placement);
    void showVideo(const std::string& placement, const Callback& onReward,
                   const Callback& onClosedWithoutReward);
    void cancelShowCallback();

private:
    OrvAd() = default;

    std::shared_ptr<OrvAdImpl> implementation_ = std::make_shared<OrvAdImpl>();
};

}  // namespace orvprotocol
