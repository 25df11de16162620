#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeDevice.h"

/// A fixture with a FakeDevice and short names for its folders. Missing files are not logged.
class DeviceFolderTest : public testing::Test {
protected:
    DeviceFolderTest() { files.setNotifyMissing(false); }
    ~DeviceFolderTest() override { files.setNotifyMissing(true); }

    void write(const std::string& path, std::string_view text) { storage.write(path, text); }
    /// Returns the file's content as the engine reads it, or "-" when there is no such file.
    std::string read(const std::string& path) {
        return files.isRegularFile(path) ? files.getStringFromFile(path) : "-";
    }

    engine::FileUtils& files = *engine::FileUtils::getInstance();
    const FakeDevice storage;
    const std::string root = storage.path();
    const std::string package = storage.packagePath();
    std::string device = storage.writablePath();
};
