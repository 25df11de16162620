/*
 * Feeds the image decoder with small PNG, JPEG and WebP files, and checks pixels, sizes, refusals,
 * log lines and memory use. The helpers build intact files in memory with the usual libraries, and
 * the tests then cut, flip, pad or patch them at known offsets. Two rules run through the tests: a
 * refused picture leaves no pixel data behind, and absurd dimensions or packed extras must not
 * cost memory. The expected numbers derive from the constants and colours used in the helpers.
 */
#include "engine/texture/Image.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <jpeglib.h>
#include <sys/resource.h>
#include <webp/encode.h>
#include <zlib.h>

#include <cstring>
#include <random>

#include "engine/files/FileUtils.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

using Bytes = std::vector<uint8_t>;

// Small, so that the tests which try each length and each byte of a file stay quick.
constexpr int width = 24;
constexpr int height = 16;

Bytes pngFile() {
    // Must live until the file has been read, since the bare name "a.png" is looked up in this
    // folder.
    const TestAssets folder;
    folder.paint("a.png", width, height, [](int x, int y) {
        return Color4B{200, uint8_t(x), uint8_t(y), 128};
    });
    return FileUtils::getInstance()->getDataFromFile("a.png");
}

enum class JpegKind { Plain, ForPrint, Progressive, Arithmetic };

/// Returns a JPEG file with three colours or, for print, four.
Bytes jpegFile(JpegKind kind = JpegKind::Plain) {
    const bool isForPrint = kind == JpegKind::ForPrint;
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors;
    // The error handler has to be in place before jpeg_create_compress(), which may already report
    // through it.
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* memory = nullptr;
    unsigned long size = 0;
    // The library allocates the buffer and may replace it as the file grows. Pointer and size are
    // final only after jpeg_finish_compress(), and the buffer is then ours to free.
    jpeg_mem_dest(&jpeg, &memory, &size);
    jpeg.image_width = width;
    jpeg.image_height = height;
    jpeg.input_components = isForPrint ? 4 : 3;
    jpeg.in_color_space = isForPrint ? JCS_CMYK : JCS_RGB;
    // Reads the colour space, so that must be set before. It also resets the coding options, so
    // progressive and arithmetic coding are chosen after it.
    jpeg_set_defaults(&jpeg);
    if (kind == JpegKind::Progressive)
        jpeg_simple_progression(&jpeg);
    jpeg.arith_code = kind == JpegKind::Arithmetic ? TRUE : FALSE;
    jpeg_start_compress(&jpeg, TRUE);
    Bytes row;
    for (int x = 0; x < width; ++x)
        row.insert(row.end(), {200, 100, 50});
    // Three colours fill 24 * 3 = 72 bytes, but a row for print has 24 * 4 = 96. The added zeros
    // keep the library from reading beyond the row.
    row.resize(size_t(width) * 4);
    JSAMPROW rows[] = {row.data()};
    while (jpeg.next_scanline < jpeg.image_height)
        jpeg_write_scanlines(&jpeg, rows, 1);
    jpeg_finish_compress(&jpeg);
    Bytes file(memory, memory + size);
    jpeg_destroy_compress(&jpeg);
    free(memory);
    return file;
}

Bytes webpFile() {
    Bytes pixels;
    for (int i = 0; i < width * height; ++i)
        pixels.insert(pixels.end(), {200, 100, 50, 128});
    uint8_t* memory = nullptr;
    // Lossless, so that the tests can expect exact colours. The result belongs to the WebP library
    // and goes back through WebPFree().
    const size_t size = WebPEncodeLosslessRGBA(pixels.data(), width, height, width * 4, &memory);
    Bytes file(memory, memory + size);
    WebPFree(memory);
    return file;
}

// PNG stores its numbers with the highest byte first: 258 becomes 0, 0, 1, 2.
Bytes bigEndian(uint32_t number) {
    return {uint8_t(number >> 24), uint8_t(number >> 16), uint8_t(number >> 8), uint8_t(number)};
}

// The peak never falls during the life of the process, so only the growth between two calls says
// something. Linux counts it in KB, hence the division.
long peakMegabytes() {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}

