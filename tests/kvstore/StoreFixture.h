#pragma once

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "kvstore/Store.h"

namespace kv {

/// A temporary folder with one store in it, named "store".
class StoreFixture : public testing::Test {
protected:
    StoreFixture() {
        std::string pattern = testing::TempDir() + "kvstore-XXXXXX";
        folder_ = mkdtemp(pattern.data());
        setLogLevel(LogLevel::None);
    }

    ~StoreFixture() override {
        if (store_)
            store_->close();
        std::filesystem::remove_all(folder_);
    }

    const std::string& folder() const { return folder_; }
    std::string file() const { return folder_ + "/store.kv"; }

    Store* open(const std::string& cryptKey = {}) { return store_ = Store::open("store", folder_, cryptKey); }

    void close() {
        store_->close();
        store_ = nullptr;
    }

    Store* reopen(const std::string& cryptKey = {}) {
        close();
        return open(cryptKey);
    }

    static std::string readFile(const std::string& path) {
        std::ostringstream content;
        content << std::ifstream(path, std::ios::binary).rdbuf();
        return content.str();
    }

    static void writeFile(const std::string& path, const std::string& content) {
        std::ofstream(path, std::ios::binary) << content;
    }

private:
    std::string folder_;
    Store* store_ = nullptr;
};

}  // namespace kv
