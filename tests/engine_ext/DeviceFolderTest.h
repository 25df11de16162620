#pragma once

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <string>
#include <thread>

#include "engine/files/FileUtils.h"

/// A device of its own: an empty writable folder, and an empty package that the engine searches.
class DeviceFolderTest : public testing::Test {
protected:
    DeviceFolderTest() {
        std::filesystem::create_directories(device);
        std::filesystem::create_directories(package);
        files.setOriginWritablePath(device);
        files.setAssetRoot(package);
        files.setSearchPaths({"assets/"});
        files.setNotifyMissing(false);
    }

    ~DeviceFolderTest() override {
        files.setNotifyMissing(true);
        files.setSearchPaths({"assets/"});
        files.setAssetRoot("assets/");
        files.setOriginWritablePath("");
        // The spaces' own deletion of old data may be at work in there and end this one early.
        for (int i = 0; i < 100 && !files.removeDirectory(root); i++)
            std::this_thread::yield();
    }

    void write(const std::string& path, std::string_view text) {
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        ASSERT_TRUE(files.writeStringToFile(text, path));
    }
    /// "-" when there is no such file.
    std::string read(const std::string& path) {
        return files.isRegularFile(path) ? files.getStringFromFile(path) : "-";
    }

    engine::FileUtils& files = *engine::FileUtils::getInstance();
    const std::string root = makeFolder();
    const std::string package = root + "package/";
    std::string device = root + "device/";

private:
    static std::string makeFolder() {
        char name[] = "/tmp/brisvale-device-XXXXXX";
        return std::string(::mkdtemp(name)) + "/";
    }
};
