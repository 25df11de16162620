/*
 * Turns PNG, JPEG and WebP data into 8-bit RGB or RGBA pixels, and writes such pixels back to
 * files. Loading from a file or from memory meets in decode(), which picks a decoder by the first
 * bytes. The decoder reads the header, has allocate() check and record the size, and only then
 * unpacks into pixels_; RGBA results are premultiplied afterwards. Failing steps leave a reason in
 * fault_, which initWithImageFile() logs. readSize() takes the same path but ends it at
 * allocate().
 */
#include "engine/texture/Image.h"

#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>
#include <webp/encode.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string_view>

#include <jerror.h>

#include "engine/base/LogOnce.h"
#include "engine/base/RefPtr.h"
#include "engine/files/FailedFiles.h"
#include "engine/files/FileUtils.h"

namespace engine {

namespace {

int bytesPerPixel(Image::Format format) {
    return format == Image::Format::RGBA8888 ? 4 : 3;
}

// The length is compared first, so data shorter than `magic` is no match and is not read past its
// end.
bool startsWith(const uint8_t* bytes, size_t length, std::string_view magic) {
    return length >= magic.size() && std::memcmp(bytes, magic.data(), magic.size()) == 0;
}

// `manager` must stay the first member, because onJpegError() casts the library's pointer to it
// into a pointer to the whole struct.
struct JpegErrors {
    jpeg_error_mgr manager;
    std::jmp_buf failed;
};

// The library does not expect error_exit to return, and its default ends the process. This jumps
// back to the setjmp of the running encoder or decoder instead.
void onJpegError(j_common_ptr info) {
    std::longjmp(reinterpret_cast<JpegErrors*>(info->err)->failed, 1);
}

// The library only warns about a truncated file and fills the rest with grey. Treat that as an error.
void onJpegMessage(j_common_ptr info, int level) {
    // Warnings have a negative level. Others than this one are ignored, so a slightly damaged
    // picture is still shown.
    if (level < 0 && info->err->msg_code == JWRN_JPEG_EOF)
        onJpegError(info);
}

// A progressive JPEG refines the whole picture with each scan. Usual ones have ten, and a scan that changes
// nothing takes only some bytes.
constexpr int mostJpegScans = 20;

// Arithmetic coding, which hardly any program writes, takes ten times as long for each byte.
constexpr size_t mostArithmeticBytes = 256 << 10;

bool hasTooManyScans(const jpeg_decompress_struct& jpeg) {
    return jpeg.input_scan_number > mostJpegScans;
}

// jpeg_start_decompress() reads all scans of a multi-scan file before it returns and calls this on
// the way, so the limit takes effect before any row is output.
void onJpegProgress(j_common_ptr info) {
    if (hasTooManyScans(*reinterpret_cast<j_decompress_ptr>(info)))
        onJpegError(info);
}

// Returns the PNG file with only those chunks that its pixels depend on. The library would unpack the others,
// such as texts, and each can be a thousand times as large in memory.
std::vector<uint8_t> withoutExtras(const uint8_t* bytes, size_t length) {
    // Each chunk has a frame of 12 bytes around its data: 4 for the size, 4 for the name and 4 for
    // the checksum.
    constexpr size_t signatureSize = 8, nameSize = 4, frameSize = 12;
    constexpr std::string_view optional[] = {"tRNS", "gAMA", "sRGB"};
    std::vector<uint8_t> kept(bytes, bytes + std::min(length, signatureSize));
    for (size_t begin = signatureSize, end = 0; begin < length; begin = end) {
        // A rest that is too short for a frame is copied as it is, for the library to judge.
        end = length;
        bool isKept = true;
        if (length - begin >= frameSize) {
            const uint8_t* const size = bytes + begin;
            // The size is stored with the highest byte first: 0, 0, 1, 2 means 258.
            const size_t dataSize =
                size_t(size[0]) << 24 | size_t(size[1]) << 16 | size_t(size[2]) << 8 | size[3];
            // A chunk at 8 with 13 bytes of data ends at 8 + 12 + 13 = 33. A size that points
            // beyond the file is cut at its end, so the copy below stays within `bytes`.
            end = begin + frameSize + std::min(length - begin - frameSize, dataSize);
            const std::string_view name(reinterpret_cast<const char*>(size) + 4, nameSize);
            // PNG marks the chunks that a decoder must understand by a capital first letter.
            const bool isRequired = name[0] >= 'A' && name[0] <= 'Z';
            isKept =
                isRequired || std::find(std::begin(optional), std::end(optional), name) != std::end(optional);
        }
        if (isKept)
            kept.insert(kept.end(), bytes + begin, bytes + end);
    }
    return kept;
}

// The encoders return an empty vector if the library rejects the image.

std::vector<uint8_t> encodePng(const uint8_t* pixels, int width, int height, bool alpha) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(width);
    png.height = static_cast<png_uint_32>(height);
    png.format = alpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    // This is an upper bound for the encoded size, so one call is enough; the vector is cut to the
    // real length afterwards.
    std::vector<uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(png));
    png_alloc_size_t length = file.size();
    if (!png_image_write_to_memory(&png, file.data(), &length, 0, pixels, 0, nullptr))
        length = 0;
    file.resize(length);
    return file;
}

