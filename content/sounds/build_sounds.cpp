// Records the sounds of some scripts. A script may use the instruments and phrases of those before it.

#include <cstdio>

#include "content/sounds/SoundScript.h"

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("usage: build_sounds FOLDER SCRIPT...\n", stderr);
        return 2;
    }
    try {
        content::SoundScript script;
        for (int i = 2; i < count; i++)
            script.run(arguments[i], arguments[1]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
