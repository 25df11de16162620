#include "engine/label/SystemFonts.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <system_error>

namespace engine {

namespace {

// Normalizes a family name, so that "DejaVu Sans", "DejaVuSans-Regular" and "dejavu-sans" all match.
std::string plainName(std::string_view name) {
    std::string plain;
    for (const char c : name) {
        if (std::isalnum(static_cast<unsigned char>(c)))
            plain += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
    constexpr std::string_view regular = "regular";
    if (plain.size() > regular.size() && plain.ends_with(regular))
        plain.resize(plain.size() - regular.size());
    return plain;
}

std::string familyOf(const std::string& file) {
    return plainName(std::filesystem::path(file).stem().string());
}

// Ranks a font: 0 for a common body-text font, and higher the more specialized its style is.
int specialness(const std::string& file) {
    static constexpr std::string_view usual[] = {"notosans", "roboto", "dejavusans", "liberationsans"};
    static constexpr std::string_view special[] = {"bold",   "italic", "oblique", "condensed", "light",
                                                   "serif",  "mono",   "math",    "symbol",    "thin",
                                                   "medium", "black",  "emoji"};
    const std::string family = familyOf(file);
    if (std::find(std::begin(usual), std::end(usual), family) != std::end(usual))
        return 0;
    return 1 + static_cast<int>(std::count_if(std::begin(special), std::end(special), [&](auto word) {
               return family.find(word) != std::string::npos;
           }));
}

}  // namespace

SystemFonts::SystemFonts(const std::vector<std::string>& folders) {
    namespace fs = std::filesystem;
    for (const std::string& folder : folders) {
        std::error_code error;
        fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
        for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
            const std::string ending = entry->path().extension().string();
            if (ending == ".ttf" || ending == ".otf" || ending == ".ttc")
                files_.push_back(entry->path().string());
        }
    }
    std::sort(files_.begin(), files_.end());
    std::stable_sort(files_.begin(), files_.end(), [](const std::string& a, const std::string& b) {
        return specialness(a) < specialness(b);
    });
}

std::string SystemFonts::findFile(std::string_view family) const {
    const std::string wanted = plainName(family);
    for (const std::string& file : files_) {
        if (familyOf(file) == wanted)
            return file;
    }
    return files_.empty() ? std::string() : files_.front();
}

}  // namespace engine
