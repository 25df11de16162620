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

TEST(UnzipTest, AnArchiveThatWouldFillTheDiskIsRefusedAndLeavesNothing) {
    std::vector<std::pair<std::string, std::string>> largeFiles(13, {"", std::string(8 << 20, '0')});
    for (size_t i = 0; i < largeFiles.size(); i++)
        largeFiles[i].first = "a/" + std::to_string(i);
    std::vector<std::pair<std::string, std::string>> deepFolders;
    for (int i = 0; i < 501; i++) {
        std::string name = std::to_string(i);
        for (int depth = 1; depth < 20; depth++)
            name += "/a";
        deepFolders.emplace_back(name, "");
    }
    const std::pair<std::string, const char*> cases[] = {
        {makeZip(largeFiles), "bytes"},
        {makeZip(deepFolders), "files and folders"},
    };
    for (const auto& [archive, reason] : cases) {
        const TemporaryFolder folder;
        LogCapture log;
        folder.write("a/12", "earlier");
        EXPECT_FALSE(unzipBytes(archive, folder.path()));
        EXPECT_THAT(log.take(), HasSubstr(reason));
        std::vector<std::string> left;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path()))
            left.push_back(entry.path().filename());
        EXPECT_THAT(left, testing::UnorderedElementsAre("a", "12")) << reason;
    }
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
    const NearlyFullDisk disk((50 << 20) + 20'000);
    EXPECT_FALSE(unzipFile(path, folder.path()));
    EXPECT_EQ(folder.read("small"), "earlier");
    EXPECT_FALSE(std::filesystem::exists(folder.path("large")));
    EXPECT_TRUE(unzipBytes(archive, folder.path()));
}

}  // namespace
}  // namespace engine