std::vector<uint8_t> encodeWebp(const uint8_t* pixels, int width, int height, bool alpha,
                                std::optional<float> quality) {
    uint8_t* memory = nullptr;
    size_t length = 0;
    if (quality) {
        const auto encode = alpha ? WebPEncodeRGBA : WebPEncodeRGB;
        length = encode(pixels, width, height, width * (alpha ? 4 : 3), *quality, &memory);
    } else {
        const auto encode = alpha ? WebPEncodeLosslessRGBA : WebPEncodeLosslessRGB;
        length = encode(pixels, width, height, width * (alpha ? 4 : 3), &memory);
    }
    // If the encoder fails, the length is still 0 and the result is empty.
    const std::vector<uint8_t> file(memory, memory + length);
    WebPFree(memory);
    return file;
}

// Returns false after an error. No local variable may own memory, because a longjmp runs no destructors.
bool compressJpeg(jpeg_compress_struct* jpeg, const uint8_t* pixels, int width, int height, bool alpha,
                  unsigned char** memory, unsigned long* length) {
    constexpr int quality = 90;
    // Set before jpeg_create_compress(), which can fail too. The struct and the buffer's pointer
    // and length belong to the caller, so they keep their values after the jump, which locals
    // changed since setjmp need not do.
    if (setjmp(reinterpret_cast<JpegErrors*>(jpeg->err)->failed))
        return false;
    jpeg_create_compress(jpeg);
    jpeg_mem_dest(jpeg, memory, length);
    jpeg->image_width = static_cast<JDIMENSION>(width);
    jpeg->image_height = static_cast<JDIMENSION>(height);
    jpeg->input_components = alpha ? 4 : 3;
    // JPEG has no transparency, so the library is told to skip the fourth byte of each pixel.
    jpeg->in_color_space = alpha ? JCS_EXT_RGBX : JCS_RGB;
    // The defaults depend on the input colour space, which must be set before, and they would
    // overwrite a quality set earlier.
    jpeg_set_defaults(jpeg);
    jpeg_set_quality(jpeg, quality, TRUE);
    jpeg_start_compress(jpeg, TRUE);
    const size_t rowBytes = size_t(width) * size_t(jpeg->input_components);
    while (jpeg->next_scanline < jpeg->image_height) {
        auto* row = const_cast<uint8_t*>(pixels + jpeg->next_scanline * rowBytes);
        jpeg_write_scanlines(jpeg, &row, 1);
    }
    jpeg_finish_compress(jpeg);
    return true;
}

std::vector<uint8_t> encodeJpeg(const uint8_t* pixels, int width, int height, bool alpha) {
    // Zeroed, so that jpeg_destroy_compress() has nothing to release if even the creation failed.
    jpeg_compress_struct jpeg{};
    JpegErrors errors;
    jpeg.err = jpeg_std_error(&errors.manager);
    errors.manager.error_exit = onJpegError;
    unsigned char* memory = nullptr;
    unsigned long length = 0;
    std::vector<uint8_t> file;
    if (compressJpeg(&jpeg, pixels, width, height, alpha, &memory, &length)) {
        file.assign(memory, memory + length);
        // After an error `memory` may point to a buffer that the library has already replaced.
        std::free(memory);
    }
    jpeg_destroy_compress(&jpeg);
    return file;
}

}  // namespace

bool Image::initWithImageFile(const std::string& path) {
    clear();
    std::vector<uint8_t> bytes;
    // Only files that could not be decoded are remembered. One that could not be read may be tried
    // again.
    if (FailedFiles::contains(path) ||
        FileUtils::getInstance()->getContents(path, &bytes) != FileUtils::Status::OK)
        return false;
    if (!initWithImageData(bytes.data(), bytes.size())) {
        FailedFiles::add(path);
        logOnce("Image: %s cannot be decoded: %s", path.c_str(), fault_.c_str());
        return false;
    }
    // Set only now, because initWithImageData() clears both members.
    path_ = path;
    fromFile_ = true;
    return true;
}

