#include <zip.h>

#include "engine_ext/storage/Utils.h"
#include "tests/engine_ext/DeviceFolderTest.h"

namespace {

namespace fs = std::filesystem;

using SyncArchiveTest = DeviceFolderTest;

struct Entry {
    const char* name;
    const char* text;
};

/// Creates an archive with these entries, without validating their names. A name that ends in "/"
/// is a folder.
std::string archiveOf(const std::string& path, const std::vector<Entry>& entries) {
    zip_t* const archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const Entry& entry : entries) {
        zip_source_t* const source = zip_source_buffer(archive, entry.text, strlen(entry.text), 0);
        zip_file_add(archive, entry.name, source, 0);
    }
    zip_close(archive);
    return engine::FileUtils::getInstance()->getStringFromFile(path);
}

TEST_F(SyncArchiveTest, AFolderComesBackAsItWas) {
    write(root + "from/a/b/deep.bin", std::string(100'000, '\xfe'));
    write(root + "from/a/skip.log", "");
    write(root + "from/zuckerstück.txt", "süß");
    fs::create_directories(root + "from/empty");

    const std::string archive = Utils::compress_folder_to_string(root + "from", {"skip.log"});
    ASSERT_TRUE(Utils::extract_zip_from_string(archive, root + "to/here"));
    EXPECT_EQ(read(root + "to/here/a/b/deep.bin"), std::string(100'000, '\xfe'));
    EXPECT_EQ(read(root + "to/here/zuckerstück.txt"), "süß");
    EXPECT_EQ(read(root + "to/here/a/skip.log"), "-");
    EXPECT_TRUE(fs::is_directory(root + "to/here/empty"));
}

TEST_F(SyncArchiveTest, EntriesNeverLeaveTheFolder) {
    const std::string absolute = root + "out.txt";
    for (const char* name : {"../out.txt", "a/../../out.txt", absolute.c_str(), "../out/", "..", "a/.."}) {
        const std::string archive = archiveOf(root + "bad.zip", {{"first.txt", "1"}, {name, "x"}});
        ASSERT_FALSE(archive.empty());
        EXPECT_FALSE(Utils::extract_zip_from_string(archive, root + "to")) << name;
        EXPECT_EQ(read(root + "to/first.txt"), "1") << "what came before stays";
        EXPECT_FALSE(fs::exists(root + "out.txt") || fs::exists(root + "out")) << name;
    }
}

TEST_F(SyncArchiveTest, EntriesThatCannotBeWrittenEndTheUnpacking) {
    const std::string archive = archiveOf(root + "bad.zip", {{"a", "a file"}, {"a/b.txt", "x"}, {"c", "x"}});
    EXPECT_FALSE(Utils::extract_zip_from_string(archive, root + "to"));
    EXPECT_EQ(read(root + "to/c"), "-");
}

}  // namespace
