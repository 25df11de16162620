/*
 * Turns a file's content into SkeletonData in two steps: the subclass's parse() fills a
 * description, from which SkeletonData::build() makes the result. Either step leaves its reason
 * for a failure in error_, which readFile() logs.
 */
#include "skeleton/SkeletonReader.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

namespace {

constexpr int currentVersion = 1;

}  // namespace

SkeletonData* SkeletonReader::readFile(const std::string& file) {
    const std::string content = engine::FileUtils::getInstance()->getStringFromFile(file);
    SkeletonData* const data = read(content);
    if (!data)
        engine::log("Skeleton %s: %s", file.c_str(), error_.c_str());
    return data;
}

SkeletonData* SkeletonReader::read(std::string_view content) {
    // Drops the reason of an earlier failure, since one reader may load several files.
    error_.clear();
    SkeletonDescription description;
    if (content.empty()) {
        error_ = "missing or empty";
        return nullptr;
    }
    return parse(content, &description) ? SkeletonData::build(description, loader_, scale_, &error_)
                                        : nullptr;
}

bool SkeletonReader::acceptVersion(int version) {
    if (version == currentVersion)
        return true;
    // Stays false from here on, because read() resets only error_.
    versionAccepted_ = false;
    error_ = "version " + std::to_string(version) + " is not known";
    return false;
}

}  // namespace skeleton
