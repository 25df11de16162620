#pragma once

#include "kvstore/Store.h"
#include "tests/tools/FullDisk.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"

/// For its lifetime, the event log can store nothing more. Its store reserves some room on the disk, which is
/// filled first.
class FullEventLogDisk {
public:
    FullEventLogDisk() {
        for (int i = 0; orvlog::OrvEventStorage::store()->setInt32("fills the reserved room", i); i++) {
        }
    }

private:
    const FullDisk disk_;
};
