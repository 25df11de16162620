/*
 * Packs small zip files, installs them as the source of assets and checks that FileUtils then
 * answers as it does for a plain folder. The fixture writes an archive with libzip into a
 * temporary folder, opens it and hands it over to the shared FileUtils, through which the tests
 * read. Two tests patch bytes of the finished archive before it is opened, and another reads from
 * several threads while the source is exchanged.
 */
#include "engine/files/AssetArchive.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zip.h>
#include <zlib.h>

#include <map>
#include <thread>

#include "tests/tools/LogCapture.h"
#include "tests/tools/TemporaryFolder.h"

namespace engine {
namespace {

using testing::HasSubstr;
using Status = FileUtils::Status;
using Contents = std::map<std::string, std::string>;

// The period of 251 does not divide a power of two, so a block put in the wrong place shows: 65536
// % 251 is 25, and neighbouring blocks of that size differ.
std::string patternOf(size_t length) {
    std::string text(length, ' ');
    for (size_t i = 0; i < length; i++)
        text[i] = static_cast<char>(i % 251);
    return text;
}

// Widening the unsigned 32-bit sum keeps it from being negative, so it cannot be confused with the
// -1 that stands for failure.
int64_t checksumOf(const std::string& bytes) {
    return static_cast<int64_t>(
        crc32(0, reinterpret_cast<const uint8_t*>(bytes.data()), static_cast<uInt>(bytes.size())));
}

class AssetArchiveTest : public testing::Test {
protected:
    // The FileUtils instance is shared, so a root set by one test would otherwise carry over to
    // the next.
    ~AssetArchiveTest() override { files.setAssetRoot("assets/"); }

    /// Writes the file app.zip, without entries for folders, and returns its path.
    std::string pack(const Contents& contents, int compression = ZIP_CM_DEFLATE) const {
        zip_t* const archive = zip_open(folder.path("app.zip").c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const auto& [name, bytes] : contents) {
            // With a last argument of 0, libzip neither copies nor frees the bytes and reads them
            // in zip_close(), so contents must stay alive and unchanged until then.
            zip_source_t* const source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
            const zip_int64_t index = zip_file_add(archive, name.c_str(), source, 0);
            zip_set_file_compression(archive, static_cast<zip_uint64_t>(index), compression, 0);
        }
        EXPECT_EQ(zip_close(archive), 0);
        return folder.path("app.zip");
    }

    void serve(const std::string& archive) {
        std::unique_ptr<AssetArchive> source = AssetArchive::open(archive);
        ASSERT_TRUE(source);
        files.setAssetSource(std::move(source));
    }

