#include <cstdio>
#include <fstream>

#include "content/scenes/Scenes.h"

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: build_scenes FOLDER\n", stderr);
        return 2;
    }
    for (const auto& screen : {content::startScreen}) {
        for (const auto& [name, scene] : screen()) {
            const std::string path = std::string(arguments[1]) + "/" + name + ".lumora";
            if (!(std::ofstream(path, std::ios::binary) << scene.bytes() << std::flush)) {
                std::fprintf(stderr, "%s cannot be written\n", path.c_str());
                return 1;
            }
        }
    }
    return 0;
}
