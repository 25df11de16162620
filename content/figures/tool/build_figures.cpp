/*
 * Builds the figures of one script from the command line. The exit status is 2 for a wrong call
 * and 1 for an error, which is printed after the script's name.
 */
#include <cstdio>

#include "content/figures/tool/FigureScript.h"

int main(int count, char** arguments) {
    if (count != 5) {
        std::fputs("usage: build_figures CONTENT_FOLDER SCRIPT WORK_FOLDER ASSETS_FOLDER\n", stderr);
        return 2;
    }
    const std::string content = arguments[1], work = arguments[3];
    try {
        content::Drawings drawings(content);
        content::buildFigures(arguments[2], content + "/figures/motions.txt", &drawings, work, arguments[4]);
        // Reached only after a successful build.
        drawings.writeDependencies(work + ".d", work + ".d");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", arguments[2], error.what());
        return 1;
    }
    return 0;
}