TEST(ImageTest, PicturesWithAlphaBecomePremultiplied) {
    for (const Bytes& file : {pngFile(), webpFile()}) {
        Image image;
        ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
        EXPECT_EQ(image.getWidth(), width);
        EXPECT_EQ(image.getHeight(), height);
        EXPECT_EQ(image.getFormat(), Image::Format::RGBA8888);
        EXPECT_TRUE(image.hasPremultipliedAlpha());
        // Alpha 128 scales by 129 / 256: 200 * 129 = 25,800, and divided by 256 that is 100 after
        // rounding down. Alpha itself stays as it was.
        EXPECT_EQ(image.getData()[0], 200 * 129 / 256);
        EXPECT_EQ(image.getData()[3], 128);
    }
}

TEST(ImageTest, JpegHasNoAlpha) {
    const Bytes file = jpegFile();
    Image image;
    ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
    EXPECT_EQ(image.getFormat(), Image::Format::RGB888);
    // 24 * 16 pixels with three bytes each make 1152 bytes.
    EXPECT_EQ(image.getDataLength(), size_t(width * height * 3));
    // JPEG changes colours slightly, so a small difference is allowed.
    EXPECT_NEAR(image.getData()[0], 200, 3);
    EXPECT_NEAR(image.getData()[2], 50, 3);
}

TEST(ImageTest, SavingKeepsAlphaAndPlainColour) {
    const TestAssets folder;
    // Two pixels: a half transparent one and one with alpha 0, whose colour can't be recovered by
    // dividing by alpha.
    const uint8_t premultiplied[] = {100, 50, 25, 128, 0, 0, 0, 0};
    Image image;
    ASSERT_TRUE(image.initWithRawData(premultiplied, 2, 1, true));
    for (const std::string name : {"saved.png", "saved.webp"}) {
        ASSERT_TRUE(image.saveToFile(folder.path() + name));

        Image read;
        ASSERT_TRUE(read.initWithImageFile(name)) << name;
        // The files hold plain colours, so saving divides by alpha and reading multiplies again.
        // Rounding on the way may cost one step.
        EXPECT_NEAR(read.getData()[0], 100, 1) << name;
        EXPECT_NEAR(read.getData()[2], 25, 1) << name;
        EXPECT_EQ(read.getData()[3], 128) << name;
        EXPECT_EQ(read.getData()[7], 0) << name;
    }
}

TEST(ImageTest, ALossyWebpIsSmallerAndLooksAlike) {
    const TestAssets folder;
    constexpr int side = 64;
    // The fixed seed gives the same noise in each run. Noise is hard to pack without loss, which
    // makes the gap between the two files wide.
    std::mt19937 random(1);
    Bytes pixels(size_t(side) * side * 4, 255);
    for (size_t i = 0; i < pixels.size(); i += 4)
        pixels[i] = pixels[i + 1] = pixels[i + 2] = uint8_t(100 + random() % 20);
    Image image;
    ASSERT_TRUE(image.initWithRawData(pixels.data(), side, side, true));
    ASSERT_TRUE(image.saveToFile(folder.path("exact.webp")));
    ASSERT_TRUE(image.saveToFile(folder.path("lossy.webp"), 50));
    EXPECT_LT(folder.read("lossy.webp").size(), folder.read("exact.webp").size() / 2);

    Image read;
    ASSERT_TRUE(read.initWithImageFile("lossy.webp"));
    // The decoder may return three or four bytes per pixel. Dividing the data length by the 4096
    // pixels gives the step, and red alone is compared because the picture is grey.
    for (size_t i = 0; i < size_t(side) * side; ++i)
        EXPECT_NEAR(read.getData()[i * (read.getDataLength() / (side * side))], pixels[i * 4], 20);
}

TEST(ImageTest, TheSizeIsKnownWithoutThePixels) {
    for (Bytes file : {pngFile(), jpegFile(), webpFile()}) {
        EXPECT_EQ(Image::readSize(file.data(), file.size()), Size(width, height));
        // Without its first byte the file matches none of the three signatures, and the size comes
        // back empty.
        file[0] = 0;
        EXPECT_EQ(Image::readSize(file.data(), file.size()), Size());
    }
}

