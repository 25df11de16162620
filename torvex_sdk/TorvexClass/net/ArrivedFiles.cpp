#include "torvex_sdk/TorvexClass/net/ArrivedFiles.h"

#include <fmt/format.h>

#include <filesystem>
#include <span>

#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FileView.h"
#include "engine/files/PropertyList.h"
#include "engine/label/FontTrial.h"
#include "engine/texture/Image.h"

namespace fs = std::filesystem;

namespace {

/// Returns whether a file can be read as a property list, in any encoding.
bool isPropertyList(std::span<const uint8_t> file) {
    if (file.size() > engine::longestPropertyList)
        return false;
    std::string text(file.begin(), file.end());
    std::erase(text, '\0');
    return text.find("<plist") != std::string::npos;
}

}  // namespace

std::string ArrivedFiles::findFault(const std::string& fullPath) {
    const engine::FileView file(fullPath);
    const std::span<const uint8_t> content = file.bytes();
    const engine::Size size = engine::Image::readSize(content.data(), content.size());
    left_.pixels -= static_cast<int64_t>(size.width * size.height);
    if (left_.pixels < 0)
        return "its pictures are too large";
    if (isPropertyList(content)) {
        if (content.size() > left_.sheetBytes)
            return "its sprite sheets are too long";
        left_.sheetBytes -= content.size();
    }
    if (!engine::hasQuickLetters(fullPath))
        return fmt::format("the letters of \"{}\" take too long to draw",
                           engine::lastPathComponent(fullPath));
    return {};
}

std::vector<std::string> ArrivedFiles::listFiles(const std::string& folder) {
    std::vector<std::string> paths;
    std::error_code error;
    fs::recursive_directory_iterator entry(folder, error);
    for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error))
        if (engine::FileUtils::getInstance()->isRegularFile(entry->path()))
            paths.push_back(entry->path());
    return paths;
}
