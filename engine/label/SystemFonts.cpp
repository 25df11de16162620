/*
 * Finds installed font files by name or by the characters that a text needs. The constructor walks
 * the folders, ranks each font file by its name alone and sorts the list. Searches then take the
 * first match, so the sorted order decides which font wins. Names are compared in the form that
 * plainName() makes. A file is opened only when a search by characters reaches it, and its
 * character set is then kept in the list.
 */
#include "engine/label/SystemFonts.h"

#include <hb.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <system_error>
#include <tuple>

#include "engine/label/Typeface.h"

namespace engine {

namespace {

constexpr std::string_view bold = "bold";

// Normalizes a font's name, so that "DejaVu Sans", "DejaVuSans-Regular" and "dejavu-sans" all match.
std::string plainName(std::string_view name) {
    std::string plain;
    for (const char c : name) {
        if (std::isalnum(static_cast<unsigned char>(c)))
            plain += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
    constexpr std::string_view regular = "regular";
    // The size check keeps a font that is called just "Regular" from ending up with an empty name.
    if (plain.size() > regular.size() && plain.ends_with(regular))
        plain.resize(plain.size() - regular.size());
    return plain;
}

std::string familyOf(const std::string& file) {
    return plainName(std::filesystem::path(file).stem().string());
}

// Ranks a font: the common body-text fonts come first, then their sisters for other scripts ("Noto Sans
// Thai"), and then the others, the more specialized their style is the later.
int specialness(const std::string& file) {
    static constexpr std::string_view usual[] = {"notosans", "roboto", "dejavusans", "liberationsans"};
    static constexpr std::string_view special[] = {"bold",   "italic", "oblique", "condensed", "light",
                                                   "serif",  "mono",   "math",    "symbol",    "thin",
                                                   "medium", "black",  "emoji"};
    const std::string family = familyOf(file);
    const auto sister = std::find_if(std::begin(usual), std::end(usual),
                                     [&](std::string_view name) { return family.starts_with(name); });
    const int mostUsual = std::size(usual);
    // A plain family gets its place in the list, 0 to 3, so "Roboto-Regular.ttf" ranks 1.
    if (sister != std::end(usual) && family == *sister)
        return static_cast<int>(sister - std::begin(usual));
    const auto words = std::count_if(std::begin(special), std::end(special), [&](std::string_view word) {
        return family.find(word) != std::string::npos;
    });
    // This is at least 4, behind the plain families: "NotoSansThai-Regular.ttf" gets 4 + 0 + 0 =
    // 4, "NotoSans-Bold.ttf" 4 + 0 + 1 = 5 and "NotoSerif-Regular.ttf" 4 + 1 + 1 = 6.
    return mostUsual + (sister != std::end(usual) ? 0 : 1) + static_cast<int>(words);
}

bool isScalable(hb_face_t* face) {
    constexpr hb_tag_t outlines[] = {HB_TAG('g', 'l', 'y', 'f'), HB_TAG('C', 'F', 'F', ' '),
                                     HB_TAG('C', 'F', 'F', '2')};
    return std::any_of(std::begin(outlines), std::end(outlines), [&](hb_tag_t tag) {
        // HarfBuzz returns an empty blob for a table that the font lacks, so the length tells
        // whether it is there.
        const std::unique_ptr<hb_blob_t, Releaser<hb_blob_destroy>> table(hb_face_reference_table(face, tag));
        return hb_blob_get_length(table.get()) > 0;
    });
}

// Returns the characters that the file's font has, or none if it is not a scalable font.
std::shared_ptr<hb_set_t> readCharacters(const std::string& path) {
    // Stays empty, but not null, for an unusable file, so that hasAll() does not open it again.
    std::shared_ptr<hb_set_t> characters(hb_set_create(), hb_set_destroy);
    const std::shared_ptr<FontFile> file = openFontFile(path);
    if (file && isScalable(file->content.get()))
        hb_face_collect_unicodes(file->content.get(), characters.get());
    return characters;
}

}  // namespace

SystemFonts::SystemFonts(const std::vector<std::string>& folders) {
    namespace fs = std::filesystem;
    for (const std::string& folder : folders) {
        std::error_code error;
        // With an error code instead of exceptions, a missing folder or a failed step ends the
        // loop for this folder alone.
        fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
        for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
            const std::string ending = entry->path().extension().string();
            if (ending == ".ttf" || ending == ".otf" || ending == ".ttc")
                files_.push_back({specialness(entry->path().string()), entry->path().string(), nullptr});
        }
    }
    // Directory order is unspecified, so the path settles ties between equal ranks.
    std::sort(files_.begin(), files_.end(), [](const File& a, const File& b) {
        return std::tie(a.rank, a.path) < std::tie(b.rank, b.path);
    });
}

bool SystemFonts::isBold(std::string_view name) {
    return familyOf(std::string(name)).ends_with(bold);
}

std::string SystemFonts::findFile(std::string_view name) const {
    if (files_.empty())
        return "";
    const std::string wanted = plainName(name);
    const File* found = findNamed(wanted);
    if (!found && isBold(name)) {
        // Cuts "notosansbold" to "notosans". If that is missing too, the default family's bold
        // face is next.
        found = findNamed(std::string_view(wanted).substr(0, wanted.size() - bold.size()));
        if (!found)
            found = findNamed(familyOf(files_.front().path).append(bold));
    }
    return found ? found->path : files_.front().path;
}

std::string SystemFonts::findFileWith(std::u32string_view characters, bool isBold) const {
    for (const File& file : files_) {
        if (!hasAll(file, characters))
            continue;
        // Bold faces often have fewer characters.
        const File* const boldFace = isBold ? findNamed(familyOf(file.path).append(bold)) : nullptr;
        // The bold face must pass the same test, or the text would lose characters that the
        // regular file has.
        return boldFace && hasAll(*boldFace, characters) ? boldFace->path : file.path;
    }
    return "";
}

void SystemFonts::remove(const std::string& path) {
    // Keeps the order of the rest, so if the default font goes, the next in rank takes its place.
    std::erase_if(files_, [&](const File& file) { return file.path == path; });
}

bool SystemFonts::hasAll(const File& file, std::u32string_view characters) {
    // `characters` is mutable, so even the const searches fill it in.
    if (!file.characters)
        file.characters = readCharacters(file.path);
    return std::all_of(characters.begin(), characters.end(),
                       [&](char32_t c) { return hb_set_has(file.characters.get(), c); });
}

const SystemFonts::File* SystemFonts::findNamed(std::string_view plainName) const {
    const auto found = std::find_if(files_.begin(), files_.end(),
                                    [&](const File& file) { return familyOf(file.path) == plainName; });
    // Points into `files_`, so it is valid only until remove() changes the list.
    return found == files_.end() ? nullptr : &*found;
}

}  // namespace engine