TEST(ImageTest, CutFilesAreRefused) {
    for (const Bytes& file : {pngFile(), jpegFile(), webpFile()}) {
        // The last 16 bytes are left out of the test. A PNG, for one, ends with a chunk of 12
        // bytes that holds no pixels, so a picture may be whole without them.
        for (size_t length = 0; length < file.size() - 16; ++length) {
            // Copy exactly that many bytes, so that the sanitizer catches any read beyond them.
            const Bytes cut(file.begin(), file.begin() + ptrdiff_t(length));
            Image image;
            EXPECT_FALSE(image.initWithImageData(cut.data(), cut.size())) << length << " of " << file.size();
            EXPECT_EQ(image.getDataLength(), 0u);
        }
    }
}

TEST(ImageTest, DamagedBytesNeverCrash) {
    for (const Bytes& file : {pngFile(), jpegFile(), webpFile()}) {
        for (size_t place = 0; place < file.size(); ++place) {
            Bytes damaged = file;
            // Flips all eight bits of a single byte.
            damaged[place] ^= 0xFF;
            Image image;
            const bool decoded = image.initWithImageData(damaged.data(), damaged.size());
            // Either result is fine, since some bytes don't matter to the picture. But success
            // must come with pixels, and failure without them.
            EXPECT_EQ(decoded, image.getDataLength() > 0);
        }
    }
}

// Each sprite that shows the picture asks for it again.
TEST(ImageTest, SaysOnceWhyItRefusesAFile) {
    const TestAssets folder;
    const Bytes print = jpegFile(JpegKind::ForPrint);
    const Bytes png = pngFile();
    // The contents are views with a length, because the files contain zero bytes. They point into
    // `print` and `png`, which therefore have to outlive the table.
    const std::pair<std::string_view, const char*> cases[] = {
        {{reinterpret_cast<const char*>(print.data()), print.size()}, "CMYK"},
        {{reinterpret_cast<const char*>(png.data()), png.size() / 2}, "end of data"},
        {"GIF89a", "no PNG, JPEG or WebP file"},
    };
    for (const auto& [content, reason] : cases) {
        LogCapture log;
        folder.write("foreign.jpg", content);
        // Each turn uses a new Image, so what has been reported must be remembered outside of it.
        // All three cases share one file name, yet each must be logged, so the name alone can't be
        // what is remembered.
        for (int i = 0; i < 3; ++i)
            EXPECT_FALSE(Image().initWithImageFile("foreign.jpg"));
        EXPECT_THAT(log.lines(), testing::ElementsAre(testing::HasSubstr(reason)));
    }
}

TEST(ImageTest, TextsInAPngAreNotUnpacked) {
    // 7 MB of equal letters shrink to a small chunk. Thirty of these chunks would unpack to 210
    // MB.
    Bytes text(7 << 20, 'a');
    // On entry the room in `packed`, on return the number of bytes used.
    uLongf size = text.size();
    Bytes packed(size);
    ASSERT_EQ(compress(packed.data(), &size, text.data(), text.size()), Z_OK);
    const std::string content =
        std::string("zTXta\0\0", 7) + std::string(packed.begin(), packed.begin() + ptrdiff_t(size));
    // The checksum covers the chunk's name and content. The length in front counts the content
    // only, hence the 4 bytes less.
    const uLong checksum = crc32(0, reinterpret_cast<const uint8_t*>(content.data()), uInt(content.size()));
    Bytes chunk = bigEndian(uint32_t(content.size() - 4));
    chunk.insert(chunk.end(), content.begin(), content.end());
    const Bytes end = bigEndian(uint32_t(checksum));
    chunk.insert(chunk.end(), end.begin(), end.end());

    // The signature takes 8 bytes and the header chunk 25: length 4, name 4, content 13, checksum
    // 4. The header must stay first, so the texts go behind it.
    constexpr ptrdiff_t headerEnd = 33;
    Bytes png = pngFile();
    for (int i = 0; i < 30; ++i)
        png.insert(png.begin() + headerEnd, chunk.begin(), chunk.end());
    const long before = peakMegabytes();
    EXPECT_EQ(Image::readSize(png.data(), png.size()), Size(width, height));
    EXPECT_TRUE(Image().initWithImageData(png.data(), png.size()));
    // The chunks have to be skipped, not refused: the picture still decodes, and the peak grows by
    // far less than 210 MB.
    EXPECT_LT(peakMegabytes(), before + 50);
}

