/*
 * Bakes the game's bitmap fonts from two typefaces into a folder. A table pairs each file name
 * with a style, and main() bakes the entries in turn until one fails.
 */
#include <cstdio>

#include "content/FontBaker.h"
#include "content/fonts/Lettering.h"

namespace {

using content::BitmapFontStyle;
using content::Lettering;
using content::plum;
using content::white;

/// Returns the characters of the languages that both typefaces serve.
std::string letters() {
    // Extends the default characters of BitmapFontStyle, so a change to those reaches these fonts
    // too.
    return BitmapFontStyle().characters +
           "ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÑÒÓÔÕÖØÙÚÛÜÝßàáâãäåæçèéêëìíîïñòóôõöøùúûüýÿŒœŸ¡¿«»…’×\u00A0"
           "ĄąĆćĘęŁłŃńŚśŹźŻżŐőŰűĞğİıŞşĂăȘșȚț";
}

BitmapFontStyle styleOf(const Lettering& font, const std::string& typeface) {
    // The values are matched by position, so their order must follow the fields of
    // BitmapFontStyle.
    return {typeface, font.size, font.color, font.outlineColor, font.outlineSize, letters()};
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::fputs("usage: build_fonts FOLDER TITLE_FONT TEXT_FONT\n", stderr);
        return 2;
    }
    const std::string title = arguments[2], text = arguments[3];
    // An entry without characters keeps the default ones, and the last has digits only.
    const std::pair<std::string, BitmapFontStyle> fonts[] = {
        {content::titleFont.file, styleOf(content::titleFont, title)},
        {content::textFont.file, styleOf(content::textFont, text)},
        {content::noteFont.file, styleOf(content::noteFont, text)},
        {"fnt_commen.fnt", {title, 56, white, plum, 5}},               // Scores on the board.
        {"fnt_bian.fnt", {title, 150, white, plum, 15, "0123456789"}}  // Level numbers on the map.
    };
    // Fonts baked before a failure stay in the folder.
    for (const auto& [name, style] : fonts) {
        const std::string path = std::string(arguments[1]) + "/" + name;
        if (!content::bakeBitmapFont(style, path)) {
            std::fprintf(stderr, "%s cannot be made\n", path.c_str());
            return 1;
        }
    }
    return 0;
}
