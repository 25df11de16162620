#pragma once

#include <cstdint>

#include "torvex_sdk/TorvexClass/eventlog/OrvLogEvent.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"

namespace orvlog {

/// How long one of the event log's services is left alone after it has failed: a RetryPause, but no longer
/// than 200 new records take. The storage keeps only 400, so a longer pause could cost some of them. Main
/// thread only.
class LogServicePause {
public:
    /// Returns whether the service may be asked now.
    bool isOver() const {
        return pause_.isOver() || OrvLogEvent::newestNumber() - numberAtFailure_ >= mostNewRecords;
    }
    void onFailure() {
        pause_.onFailure();
        numberAtFailure_ = OrvLogEvent::newestNumber();
    }
    void onSuccess() { pause_.onSuccess(); }

private:
    static constexpr uint32_t mostNewRecords = 200;

    RetryPause pause_;
    uint32_t numberAtFailure_ = 0;
};

}  // namespace orvlog