TEST(ImageTest, AJpegHasAReasonableNumberOfScans) {
    Bytes jpeg = jpegFile(JpegKind::Progressive);
    EXPECT_TRUE(Image().initWithImageData(jpeg.data(), jpeg.size()));

    // The two bytes that open a scan. Within packed data 0xFF is followed by a zero or a restart
    // mark, so the last match is the start of the last scan.
    const uint8_t scanMark[] = {0xFF, 0xDA};
    const auto last = std::find_end(jpeg.begin(), jpeg.end(), std::begin(scanMark), std::end(scanMark));
    // Stops before the two bytes that end the file. It is a copy, because a vector can't insert a
    // range of its own elements.
    const Bytes scan(last, jpeg.end() - 2);
    for (int i = 0; i < 15; ++i)
        jpeg.insert(jpeg.end() - 2, scan.begin(), scan.end());
    EXPECT_FALSE(Image().initWithImageData(jpeg.data(), jpeg.size()));
}

TEST(ImageTest, OnlyAShortJpegMayHaveArithmeticCoding) {
    for (const JpegKind kind : {JpegKind::Plain, JpegKind::Arithmetic}) {
        Bytes jpeg = jpegFile(kind);
        EXPECT_TRUE(Image().initWithImageData(jpeg.data(), jpeg.size()));
        // Pads the file with zeros behind its end mark. The plain one still decodes, so it is the
        // length together with arithmetic coding that is refused.
        jpeg.resize(300'000);
        EXPECT_EQ(Image().initWithImageData(jpeg.data(), jpeg.size()), kind == JpegKind::Plain);
    }
}

TEST(ImageTest, HostileSizesAreRefusedBeforeTheyAreAllocated) {
    Bytes png = pngFile();
    // The width and height follow the chunk's name. The checksum must be valid for the decoder
    // to accept them.
    std::memcpy(&png[16], "\x00\x0F\x42\x40\x00\x0F\x42\x40", 8);
    // Covers the name and the 13 bytes of content, from byte 12 on. The sides are now 1,000,000
    // each, which at four bytes per pixel would take 4 TB.
    const uLong checksum = crc32(0, &png[12], 17);
    // Writes the checksum with its highest byte first into bytes 29 to 32.
    for (int i = 0; i < 4; ++i)
        png[size_t(29 + i)] = uint8_t(checksum >> (24 - 8 * i));

    Bytes jpeg = jpegFile();
    const uint8_t frameHeader[] = {0xFF, 0xC0};
    const auto header = std::search(jpeg.begin(), jpeg.end(), std::begin(frameHeader), std::end(frameHeader));
    ASSERT_NE(header, jpeg.end());
    // Behind the mark come the length (2 bytes) and the precision (1), then height and width with
    // two bytes each. Both become 0xF0F0 = 61,680, nearly four thousand million pixels.
    std::fill_n(header + 5, 4, 0xF0);

    Image image;
    EXPECT_FALSE(image.initWithImageData(png.data(), png.size()));
    EXPECT_FALSE(image.initWithImageData(jpeg.data(), jpeg.size()));
    // The product of the sides is 2 to the power of 40, which is 0 in 32 bits, so a check on an
    // overflowed product would let it pass. The buffer is far smaller and must not be read.
    EXPECT_FALSE(image.initWithRawData(png.data(), 1 << 20, 1 << 20, true));
    EXPECT_FALSE(image.initWithRawData(png.data(), -1, 4, true));
}

}  // namespace
}  // namespace engine
