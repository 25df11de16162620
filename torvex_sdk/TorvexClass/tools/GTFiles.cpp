/*
 * Writes and reads whole files through standard streams. Binary mode leaves line ends
 * untranslated, so carriage returns remain in the text read.
 */
#include "torvex_sdk/TorvexClass/tools/GTFiles.h"

#include <fstream>

int write_string_to_file_append(const std::string& path, const std::string& text) {
    std::ofstream(path, std::ios::binary) << text << '\n';
    return 0;
}

std::string readFileWithPath(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string text;
    for (std::string line; std::getline(file, line);)
        text += line;
    return text;
}
