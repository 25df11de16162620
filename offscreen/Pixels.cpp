/*
 * Reads the current frame buffer and turns its rows over, because GL delivers the lowest row
 * first.
 */
#include "offscreen/Pixels.h"

#include <GLES2/gl2.h>
#include <png.h>

namespace offscreen {

std::vector<uint8_t> readPixels(int width, int height) {
    const size_t rowBytes = size_t(width) * 4;
    std::vector<uint8_t> lowestFirst(rowBytes * size_t(height));
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, lowestFirst.data());

    std::vector<uint8_t> pixels;
    pixels.reserve(lowestFirst.size());
    // With 2 rows of 8 bytes, this copies bytes 8 to 15 and then 0 to 7.
    for (size_t end = lowestFirst.size(); end > 0; end -= rowBytes)
        pixels.insert(pixels.end(), &lowestFirst[end - rowBytes], &lowestFirst[end - rowBytes] + rowBytes);
    return pixels;
}

bool savePng(const std::string& path, int width, int height) {
    std::vector<uint8_t> pixels = readPixels(width, height);
    // Alpha is the fourth byte of a pixel, hence 3, 7, 11 and so on.
    for (size_t alpha = 3; alpha < pixels.size(); alpha += 4)
        pixels[alpha] = 255;

    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    // A row stride of 0 means tightly packed rows.
    return png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr) != 0;
}

}  // namespace offscreen
