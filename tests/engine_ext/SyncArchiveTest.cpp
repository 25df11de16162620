/*
 * Packs a folder into a string and unpacks it again, then feeds the unpacking with archives made
 * by hand whose entries point outside the target folder or get in each other's way. A file that
 * does not exist reads as "-".
 */
#include "engine_ext/storage/Utils.h"
#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/ZipFile.h"

namespace {

namespace fs = std::filesystem;

using SyncArchiveTest = DeviceFolderTest;

TEST_F(SyncArchiveTest, AFolderComesBackAsItWas) {
    write(root + "from/a/b/deep.bin", std::string(100'000, '\xfe'));
    write(root + "from/a/skip.log", "");
    write(root + "from/zuckerstück.txt", "süß");
    fs::create_directories(root + "from/empty");

    // The bare name is enough to leave out a file that lies deeper, in "a".
    const std::string archive = Utils::compress_folder_to_string(root + "from", {"skip.log"});
    ASSERT_TRUE(Utils::extract_zip_from_string(archive, root + "to/here"));
    EXPECT_EQ(read(root + "to/here/a/b/deep.bin"), std::string(100'000, '\xfe'));
    EXPECT_EQ(read(root + "to/here/zuckerstück.txt"), "süß");
    EXPECT_EQ(read(root + "to/here/a/skip.log"), "-");
    EXPECT_TRUE(fs::is_directory(root + "to/here/empty"));
}

TEST_F(SyncArchiveTest, EntriesNeverLeaveTheFolder) {
    const std::string absolute = root + "out.txt";
    // The names climb out directly, by a detour or by an absolute path, as files and as folders.
    // Even "a/..", which leads back to the target folder itself, is refused.
    for (const char* name : {"../out.txt", "a/../../out.txt", absolute.c_str(), "../out/", "..", "a/.."}) {
        const std::string archive = makeZip({{"first.txt", "1"}, {name, "x"}});
        // An empty archive would also fail to unpack and let the test pass for the wrong reason.
        ASSERT_FALSE(archive.empty());
        EXPECT_FALSE(Utils::extract_zip_from_string(archive, root + "to")) << name;
        EXPECT_EQ(read(root + "to/first.txt"), "1") << "what came before stays";
        EXPECT_FALSE(fs::exists(root + "out.txt") || fs::exists(root + "out")) << name;
    }
}

TEST_F(SyncArchiveTest, EntriesThatCannotBeWrittenEndTheUnpacking) {
    // "a" is already a file when "a/b.txt" needs it as a folder. Unpacking stops there, so "c" is
    // not written.
    const std::string archive = makeZip({{"a", "a file"}, {"a/b.txt", "x"}, {"c", "x"}});
    EXPECT_FALSE(Utils::extract_zip_from_string(archive, root + "to"));
    EXPECT_EQ(read(root + "to/c"), "-");
}

}  // namespace
