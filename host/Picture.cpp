#include "host/Picture.h"

#include <cstdio>

#include "offscreen/Pixels.h"

bool savePicture(const std::string& file, int width, int height) {
    const bool saved = offscreen::savePng(file, width, height);
    std::fprintf(stderr, saved ? "Picture: %s\n" : "Picture: cannot write %s\n", file.c_str());
    return saved;
}
