#include "engine/files/FailedFiles.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <map>

#include "engine/app/Director.h"
#include "engine/base/Strings.h"
#include "engine/files/AssetFolder.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "tests/tools/TestAssets.h"

using testing::Each;
using testing::Le;
using testing::Pair;

namespace engine {
namespace {

/// Counts how often each file is read.
class Reads : public FileRedirector {
public:
    // The singleton gets a bare pointer to this object, so the destructor has to withdraw it.
    Reads() { FileUtils::getInstance()->setRedirector(this); }
    ~Reads() override { FileUtils::getInstance()->setRedirector(nullptr); }

    void targetFileNameFromDirAndFile(std::string*, std::string*) override {}
    // Returning false sends the reader on to the file itself, so reads are counted without
    // changing their result. Folders are cut off: two files of the same name would share one
    // count.
    bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>*) override {
        ++counts[std::string(lastPathComponent(fullPath))];
        return false;
    }
    bool needDecode(const std::string&) override { return false; }
    void decode(const std::string&, std::vector<uint8_t>*) override {}

    std::map<std::string, int> counts;
};

class FailedFilesTest : public testing::Test {
protected:
    static bool hasPicture(const char* name) {
        return Director::getInstance()->getTextureCache()->addImage(name) != nullptr;
    }
    static bool hasFont(const char* name) {
        return FontAtlasCache::getInstance()->getBitmapFont(name) != nullptr;
    }
    static bool hasSheet(const char* name) {
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(name);
        return SpriteFrameCache::getInstance()->isSpriteFramesWithFileLoaded(name);
    }

    const TestAssets assets;
};

// A scene may have two thousand sprites, and each of them asks for its picture.
TEST_F(FailedFilesTest, AFileThatCannotBeUsedIsReadOnceOrTwice) {
    // Blanks after the content change nothing in its meaning but make both files larger than
    // 700,000 bytes.
    const std::string rest(700'000, ' ');
    assets.write("a.png", "\x89PNG");
    assets.write("damaged.plist", "<plist>");
    assets.write("a.plist", "<plist><dict><key>a</key><true/></dict></plist>" + rest);
    assets.write("a.fnt", "common lineHeight=10\npage id=0 file=\"missing.png\"\n" + rest);
    Reads reads;
    for (int i = 0; i < 20; ++i) {
        EXPECT_FALSE(hasPicture("a.png"));
        EXPECT_FALSE(hasFont("a.fnt"));
        EXPECT_FALSE(hasSheet("a.plist"));
        EXPECT_FALSE(hasSheet("damaged.plist"));
    }
    // The four are a.png, a.fnt, a.plist and damaged.plist. The page missing.png gets no entry, as
    // there is no such file to read.
    EXPECT_EQ(reads.counts.size(), 4);
    EXPECT_THAT(reads.counts, Each(Pair(testing::_, Le(2))));
}

TEST_F(FailedFilesTest, APictureThatCannotBeOpenedForAMomentIsThereAfterwards) {
    struct Package : AssetFolder {
        using AssetFolder::AssetFolder;
        // OpenFailed differs from NotExists: the file is there but cannot be opened now, so the
        // failure must not be remembered.
        FileUtils::Status read(const std::string& name, std::vector<uint8_t>* data) const override {
            return canBeOpened ? AssetFolder::read(name, data) : FileUtils::Status::OpenFailed;
        }
        bool canBeOpened = false;
    };
    const auto package = std::make_shared<Package>(assets.path());
    FileUtils::getInstance()->setAssetSource(package);
    assets.paint("a.png", 1, 1, [](int, int) { return white; });
    EXPECT_FALSE(hasPicture("assets/a.png"));
    package->canBeOpened = true;
    EXPECT_TRUE(hasPicture("assets/a.png"));
    FileUtils::getInstance()->setAssetRoot("assets/");
}

TEST_F(FailedFilesTest, ACorrectedFileCountsAtOnce) {
    const std::string correct = "<plist><dict><key>a</key><true/></dict></plist>";
    // Blanks of the same length as the correct list, so the size cannot give the replacement away.
    assets.write("a.plist", std::string(correct.size(), ' '));
    EXPECT_TRUE(FileUtils::getInstance()->getValueMapFromFile("a.plist").empty());
    // The file system's clock goes in steps.
    assets.write("new.plist", correct);
    // The default time is the epoch of the file clock. The new file thus differs in time from the
    // old one, even if both were written within one step of the clock.
    std::filesystem::last_write_time(assets.path("new.plist"), std::filesystem::file_time_type());
    FileUtils::getInstance()->renameFile(assets.path("new.plist"), assets.path("a.plist"));
    EXPECT_FALSE(FileUtils::getInstance()->getValueMapFromFile("a.plist").empty());
}

TEST_F(FailedFilesTest, ASheetAndAFontCountAsSoonAsTheirPictureIsThere) {
    assets.write("a.plist", "<plist><dict><key>frames</key><dict/></dict></plist>");
    assets.write("a.fnt", "common lineHeight=10\npage id=0 file=\"a.png\"\n");
    // The sheet names no picture, yet it depends on a.png, which is still missing.
    EXPECT_FALSE(hasSheet("a.plist"));
    EXPECT_FALSE(hasFont("a.fnt"));
    assets.paint("a.png", 1, 1, [](int, int) { return white; });
    EXPECT_TRUE(hasSheet("a.plist"));
    EXPECT_TRUE(hasFont("a.fnt"));
}

}  // namespace
}  // namespace engine
