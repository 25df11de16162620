#pragma once

#include <functional>
#include <memory>
#include <string>

namespace orvprotocol {

/// Shows ads for scene scripts. A host overrides what it can do; the rest shows nothing and calls nothing
/// back.
class OrvAdImpl {
public:
    using Callback = std::function<void()>;

    /// An interstitial. `onDone` is called when it has closed.
    virtual void show(const std::string& /*placement*/, const Callback& /*onDone*/) {}
    /// Whether a rewarded video is ready.
    virtual bool hasVideo(const std::string& /*placement*/) { return false; }
    /// A rewarded video. One of the two is called, once, when it is over.
    virtual void showVideo(const std::string& /*placement*/, const Callback& /*onReward*/,
                           const Callback& /*onClosedWithoutReward*/) {}
    /// Forgets the callbacks of the ad that is showing.
    virtual void cancelShowCallback() {}
    virtual ~OrvAdImpl() = default;
};

/// The way from scene scripts to the host's ads.
class OrvAd {
public:
    using Callback = OrvAdImpl::Callback;

    static OrvAd* getInstance();

    /// May be shared with the host.
    void setOrvAdImpl(std::shared_ptr<OrvAdImpl> implementation);

    // See OrvAdImpl. Without an implementation show() does nothing, no video is ready, and showVideo() tells
    // at once that there is no reward.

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
