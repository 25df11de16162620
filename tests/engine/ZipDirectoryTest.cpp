/*
 * Checks a function that tells if an archive holds more than a given number of entries. Asking for
 * one less than the real count and then for the count itself pins the result down exactly.
 */
#include "engine/files/ZipDirectory.h"

#include <gtest/gtest.h>

#include <cstdint>

#include "tests/tools/TemporaryFolder.h"
#include "tests/tools/ZipFile.h"

namespace engine {
namespace {

std::string makeEntries(int count) {
    std::vector<std::pair<std::string, std::string>> files;
    for (int i = 0; i < count; i++)
        files.emplace_back(std::to_string(i), "");
    return makeZip(files);
}

TEST(ZipDirectoryTest, CountsWhatIsThereAndNotWhatTheArchiveStates) {
    constexpr int endSize = 22;
    std::string lying = makeEntries(5);
    // The end record keeps its two entry counts at these offsets, low byte first, so the archive
    // claims one entry instead of five.
    for (const size_t offset : {8, 10})
        lying[lying.size() - endSize + offset] = 1;
    std::string hidden = makeEntries(5);
    // The comment holds the end of an archive without entries.
    hidden[hidden.size() - 2] = endSize;
    // These are 4 + 18 = 22 bytes, the comment length set above, so a search from the back meets
    // an empty end record first.
    hidden += "PK\5\6" + std::string(endSize - 4, '\0');
    const std::pair<const char*, std::string> cases[] = {
        {"an ordinary archive", makeEntries(5)}, {"a wrong number", lying}, {"two ends", hidden}};
    for (const auto& [description, archive] : cases) {
        const TemporaryFolder folder;
        const std::string path = folder.write("archive", archive);
        EXPECT_TRUE(hasMoreZipEntries(path, 4)) << description;
        EXPECT_FALSE(hasMoreZipEntries(path, 5)) << description;
    }
}

TEST(ZipDirectoryTest, FindsTheEntriesOfALargeArchive) {
    const TemporaryFolder folder;
    // 70,000 does not fit the 16-bit count of the end record, which goes up to 65,535.
    std::string archive = makeEntries(70'000);
    archive.replace(archive.size() - 6, 4, 4, '\xff');  // Their position is in another record.
    const std::string path = folder.write("archive", archive);
    EXPECT_TRUE(hasMoreZipEntries(path, 69'999));
    EXPECT_FALSE(hasMoreZipEntries(path, 70'000));
}

TEST(ZipDirectoryTest, FindsNothingInADamagedFile) {
    const TemporaryFolder folder;
    EXPECT_FALSE(hasMoreZipEntries(folder.path("missing"), 0));
    // Without its first 100 bytes the archive still has its end record, but the positions stated
    // in it no longer fit.
    for (const std::string& bytes : {std::string(), std::string("PK\5\6"), makeEntries(5).substr(100)})
        EXPECT_FALSE(hasMoreZipEntries(folder.write("archive", bytes), 0));
}

}  // namespace
}  // namespace engine
