/*
 * Gives a test its own temporary folder and keeps track of the store that its helpers open there,
 * so that the store is closed when the test ends.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "kvstore/Store.h"
#include "tests/tools/TemporaryFolder.h"

namespace kv {

/// A temporary folder with one store in it, named "store".
class StoreFixture : public testing::Test {
protected:
    StoreFixture() { setLogLevel(LogLevel::None); }

    ~StoreFixture() override {
        if (store_)
            store_->close();
    }

    /// Returns the folder's path, ending in "/".
    const std::string& folder() const { return folder_.path(); }
    std::string file() const { return folder_.path("store.kv"); }

    Store* open(const std::string& cryptKey = {}) {
        return store_ = Store::open("store", folder(), cryptKey);
    }

    // Needs an open store: after an open that returned null, store_ is null too, and neither this
    // nor reopen may be called.
    void close() {
        store_->close();
        store_ = nullptr;
    }

    Store* reopen(const std::string& cryptKey = {}) {
        close();
        return open(cryptKey);
    }

    std::string readFile(const std::string& path) const { return folder_.read(path); }
    void writeFile(const std::string& path, const std::string& content) const {
        folder_.write(path, content);
    }

private:
    TemporaryFolder folder_;
    Store* store_ = nullptr;
};

}  // namespace kv
