// Decodes damaged image files. The input selects one of three valid files and describes changes to it,
// because the fuzzer could not get past the decoding libraries' checks if it started from nothing.

#include <cstdio>
#include <cstdlib>
#include <vector>

#include <jpeglib.h>
#include <png.h>
#include <webp/encode.h>
#include <zlib.h>

#include "engine/texture/Image.h"

using namespace engine;
using Bytes = std::vector<uint8_t>;

namespace {

constexpr int side = 9;
const Bytes pixels(side* side * 4, 90);

Bytes makePng() {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png.height = side;
    png.format = PNG_FORMAT_RGBA;
    Bytes file(PNG_IMAGE_PNG_SIZE_MAX(png));
    png_alloc_size_t size = file.size();
    png_image_write_to_memory(&png, file.data(), &size, 0, pixels.data(), 0, nullptr);
    file.resize(size);
    return file;
}

Bytes makeWebp() {
    uint8_t* memory = nullptr;
    const size_t size = WebPEncodeRGBA(pixels.data(), side, side, side * 4, 50, &memory);
    Bytes file(memory, memory + size);
    WebPFree(memory);
    return file;
}

Bytes makeJpeg() {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* memory = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &memory, &size);
    jpeg.image_width = jpeg.image_height = side;
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    Bytes row(side * 3, 90);
    JSAMPROW rows[] = {row.data()};
    while (jpeg.next_scanline < jpeg.image_height)
        jpeg_write_scanlines(&jpeg, rows, 1);
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    Bytes file(memory, memory + size);
    std::free(memory);
    return file;
}

// Recomputes the chunk checksums. Otherwise the decoder would stop at the first changed chunk.
void repairPngChecksums(Bytes* file) {
    for (size_t chunk = 8; chunk + 12 <= file->size();) {
        const uint8_t* head = file->data() + chunk;
        const size_t length = size_t(head[0]) << 24 | size_t(head[1]) << 16 | size_t(head[2]) << 8 | head[3];
        if (length > file->size() - chunk - 12)
            return;
        const uLong checksum = crc32(0, head + 4, uInt(length + 4));
        chunk += length + 12;
        for (size_t i = 0; i < 4; ++i)
            (*file)[chunk - 4 + i] = uint8_t(checksum >> (24 - 8 * i));
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    static const Bytes files[] = {makePng(), makeWebp(), makeJpeg()};
    if (length == 0)
        return 0;
    Bytes file = files[bytes[0] % 3];
    // The remaining bytes are (position, value) pairs. An unpaired last byte truncates the file.
    for (size_t i = 1; i + 1 < length; i += 2)
        file[bytes[i] * file.size() / 256] = bytes[i + 1];
    if (length % 2 == 0)
        file.resize(bytes[length - 1] * file.size() / 256);
    if (bytes[0] % 3 == 0)
        repairPngChecksums(&file);

    Image image;
    if (image.initWithImageData(file.data(), file.size()) != (image.getDataLength() > 0))
        std::abort();
    return 0;
}
