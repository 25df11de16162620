// Renders the pictures of one list, and either packs them into a sprite sheet or writes them as loose files.

#include <cstdio>
// jpeglib.h needs the declarations of <cstdio>.
#include <jpeglib.h>

#include <filesystem>
#include <set>

#include "content/Drawings.h"
#include "content/Rasterizer.h"
#include "content/SheetPacker.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/texture/Image.h"

namespace {

using namespace content;

constexpr int jpegQuality = 90;

/// Renders each line "NAME WIDTH DRAWING LOOK..." of the list into `folder`, and returns the files' paths.
Words renderList(const std::string& list, Drawings* drawings, const std::string& folder) {
    // Jobs are collected first and rendered together after the loop, so a mistake in the list
    // stops the run before a picture is drawn.
    std::vector<RasterJob> jobs;
    std::set<std::string> names;
    Words paths;
    for (const Statement& statement : readStatements(list)) {
        at(statement.place, [&] {
            for (const Words& words : expandPatterns(statement.words, 0)) {
                if (words.size() < 3)
                    throw Error("a name, a width and a drawing are expected");
                // The name is also the file name in the folder, so a second picture of that name
                // would overwrite the first.
                if (!names.insert(words[0]).second)
                    throw Error(words[0] + " is listed twice");
                // Whatever follows the drawing is its look. A line of exactly three words gives an
                // empty one.
                const Words look(words.begin() + 3, words.end());
                paths.push_back(folder + "/" + words[0]);
                jobs.push_back({drawings->toPlainSvg(words[2], drawings->get(words[2]), look),
                                int(toNumber(words[1])), paths.back()});
            }
        });
    }
    rasterize(jobs);
    return paths;
}

/// Whatever is transparent in the picture becomes black.
void convertToJpeg(const std::string& from, const std::string& to) {
    const engine::RefPtr<engine::Image> image = engine::adopt(new engine::Image());
    if (!image->initWithImageFile(from))
        throw Error(from + " cannot be read");
    const bool hasAlpha = image->getFormat() == engine::Image::Format::RGBA8888;

    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    // The error handler must be in place before jpeg_create_compress, which can already report
    // errors.
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // As the buffer is null, the library allocates one. It sets the pointer and the size for good
    // in jpeg_finish_compress, and leaves freeing the memory to the caller.
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = image->getWidth();
    jpeg.image_height = image->getHeight();
    // A picture with alpha has four bytes per pixel, and RGBX makes the library skip the fourth.
    // Nothing is blended here: the colour bytes go in as the image holds them.
    jpeg.input_components = hasAlpha ? 4 : 3;
    jpeg.in_color_space = hasAlpha ? JCS_EXT_RGBX : JCS_RGB;
    // The defaults depend on the colour space, so that is set before. They also reset the quality,
    // so that is set after.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, jpegQuality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    const size_t rowLength = size_t(jpeg.image_width) * jpeg.input_components;
    // jpeg_write_scanlines advances next_scanline, which ends the loop. The library takes rows
    // that are not const, hence the cast, but just reads them.
    while (jpeg.next_scanline < jpeg.image_height) {
        auto* row = const_cast<uint8_t*>(image->getData() + jpeg.next_scanline * rowLength);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    // The bytes are copied before the buffer is freed.
    const std::string file(bytes, bytes + size);
    std::free(bytes);
    writeFile(to, file);
}

// Names that end in ".jpg" are converted, and other files are copied unchanged under their last
// path component.
void writeLoose(const Words& pictures, const std::string& folder) {
    for (const std::string& picture : pictures) {
        const std::string path = folder + "/" + std::string(engine::lastPathComponent(picture));
        if (path.ends_with(".jpg"))
            convertToJpeg(picture, path);
        else
            writeFile(path, readFile(picture));
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 5) {
        std::fputs("usage: build_pictures CONTENT_FOLDER LIST WORK_FOLDER PAGE|FOLDER\n", stderr);
        return 2;
    }
    // The last argument selects the kind of output: a folder that exists already gets loose files,
    // and any other path is taken as the page of a sheet. A folder for loose files must therefore
    // be created before the run.
    const std::string list = arguments[2], work = arguments[3], result = arguments[4];
    try {
        std::filesystem::create_directories(work);
        Drawings drawings(arguments[1]);
        const Words pictures = renderList(list, &drawings, work);
        if (std::filesystem::is_directory(result))
            writeLoose(pictures, result);
        else if (!packSheet(pictures, result))
            return 1;
        // This is reached only after the pictures are written, so a failed run does not update the
        // dependencies.
        drawings.writeDependencies(work + ".d", work + ".d");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
