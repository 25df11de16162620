/*
 * Exercises FileUtils on real files: the lookup along the search paths, reading, writing, renaming
 * and removing, property lists, the redirector hooks and the writable folders. A short name is
 * resolved to a full path by the first search path that has it, then possibly renamed by the
 * redirector, and only then read. The tests share the FileUtils singleton, while the fixture
 * supplies fresh folders and captures the log, whose lines are part of what is checked.
 */
#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"

namespace engine {
namespace {

/// A package folder and a patch folder inside a temporary folder. Only the package is on the search path.
class FileUtilsTest : public testing::Test {
protected:
    // The subfolders must exist first, because writeStringToFile does not create the folders of
    // its target.
    FileUtilsTest() {
        device.makeFolder(package + "ui");
        device.makeFolder(patch + "ui");
    }
    // Runs even if a failed assertion has left the test early, so the singleton does not keep a
    // pointer to a test's local redirector.
    ~FileUtilsTest() override { files.setRedirector(nullptr); }

    // A failed ASSERT returns from this helper only. The test is marked as failed but goes on.
    void write(const std::string& path, std::string_view text) {
        ASSERT_TRUE(files.writeStringToFile(text, path));
    }

    FileUtils& files = *FileUtils::getInstance();
    // Must stay above the paths, which are initialized from it in the order of declaration.
    const FakeDevice device;
    const std::string root = device.path();
    const std::string package = device.packagePath();
    const std::string patch = device.path("patch/");
    LogCapture log;
};

TEST_F(FileUtilsTest, FirstSearchPathThatHasTheFileWins) {
    write(package + "ui/a.txt", "packaged");
    EXPECT_EQ(files.fullPathForFilename("ui/a.txt"), "assets/ui/a.txt");
    EXPECT_EQ(files.getStringFromFile("ui/a.txt"), "packaged");

    write(patch + "ui/a.txt", "patched");
    // With true the path goes to the front. The name was already resolved to the package above, so
    // that remembered result has to give way.
    files.addSearchPath(patch, true);
    EXPECT_EQ(files.fullPathForFilename("ui/a.txt"), patch + "ui/a.txt");
    EXPECT_EQ(files.getStringFromFile("ui/a.txt"), "patched");
    // The full name still reaches the packaged file, although the patch now covers the short one.
    EXPECT_EQ(files.getStringFromFile("assets/ui/a.txt"), "packaged");

    ASSERT_TRUE(files.removeFile(patch + "ui/a.txt"));
    EXPECT_EQ(files.getStringFromFile("ui/a.txt"), "packaged") << "a remembered file that went";
}

TEST_F(FileUtilsTest, MissingNamesAreLookedForAgain) {
    EXPECT_EQ(files.fullPathForFilename("late.txt"), "");
    EXPECT_EQ(log.lines().size(), 1u);
    // This silences only the log line. The lookup itself still fails, and the miss must not be
    // remembered, or the file written below would stay hidden.
    files.setNotifyMissing(false);
    EXPECT_EQ(files.fullPathForFilename("late.txt"), "");
    EXPECT_EQ(log.lines().size(), 1u);
    files.setNotifyMissing(true);
    write(package + "late.txt", "");
    EXPECT_EQ(files.fullPathForFilename("late.txt"), "assets/late.txt");
    EXPECT_EQ(files.fullPathForFilename(""), "");
    // An absolute path is returned as it is, without a check that the file exists.
    EXPECT_EQ(files.fullPathForFilename("/not/there"), "/not/there");
}

TEST_F(FileUtilsTest, SearchPathsKeepTheirOrder) {
    using Paths = std::vector<std::string>;
    // Closing slashes are added, which lets "/a" be recognized as "/a/" later. Adding a known path
    // at the back changes nothing, while adding it at the front moves it: /a /b /c becomes /c /a
    // /b, then /d goes before them. The empty path is ignored.
    files.setSearchPaths({"/a", "/b/"});
    files.addSearchPath("/c");
    files.addSearchPath("/a");
    EXPECT_EQ(files.getSearchPaths(), (Paths{"/a/", "/b/", "/c/"}));
    files.addSearchPath("/c", true);
    files.addSearchPath("/d", true);
    files.addSearchPath("");
    EXPECT_EQ(files.getSearchPaths(), (Paths{"/d/", "/c/", "/a/", "/b/"}));
}

TEST_F(FileUtilsTest, AnEmptyFileIsNotAMissingOne) {
    write(package + "empty", "");
    // Filled beforehand, so that the check for emptiness proves that old bytes are cleared.
    std::vector<uint8_t> data{1, 2, 3};
    EXPECT_EQ(files.getContents("empty", &data), FileUtils::Status::OK);
    EXPECT_TRUE(data.empty());
    EXPECT_EQ(files.getFileSize("empty"), 0);
    for (const std::string& name : {std::string("missing"), root + "missing"}) {
        EXPECT_EQ(files.getContents(name, &data), FileUtils::Status::NotExists);
        EXPECT_EQ(files.getFileSize(name), -1);
    }
    // A folder exists, so the answer is a failed read and not NotExists.
    EXPECT_EQ(files.getContents(patch, &data), FileUtils::Status::ReadFailed) << "a folder";
}

TEST_F(FileUtilsTest, KindsAreToldApart) {
    write(package + "ui/a.txt", "");
    const struct {
        const char* name;
        bool exists, isFile, isFolder;
    } cases[] = {
        {"ui", true, false, true},       {"ui/", true, false, true},        {"assets/ui", true, false, true},
        {"ui/a.txt", true, true, false}, {"ui/b.txt", false, false, false}, {"", false, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(files.isFileExist(c.name), c.exists) << c.name;
        EXPECT_EQ(files.isRegularFile(c.name), c.isFile) << c.name;
        EXPECT_EQ(files.isDirectoryExist(c.name), c.isFolder) << c.name;
    }
    // Unlike fullPathForFilename, these queries do not log a name that is missing.
    EXPECT_EQ(log.lines().size(), 0u) << "a question is no failure";
}

TEST_F(FileUtilsTest, FoldersComeAndGoWithOrWithoutClosingSlash) {
    for (const char* slash : {"", "/"}) {
        const std::string folder = root + "deep/er";
        EXPECT_TRUE(files.createDirectory(folder + slash));
        // Creating what exists and removing what is gone both count as success, since the wanted
        // state is reached.
        EXPECT_TRUE(files.createDirectory(folder + slash)) << "exists already";
        write(folder + "/file", "x");
        EXPECT_TRUE(files.removeDirectory(root + "deep" + slash));
        EXPECT_FALSE(files.isFileExist(root + "deep"));
        EXPECT_TRUE(files.removeDirectory(root + "deep" + slash)) << "gone already";
    }
    // /dev/null is a device and not a folder, so nothing can be created below it, whatever rights
    // the user has.
    EXPECT_FALSE(files.createDirectory("/dev/null/folder"));
}

TEST_F(FileUtilsTest, EmptyAndPackagedPathsAreNeverChanged) {
    write(package + "ui/a.txt", "packaged");
    // Removal takes a folder with all its contents, so the empty path and the root must be turned
    // down before anything is deleted.
    for (const char* path : {"", "/", "assets", "assets/", "assets/ui"})
        EXPECT_FALSE(files.removeDirectory(path)) << path;
    EXPECT_FALSE(files.removeFile("assets/ui/a.txt"));
    EXPECT_FALSE(files.writeStringToFile("mine", "assets/ui/a.txt"));
    EXPECT_FALSE(files.renameFile("assets/ui/a.txt", root + "a.txt"));
    EXPECT_EQ(files.getStringFromFile("ui/a.txt"), "packaged");
}

TEST_F(FileUtilsTest, RenamingReplacesTheTarget) {
    write(root + "new", "new");
    write(root + "old", "old");
    EXPECT_TRUE(files.renameFile(root + "new", root + "old"));
    EXPECT_EQ(files.getStringFromFile(root + "old"), "new");
    // The first call has moved the source away, so there is nothing left to rename.
    EXPECT_FALSE(files.renameFile(root + "new", root + "old"));
    EXPECT_FALSE(files.writeStringToFile("x", root + "no/folder"));

    // A folder occupies the target's name, so the text cannot be put in place. The one entry
    // counted below is that folder, which shows that the failed write leaves no partial file
    // beside it.
    files.createDirectory(root + "taken/a.txt");
    EXPECT_FALSE(files.writeStringToFile("x", root + "taken/a.txt"));
    const std::filesystem::directory_iterator left(root + "taken");
    EXPECT_EQ(std::distance(left, {}), 1) << "An unfinished file remains.";
}

TEST_F(FileUtilsTest, PropertyListsAreWrittenAndRead) {
    const ValueMap map{{"page", Value(3)}};
    ASSERT_TRUE(files.writeValueMapToFile(map, root + "sheet.plist"));
    EXPECT_TRUE(files.getValueMapFromFile(root + "sheet.plist") == map);
    EXPECT_TRUE(files.getValueVectorFromFile(root + "sheet.plist").empty()) << "a map, not a list";
    EXPECT_TRUE(files.getValueMapFromFile("missing.plist").empty());
}

TEST_F(FileUtilsTest, ABrokenPropertyListIsNamedOnce) {
    write(package + "star.plist", "<plist><dict><key>a</key><real>1</reel></dict></plist>");
    EXPECT_TRUE(files.getValueMapFromFile("star.plist").empty());
    EXPECT_TRUE(files.getValueMapFromFile("star.plist").empty());
    // The whole log is compared, so a second line from the second read would fail the test.
    EXPECT_EQ(log.text(),
              "The property list \"assets/star.plist\" cannot be used: line 1: Start-end tags mismatch\n");
}

TEST_F(FileUtilsTest, FileBesideAnother) {
    // Only the part up to the last slash of the second name is kept. Neither file exists here, as
    // the paths are joined as text.
    EXPECT_EQ(files.fullPathFromRelativeFile("a.png", "ui/sheet.plist"), "ui/a.png");
    EXPECT_EQ(files.fullPathFromRelativeFile("a.png", "sheet.plist"), "a.png");
}

/// Redirects "ui/a.txt" to "q/z1", encrypted by flipping every bit, and records the requests it receives.
class Redirector : public FileRedirector {
public:
    // The directory arrives with its closing slash, so joining both parts gives the full path.
    // Other files keep their names.
    void targetFileNameFromDirAndFile(std::string* directory, std::string* file) override {
        if (*directory + *file == "assets/ui/a.txt") {
            *directory = "assets/q/";
            *file = "z1";
        }
    }
    // Before the first decode the cache is empty, which means false, and the reader goes on to the
    // file. It holds a single result and ignores the path.
    bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* data) override {
        calls += "cache " + fullPath + ", ";
        *data = cached;
        return !cached.empty();
    }
    bool needDecode(const std::string& fullPath) override {
        calls += "needDecode, ";
        return fullPath == "assets/q/z1";
    }
    // Flipping turns 0x97 into 0x68, "h", and 0x96 into 0x69, "i". The plain bytes are kept, so
    // the next read needs neither the file nor another decode.
    void decode(const std::string&, std::vector<uint8_t>* data) override {
        calls += "decode";
        for (uint8_t& byte : *data)
            byte = static_cast<uint8_t>(~byte);
        cached = *data;
    }

    std::string calls;
    std::vector<uint8_t> cached;
};

TEST_F(FileUtilsTest, RedirectorRenamesAndDeciphers) {
    ASSERT_TRUE(files.createDirectory(package + "q"));
    write(package + "ui/a.txt", "decoy");
    write(package + "q/z1", "\x97\x96");
    // Resolves the name before the redirector is there. Installing it must discard that result, or
    // the decoy would be read again.
    EXPECT_EQ(files.getStringFromFile("ui/a.txt"), "decoy");

    Redirector redirector;
    files.setRedirector(&redirector);
    EXPECT_EQ(files.fullPathForFilename("ui/a.txt"), "assets/q/z1");
    EXPECT_EQ(files.getStringFromFile("ui/a.txt"), "hi");
    EXPECT_EQ(redirector.calls, "cache assets/q/z1, needDecode, decode");
    redirector.calls.clear();
    EXPECT_EQ(files.getStringFromFile("ui/a.txt"), "hi");
    // The second read ends at the cache, so needDecode and decode are not called.
    EXPECT_EQ(redirector.calls, "cache assets/q/z1, ");
}

/// Counts the queries for the writable folders. File lookups and reads must never make them, because the
/// folders may still be initializing.
class Folders : public WritableFolders {
public:
    std::string getWritablePath() override { return ++asked, "/documents/"; }
    std::string getInsyncPath() override { return ++asked, "/local/"; }
    int asked = 0;
};

TEST_F(FileUtilsTest, OnlyTheFolderQueriesAskTheInstalledFolders) {
    Folders folders;
    files.setOriginWritablePath(root + "data");
    files.setWritableFolders(&folders);
    files.addSearchPath(patch);
    files.getStringFromFile("missing");
    files.isFileExist("missing");
    // The origin path is answered from the stored value with a slash added, without asking the
    // installed folders.
    EXPECT_EQ(files.getOriginWritablePath(), root + "data/");
    EXPECT_EQ(folders.asked, 0);
    EXPECT_EQ(files.getWritablePath(), "/documents/");
    EXPECT_EQ(files.getInsyncPath(), "/local/");
    // Without installed folders both queries fall back to the origin path. If that is empty it
    // stays empty and does not turn into "/".
    files.setWritableFolders(nullptr);
    EXPECT_EQ(files.getInsyncPath(), root + "data/");
    files.setOriginWritablePath("");
    EXPECT_EQ(files.getWritablePath(), "");
}

TEST_F(FileUtilsTest, ReadersSeeWholeFilesWhileTheyAreReplaced) {
    // The texts differ in length and letter, so a cut or mixed read equals neither. An empty
    // string, from a moment without the file, counts as torn too.
    const std::string texts[] = {std::string(100000, 'a'), std::string(30, 'b')};
    write(patch + "changing", texts[0]);
    files.addSearchPath(patch, true);
    std::atomic<bool> done = false;
    std::atomic<int> torn = 0;
    const auto read = [&] {
        while (!done) {
            const std::string text = files.getStringFromFile("changing");
            if (text != texts[0] && text != texts[1])
                ++torn;
        }
    };
    std::thread readers[] = {std::thread(read), std::thread(read)};
    for (int i = 0; i < 300; ++i) {
        write(patch + "changing", texts[i % 2]);
        // Reorders the search paths while the readers use them. Only the patch has the file, so
        // either order must lead to it.
        files.addSearchPath(i % 2 ? patch : "assets/", true);
    }
    done = true;
    for (std::thread& reader : readers)
        reader.join();
    EXPECT_EQ(torn, 0);
}

}  // namespace
}  // namespace engine