bool Image::initWithImageData(const uint8_t* bytes, size_t length) {
    clear();
    if (!decode(bytes, length)) {
        // A decoder can fail after allocate(), which leaves a size and half-filled pixels behind.
        clear();
        return false;
    }
    if (format_ == Format::RGBA8888)
        premultiply();
    return true;
}

Size Image::readSize(const uint8_t* bytes, size_t length) {
    const RefPtr<Image> image = adopt(new Image());
    image->wantsOnlySize_ = true;
    // The result is ignored: with wantsOnlySize_ it is false even for a good file. The size stays
    // 0 by 0 if the data is rejected before or by the limits in allocate().
    image->decode(bytes, length);
    return {float(image->width_), float(image->height_)};
}

// `pixels` must hold width * height * 4 bytes without gaps between rows, and must not point into
// this image, whose memory is released first. The colours are stored as they come; `premultiplied`
// only records their state.
bool Image::initWithRawData(const uint8_t* pixels, int width, int height, bool premultiplied,
                            const std::string& path) {
    clear();
    if (!pixels || !allocate(width, height, Format::RGBA8888))
        return false;
    std::memcpy(pixels_.data(), pixels, pixels_.size());
    premultiplied_ = premultiplied;
    path_ = path;
    return true;
}

Rect Image::getVisibleRect() const {
    if (format_ != Format::RGBA8888)
        return {0, 0, float(width_), float(height_)};
    // The bounds start inside out, so the first visible pixel sets them all. Pixels visible in
    // columns 3 to 5 give left 3 and right 6, a width of 3. As right is at least 1 after any hit,
    // 0 means that nothing is visible.
    int left = width_, right = 0, top = height_, bottom = 0;
    for (int y = 0; y < height_; ++y) {
        for (int x = 0; x < width_; ++x) {
            if (pixels_[(size_t(y) * size_t(width_) + size_t(x)) * 4 + 3] == 0)
                continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    }
    return right == 0 ? Rect() : Rect(float(left), float(top), float(right - left), float(bottom - top));
}

bool Image::saveToFile(const std::string& path, std::optional<float> webpQuality) const {
    if (pixels_.empty())
        return false;

    std::vector<uint8_t> plain = pixels_;
    if (premultiplied_) {
        // Undoes premultiply(), as the files hold plain colours: 100 at alpha 127 becomes 100 *
        // 256 / 128 = 200. Raw data may have colours above their alpha, hence the limit of 255. At
        // alpha 0 the colour cannot be recovered and is left alone.
        for (size_t i = 0; i < plain.size(); i += 4) {
            const int alpha = plain[i + 3];
            for (size_t c = i; alpha > 0 && c < i + 3; ++c)
                plain[c] = static_cast<uint8_t>(std::min(plain[c] * 256 / (alpha + 1), 255));
        }
    }

    const bool alpha = format_ == Format::RGBA8888;
    std::vector<uint8_t> file;
    // The ending is compared exactly, and anything but these two is written as PNG.
    if (path.ends_with(".webp"))
        file = encodeWebp(plain.data(), width_, height_, alpha, webpQuality);
    else if (path.ends_with(".jpg"))
        file = encodeJpeg(plain.data(), width_, height_, alpha);
    else
        file = encodePng(plain.data(), width_, height_, alpha);
    return !file.empty() && FileUtils::getInstance()->writeDataToFile(file, path);
}

bool Image::decode(const uint8_t* bytes, size_t length) {
    if (startsWith(bytes, length, "\x89PNG"))
        return decodePng(bytes, length);
    if (startsWith(bytes, length, "\xFF\xD8"))
        return decodeJpeg(bytes, length);
    // Set in advance for unknown data. "RIFF" also begins other kinds of files, so decodeWebp()
    // checks further and gives its own reason.
    fault_ = "it is no PNG, JPEG or WebP file";
    return startsWith(bytes, length, "RIFF") && decodeWebp(bytes, length);
}

bool Image::decodePng(const uint8_t* bytes, size_t length) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    // Has to live until png_image_finish_read(), which still reads from it.
    const std::vector<uint8_t> file = withoutExtras(bytes, length);
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) {
        fault_ = png.message;
        return false;
    }

    const bool alpha = png.format & PNG_FORMAT_FLAG_ALPHA;
    // Makes the library convert palettes, grey and 16-bit channels to these two layouts.
    png.format = alpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    // Treats 16-bit files that state no gamma as sRGB, where the library would otherwise assume
    // linear values.
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    const bool decoded = allocate(png.width, png.height, alpha ? Format::RGBA8888 : Format::RGB888) &&
                         png_image_finish_read(&png, nullptr, pixels_.data(), 0, nullptr);
    // If allocate() refused the size, the library reports no failure and the reason set there must
    // stay.
    if (!decoded && PNG_IMAGE_FAILED(png))
        fault_ = png.message;
    // Needed when allocate() fails, since png_image_finish_read() then never runs to release the
    // reader.
    png_image_free(&png);
    return decoded;
}