    const TemporaryFolder folder;
    LogCapture logged;
    FileUtils& files = *FileUtils::getInstance();
};

TEST_F(AssetArchiveTest, AnArchiveAnswersAsAFolderDoes) {
    const Contents contents = {
        {"assets/ui/deep/a.txt", "a"}, {"assets/b.txt", "bb"}, {"assets/empty", ""}, {"classes.dex", "code"}};
    for (const auto& [name, bytes] : contents)
        folder.write(name, bytes);
    // ReadFailed is the answer for folders, which the archive has to infer from the longer names
    // of its files. A mere beginning of a folder's name, such as assets/u, does not exist, and
    // neither does classes.dex, which lies outside assets even when reached through "..".
    const struct {
        const char* name;
        Status status;
        std::string content = {};
    } cases[] = {
        {"assets/ui/deep/a.txt", Status::OK, "a"}, {"assets/empty", Status::OK},
        {"assets/ui/../b.txt", Status::OK, "bb"},  {"assets/./ui//deep/a.txt", Status::OK, "a"},
        {"assets/", Status::ReadFailed},           {"assets/ui", Status::ReadFailed},
        {"assets/ui/deep/", Status::ReadFailed},   {"assets/u", Status::NotExists},
        {"assets/B.txt", Status::NotExists},       {"assets/b.txt/", Status::NotExists},
        {"assets/classes.dex", Status::NotExists}, {"assets/../classes.dex", Status::NotExists},
    };
    for (const bool zipped : {false, true}) {
        if (zipped)
            serve(pack(contents));
        else
            files.setAssetRoot(folder.path("assets"));
        for (const auto& [name, status, content] : cases) {
            SCOPED_TRACE(std::string(name) + (zipped ? " in the archive" : " in the folder"));
            std::vector<uint8_t> data;
            EXPECT_EQ(files.getContents(name, &data), status);
            EXPECT_EQ(std::string(data.begin(), data.end()), content);
            // An empty file has size 0, so -1 still tells folders and missing files apart from it.
            EXPECT_EQ(files.getFileSize(name), status == Status::OK ? std::ssize(content) : -1);
            EXPECT_EQ(files.getChecksum(name), status == Status::OK ? checksumOf(content) : -1);
            EXPECT_EQ(files.isDirectoryExist(name), status == Status::ReadFailed);
        }
    }
}

TEST_F(AssetArchiveTest, WhatHoldsNoAssetsIsRefusedWithTheReason) {
    EXPECT_FALSE(AssetArchive::open(folder.path("missing.zip")));
    EXPECT_THAT(logged.take(), HasSubstr("missing.zip"));
    EXPECT_FALSE(AssetArchive::open(folder.write("text.zip", patternOf(100))));
    EXPECT_THAT(logged.take(), HasSubstr("text.zip"));
    EXPECT_FALSE(AssetArchive::open(pack({{"a.txt", "a"}})));
    EXPECT_THAT(logged.take(), HasSubstr("no folder \"assets/\""));
}

TEST_F(AssetArchiveTest, ADamagedFileFailsAndLeavesTheOthersReadable) {
    // Without compression the text stands in the archive as it is. Changing one byte of it keeps
    // the sizes right but breaks the CRC-32, and then not even the part already read may be
    // returned.
    pack({{"assets/a.txt", "precious"}, {"assets/b.txt", "fine"}}, ZIP_CM_STORE);
    std::string bytes = folder.read("app.zip");
    bytes[bytes.find("precious")] = 'x';
    serve(folder.write("app.zip", bytes));

    std::vector<uint8_t> data;
    EXPECT_EQ(files.getContents("a.txt", &data), Status::ReadFailed);
    EXPECT_TRUE(data.empty());
    EXPECT_EQ(files.getStringFromFile("b.txt"), "fine");
}

TEST_F(AssetArchiveTest, ARareCompressionIsNamedOnce) {
    pack({{"assets/a.txt", "a"}}, ZIP_CM_STORE);
    std::string bytes = folder.read("app.zip");
    // The method stands 8 bytes after the start of the file's header, and 10 after that of its directory
    // entry.
    constexpr char ppmd = 98;
    bytes[bytes.find("PK\x03\x04") + 8] = ppmd;
    bytes[bytes.find("PK\x01\x02") + 10] = ppmd;
    serve(folder.write("app.zip", bytes));

    // Discards what was logged up to here, so the lines compared below come from the three reads,
    // which must share one message.
    logged.take();
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(files.getStringFromFile("a.txt"), "");
    EXPECT_THAT(logged.lines(), testing::ElementsAre(HasSubstr("ompression method not supported")));
}

TEST_F(AssetArchiveTest, ThreadsReadLargeFilesWhileTheSourceIsReplaced) {
    const Contents contents = {{"assets/large", patternOf(9 << 20)}, {"assets/small", patternOf(100000)}};
    const std::string archive = pack(contents);
    serve(archive);

    std::vector<std::thread> readers(4);
    for (std::thread& reader : readers) {
        reader = std::thread([&] {
            // EXPECT_TRUE with == keeps a mismatch from printing up to 9 MiB of bytes, as
            // EXPECT_EQ would.
            for (const auto& [name, bytes] : contents)
                EXPECT_TRUE(files.getStringFromFile(name) == bytes) << name;
        });
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // Both sources hold the same bytes, so a read must succeed whichever of them it meets, even if
    // its source is replaced halfway through.
    serve(archive);
    for (std::thread& reader : readers)
        reader.join();
}

}  // namespace
}  // namespace engine
