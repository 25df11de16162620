/*
 * Unpacks archives built in memory into temporary folders and checks what is left on the disk when
 * they are too large, do not fit or succeed. unzipFile has limits and leaves earlier files alone
 * if it refuses an archive. unzipBytes accepts the same archives without these limits and replaces
 * files one by one.
 */
#include "engine/files/Unzip.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "tests/tools/FullDisk.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/NearlyFullDisk.h"
#include "tests/tools/TemporaryFolder.h"
#include "tests/tools/ZipFile.h"

namespace engine {
namespace {

using testing::HasSubstr;

using Files = std::vector<std::pair<std::string, std::string>>;

/// Returns this many files in the folder "a", the last of which has the name "a/last".
Files makeFiles(int count, const std::string& content) {
    // The numbers run from 1 to count - 1, so that "a/last" makes up the count.
    Files files;
    for (int i = 1; i < count; i++)
        files.emplace_back("a/" + std::to_string(i), content);
    files.emplace_back("a/last", content);
    return files;
}

TEST(UnzipTest, ADownloadHasALargestSizeAndAPlayersProgressHasNone) {
    const std::pair<std::string, const char*> cases[] = {
        {makeZip(makeFiles(13, std::string(8 << 20, '0'))), "too many bytes"},
        {makeZip(makeFiles(10'001, "")), "more than 10000 entries"},
    };
    for (const auto& [archive, reason] : cases) {
        const TemporaryFolder folder;
        const std::string path = folder.write("archive", archive);
        // The last entry of the archive exists already, so a refusal that came too late would show
        // in its content.
        folder.write("to/a/last", "earlier");
        LogCapture log;
        EXPECT_FALSE(unzipFile(path, folder.path("to")));
        EXPECT_THAT(log.take(), HasSubstr(reason));
        EXPECT_EQ(folder.read("to/a/last"), "earlier");
        EXPECT_FALSE(std::filesystem::exists(folder.path("to/a/1")));
        EXPECT_TRUE(unzipBytes(archive, folder.path("to")));
        EXPECT_NE(folder.read("to/a/last"), "earlier");
    }
}

TEST(UnzipTest, FoldersCountOnceAndAreRemovedIfTheyAreTooMany) {
    constexpr uint64_t bytesPerPath = 4096;
    const TemporaryFolder folder;
    const LogCapture log;
    const std::string path =
        folder.write("archive", makeZip({{"a/b/c/1", ""}, {"a/b/c/2", ""}, {"a/d/", ""}}));
    folder.write("to/a/earlier", "");
    // Five paths are new: a/b, a/b/c, its two files and a/d. The folder a exists and is free, and
    // b and c count once for both files. Room for four is one too few.
    uint64_t room = 4 * bytesPerPath;
    EXPECT_FALSE(unzipFile(path, folder.path("to"), {}, &room));
    EXPECT_FALSE(std::filesystem::exists(folder.path("to/a/b")));
    EXPECT_TRUE(std::filesystem::exists(folder.path("to/a/earlier")));
    room = 5 * bytesPerPath;
    EXPECT_TRUE(unzipFile(path, folder.path("to"), {}, &room));
    EXPECT_EQ(room, 0);
}

TEST(UnzipTest, AnArchiveWithoutRoomReplacesNoEarlierFile) {
    const TemporaryFolder folder;
    const LogCapture log;
    folder.write("to/a", "earlier");
    // At 4096 bytes for a path and 3 for its content, one file takes 4099 and fits, but two take
    // 8198. The file "a" would fit alone and still must not be replaced.
    uint64_t room = 5000;
    EXPECT_FALSE(unzipFile(folder.write("archive", makeZip({{"a", "new"}, {"b", "new"}})), folder.path("to"),
                           {}, &room));
    EXPECT_EQ(room, 0);
    EXPECT_EQ(folder.read("to/a"), "earlier");
}

TEST(UnzipTest, AFullDiskKeepsTheEarlierFiles) {
    const TemporaryFolder folder;
    const LogCapture log;
    folder.write("large.txt", "earlier");
    {
        const FullDisk disk(1000);
        EXPECT_FALSE(unzipBytes(makeZip({{"small.txt", "new"}, {"large.txt", std::string(20'000, 'n')}}),
                                folder.path()));
    }
    // The 3 bytes of the first file fit and stay, as unzipBytes does not take back what is
    // finished. The large file fails under its temporary name, so the earlier one is never
    // touched.
    EXPECT_EQ(folder.read("small.txt"), "new");
    EXPECT_EQ(folder.read("large.txt"), "earlier");
    EXPECT_FALSE(std::filesystem::exists(folder.path("large.txt.tmp")));
}

TEST(UnzipTest, OnlyAPlayersProgressMayTakeTheLastOfTheDisk) {
    const TemporaryFolder folder;
    const LogCapture log;
    const std::string archive = makeZip({{"small", "new"}, {"large", std::string(20'000, 'n')}});
    const std::string path = folder.write("archive", archive);
    folder.write("small", "earlier");
    // The archive needs 20,003 bytes, 3 more than lie above the 50 << 20 = 52,428,800 that
    // unzipFile leaves free. unzipBytes may use that reserve.
    const NearlyFullDisk disk((50 << 20) + 20'000);
    EXPECT_FALSE(unzipFile(path, folder.path()));
    EXPECT_EQ(folder.read("small"), "earlier");
    EXPECT_FALSE(std::filesystem::exists(folder.path("large")));
    EXPECT_TRUE(unzipBytes(archive, folder.path()));
}

}  // namespace
}  // namespace engine
