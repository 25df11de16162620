#include <cstdio>

#include "content/FontBaker.h"

namespace {

using content::BitmapFontStyle;
using engine::Color4B;

constexpr Color4B white{255, 255, 255, 255};
constexpr Color4B plum{74, 21, 110, 255};

/// Returns the characters needed for Western European languages.
std::string letters() {
    return BitmapFontStyle().characters +
           "ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÑÒÓÔÕÖØÙÚÛÜÝßàáâãäåæçèéêëìíîïñòóôõöøùúûüýÿŒœ¡¿«»…×";
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::fputs("usage: build_fonts FOLDER TITLE_FONT TEXT_FONT\n", stderr);
        return 2;
    }
    const std::string title = arguments[2], text = arguments[3];
    const struct {
        const char* name;
        BitmapFontStyle style;
    } fonts[] = {
        {"fnt_title", {title, 72, white, plum, 6, letters()}},     // Buttons and headings.
        {"fnt_text", {text, 48, white, plum, 5, letters()}},       // Text longer than a few words.
        {"fnt_note", {text, 48, plum, plum, 0, letters()}},        // Plain text on a light panel.
        {"fnt_commen", {title, 56, white, plum, 5}},               // Scores on the board.
        {"fnt_bian", {title, 150, white, plum, 15, "0123456789"}}  // Level numbers on the map.
    };
    for (const auto& [name, style] : fonts) {
        const std::string path = std::string(arguments[1]) + "/" + name + ".fnt";
        if (!content::bakeBitmapFont(style, path)) {
            std::fprintf(stderr, "%s cannot be made\n", path.c_str());
            return 1;
        }
    }
    return 0;
}
