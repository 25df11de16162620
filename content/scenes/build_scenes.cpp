#include <cstdio>
#include <fstream>
#include <set>

#include "content/scenes/Scenes.h"

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: build_scenes FOLDER\n", stderr);
        return 2;
    }
    std::set<std::string> names;
    for (const auto& source : content::SceneSource::all()) {
        for (const auto& [name, scene] : source()) {
            if (!names.insert(name).second) {
                std::fprintf(stderr, "There are two scenes called %s\n", name.c_str());
                return 1;
            }
            const std::string path = std::string(arguments[1]) + "/" + name + ".lumora";
            if (!(std::ofstream(path, std::ios::binary) << scene.bytes() << std::flush)) {
                std::fprintf(stderr, "%s cannot be written\n", path.c_str());
                return 1;
            }
        }
    }
    return 0;
}