bool Image::decodeJpeg(const uint8_t* bytes, size_t length) {
    jpeg_decompress_struct jpeg{};
    JpegErrors errors;
    jpeg.err = jpeg_std_error(&errors.manager);
    errors.manager.error_exit = onJpegError;
    errors.manager.emit_message = onJpegMessage;
    jpeg_progress_mgr progress{};
    progress.progress_monitor = onJpegProgress;
    // No local variable below may own memory, because a longjmp back to here runs no destructors.
    if (setjmp(errors.failed)) {
        char message[JMSG_LENGTH_MAX];
        errors.manager.format_message(reinterpret_cast<j_common_ptr>(&jpeg), message);
        // onJpegProgress() jumps without setting an error code, so the library's message would not
        // name the cause.
        fault_ = hasTooManyScans(jpeg) ? "it has too many scans" : message;
        jpeg_destroy_decompress(&jpeg);
        return false;
    }

    jpeg_create_decompress(&jpeg);
    // Must come after jpeg_create_decompress(), which zeroes the struct except for a few members
    // such as `err`.
    jpeg.progress = &progress;
    jpeg_mem_src(&jpeg, bytes, length);
    jpeg_read_header(&jpeg, TRUE);
    const bool isForPrint = jpeg.num_components == 4;
    const bool isSlow = jpeg.arith_code && length > mostArithmeticBytes;
    if (isForPrint)
        fault_ = "its colours are CMYK, not RGB";
    if (isSlow)
        fault_ = "its arithmetic coding takes too long";
    // Set after the header is read, because that chooses a default. Grey pictures are expanded to
    // three bytes per pixel as well.
    jpeg.out_color_space = JCS_RGB;
    // The two flags are tested first, so that allocate() cannot replace their reason with its own.
    if (isForPrint || isSlow || !allocate(jpeg.image_width, jpeg.image_height, Format::RGB888)) {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = pixels_.data() + size_t(jpeg.output_scanline) * size_t(width_) * 3;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_destroy_decompress(&jpeg);
    return true;
}

bool Image::decodeWebp(const uint8_t* bytes, size_t length) {
    WebPBitstreamFeatures features;
    // Stands for the failures of the library; allocate() replaces it if the size is the problem.
    fault_ = "it is damaged or animated";
    if (WebPGetFeatures(bytes, length, &features) != VP8_STATUS_OK || features.has_animation)
        return false;
    if (!allocate(features.width, features.height, features.has_alpha ? Format::RGBA8888 : Format::RGB888))
        return false;
    const auto decode = features.has_alpha ? WebPDecodeRGBAInto : WebPDecodeRGBInto;
    return decode(bytes, length, pixels_.data(), pixels_.size(), width_ * bytesPerPixel(format_)) != nullptr;
}

// The 64-bit parameters hold the unsigned 32-bit sizes of the libraries without a change of sign.
// Both sides are checked before they are multiplied.
bool Image::allocate(int64_t width, int64_t height, Format format) {
    if (width <= 0 || height <= 0 || width > maxSide || height > maxSide || width * height > maxPixels) {
        fault_ = "it is too large";
        return false;
    }
    width_ = static_cast<int>(width);
    height_ = static_cast<int>(height);
    format_ = format;
    // The size is recorded by now, and returning false makes the decoders stop before they unpack
    // anything.
    if (wantsOnlySize_)
        return false;
    pixels_.resize(size_t(width * height) * size_t(bytesPerPixel(format)));
    return true;
}

void Image::premultiply() {
    for (size_t i = 0; i < pixels_.size(); i += 4) {
        // Adding 1 lets a shift replace the division by 255: alpha 255 gives c * 256 >> 8 = c,
        // alpha 0 gives 0, and 200 at alpha 127 gives 200 * 128 >> 8 = 100. A second run would
        // darken the colours again.
        const unsigned factor = pixels_[i + 3] + 1u;
        for (size_t c = i; c < i + 3; ++c)
            pixels_[c] = static_cast<uint8_t>(pixels_[c] * factor >> 8);
    }
    premultiplied_ = true;
}

void Image::clear() {
    // The swap gives the memory back, whereas clear() on the vector would keep its capacity.
    // fault_ is not reset here, because initWithImageFile() logs it after a failed load has been
    // cleared.
    std::vector<uint8_t>().swap(pixels_);
    width_ = height_ = 0;
    format_ = Format::RGBA8888;
    premultiplied_ = fromFile_ = false;
    path_.clear();
}

}  // namespace engine
