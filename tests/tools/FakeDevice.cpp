/*
 * Points the engine's file access at two subfolders of the temporary folder, and on destruction
 * restores the saved search paths and sets fixed defaults for the other two paths.
 */
#include "tests/tools/FakeDevice.h"

#include "engine/files/FileUtils.h"

using engine::FileUtils;

FakeDevice::FakeDevice() : previousSearchPaths_(FileUtils::getInstance()->getSearchPaths()) {
    FileUtils::getInstance()->setOriginWritablePath(makeFolder(writablePath()));
    FileUtils::getInstance()->setAssetRoot(makeFolder(packagePath()));
}

FakeDevice::~FakeDevice() {
    FileUtils::getInstance()->setSearchPaths(previousSearchPaths_);
    FileUtils::getInstance()->setAssetRoot("assets/");
    FileUtils::getInstance()->setOriginWritablePath("");
}
