/*
 * Writes the scenes of the registered sources into the given folder, each as NAME.lumora. It
 * returns 2 for wrong usage, and 1 at the first conflict or failed write, which leaves the files
 * written before in place.
 */
#include <cstdio>
#include <fstream>

#include "content/scenes/Scenes.h"
#include "content/texts/Languages.h"

namespace {

/// Returns the codes of the languages that the device's fonts serve.
std::vector<std::string> languagesWithoutLettering() {
    std::vector<std::string> all;
    for (const content::Language& language : content::languages()) {
        if (!language.hasLettering)
            all.insert(all.end(), language.codes.begin(), language.codes.end());
    }
    return all;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: build_scenes FOLDER\n", stderr);
        return 2;
    }
    std::map<std::string, std::string> files;
    for (const auto& source : content::SceneSource::all()) {
        for (auto& [name, scene] : source()) {
            // Several sources may bring the same button.
            const std::string bytes = scene.optionalLanguages(languagesWithoutLettering()).bytes();
            // try_emplace keeps the first bytes stored under a name and returns that entry, so a
            // repeated scene is compared with the first one.
            if (files.try_emplace(name, bytes).first->second != bytes) {
                std::fprintf(stderr, "There are two different scenes called %s\n", name.c_str());
                return 1;
            }
            const std::string path = std::string(arguments[1]) + "/" + name + ".lumora";
            // Without the flush, an error could stay unnoticed in the buffer until the stream is
            // destroyed.
            if (!(std::ofstream(path, std::ios::binary) << bytes << std::flush)) {
                std::fprintf(stderr, "%s cannot be written\n", path.c_str());
                return 1;
            }
        }
    }
    return 0;
}
