#include "engine_ext/resources/BigFile.h"

#include "engine_ext/resources/ResourceCipher.h"
#include "engine_ext/tools/PackageWriter.h"
#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/FullDisk.h"
#include "tests/tools/RecordingBridge.h"

namespace {

constexpr const char* packageName = "com.brisvale.game";

/// An encrypted package with an image and some music.
class BigFileTest : public DeviceFolderTest {
protected:
    void SetUp() override {
        java.answer("getPackageName", std::string(packageName));
        writer.addFile("ui/a.png", "picture");
        writer.addFile("ui/empty.txt", "");
        writer.addMusic("sound/song.ogg", "music");
        writer.addBank("sound/bank/main.bnk");
        ASSERT_TRUE(writer.writeManifest());
    }
    void TearDown() override { files.setRedirector(nullptr); }

    void open(bool cacheEnabled = false) {
        files.setRedirector(nullptr);
        bigFile = std::make_unique<BigFile>(cacheEnabled);
        bigFile->install();
    }

    RecordingBridge java;
    PackageWriter writer{package, packageName};
    std::unique_ptr<BigFile> bigFile;
};

TEST(ResourceCipherTest, StreamIsTheOneOfThePackages) {
    std::vector<uint8_t> stream(300);
    applyResourceCipher(packageName, stream.data(), stream.size());
    EXPECT_EQ(std::vector<uint8_t>(stream.begin(), stream.begin() + 8),
              (std::vector<uint8_t>{0x8f, 0xce, 0x63, 0xfc, 0x71, 0x6b, 0x8e, 0x34}));
    EXPECT_EQ(std::vector<uint8_t>(stream.begin() + 256, stream.begin() + 260),
              (std::vector<uint8_t>{0x9c, 0x5d, 0x94, 0xfb}));
}

TEST_F(BigFileTest, PackagedFilesReadUnderTheirOwnNames) {
    EXPECT_EQ(read("ui/a.png"), "-");
    open();
    EXPECT_TRUE(bigFile->isHunXiao());
    EXPECT_EQ(read("ui/a.png"), "picture");
    EXPECT_EQ(files.fullPathForFilename("ui/a.png"), "assets/" + PackageWriter::storedName("ui/a.png"));
    EXPECT_EQ(read("ui/empty.txt"), "");
    EXPECT_EQ(read("ui/b.png"), "-");
    EXPECT_EQ(read("a"), "-") << "shorter than the package's prefix";
    EXPECT_EQ(bigFile->getWiseBnkFiles(), std::vector<std::string>{"main.bnk"});

    write(package + "plain.txt", "plain");
    EXPECT_EQ(read("plain.txt"), "plain");
    write(root + "patch/ui/a.png", "patched");
    files.addSearchPath(root + "patch", true);
    EXPECT_EQ(read("ui/a.png"), "patched");
}

TEST_F(BigFileTest, MusicIsAlwaysThatOfThePackageEvenOnAFullDisk) {
    // An earlier version of the app has left it there.
    write(device + "_efx/song.ogg", "decrypted");
    const FullDisk disk(0);
    open();
    EXPECT_EQ(read("sound/song.ogg"), "music");
    EXPECT_FALSE(std::filesystem::exists(device + "_efx"));
}

TEST_F(BigFileTest, AnUpdateBringsNewMusic) {
    open();
    EXPECT_EQ(read("sound/song.ogg"), "music");
    writer.addMusic("sound/song.ogg", "new music");
    open();
    EXPECT_EQ(read("sound/song.ogg"), "new music");
    write(root + "patch/sound/song.ogg", "patched");
    files.addSearchPath(root + "patch", true);
    EXPECT_EQ(read("sound/song.ogg"), "patched");
}

TEST_F(BigFileTest, UnreadableManifestsRedirectNothing) {
    java.answer("getPackageName", std::string("com.somebody.else"));
    open();
    EXPECT_EQ(read("ui/a.png"), "-");
    EXPECT_FALSE(bigFile->needDecode("assets/" + PackageWriter::storedName("ui/a.png")));

    write(package + "ui/a.png", "plain");
    ASSERT_TRUE(files.removeFile(package + "bin/Data/mainData"));
    open();
    EXPECT_FALSE(bigFile->isHunXiao());
    EXPECT_EQ(read("ui/a.png"), "plain");
}

TEST_F(BigFileTest, TheCipherHasItsKeyWithoutAManifest) {
    ASSERT_TRUE(files.removeFile(package + "bin/Data/mainData"));
    open();
    std::vector<uint8_t> stream(4);
    bigFile->rc4_crypt(stream.data(), stream.size());
    EXPECT_EQ(stream, (std::vector<uint8_t>{0x8f, 0xce, 0x63, 0xfc}));
}

TEST_F(BigFileTest, ThePackageOpensLaterWithTheRightName) {
    java.answer("getPackageName", std::string());
    write(package + "ui/a.png", "stray");
    open();
    EXPECT_EQ(read("ui/a.png"), "stray");

    java.answer("getPackageName", std::string(packageName));
    bigFile->setupPackName();
    bigFile->setupConfFileRoot();
    EXPECT_EQ(read("ui/a.png"), "picture");
    EXPECT_EQ(read("sound/song.ogg"), "music");
}

TEST_F(BigFileTest, AFileThatTheEngineDeciphersIsNotDecipheredAgain) {
    open();
    bigFile->decSingleFile(PackageWriter::storedName("ui/a.png"), device + "a.png");
    EXPECT_EQ(read(device + "a.png"), "picture");
}

TEST_F(BigFileTest, CacheKeepsFilesOfOneNameApart) {
    open(true);
    bigFile->saveDataToCache("a/x", {1});
    bigFile->saveDataToCache("b/x", {2});
    std::vector<uint8_t> data;
    EXPECT_TRUE(bigFile->getDataFromCache("a/x", &data));
    EXPECT_EQ(data, std::vector<uint8_t>{1});

    EXPECT_EQ(read("ui/a.png"), "picture");
    writer.addFile("ui/a.png", "changed");
    EXPECT_EQ(read("ui/a.png"), "picture");
    bigFile->clearDataCache();
    EXPECT_EQ(read("ui/a.png"), "changed");

    open(false);
    bigFile->saveDataToCache("a/x", {1});
    EXPECT_FALSE(bigFile->getDataFromCache("a/x", &data));
}

TEST(ResourceManifestTest, OddMembersAreLeftOut) {
    const auto manifest = ResourceManifest::parse(R"({
        "path": {"a": {"fileName": "x/y"}, "b": null, "c": 5, "d": {"fileName": ["x"]},
                 "f": {"fileName": "m/k7", "type": "music", "ext": "ogg"}},
        "decode": {"x/y": 0, "x/z": null},
        "bnk": ["a/b\\c.bnk", 5, "d.bnk"]})");
    ASSERT_TRUE(manifest);
    ASSERT_EQ(manifest->paths.size(), 2u);
    EXPECT_EQ(manifest->paths.at("a"), "x/y");
    EXPECT_EQ(manifest->enciphered, (std::unordered_set<std::string>{"x/y", "m/k7"}));
    EXPECT_EQ(manifest->banks, (std::vector<std::string>{"c.bnk", "d.bnk"}));

    EXPECT_FALSE(ResourceManifest::parse(""));
    EXPECT_FALSE(ResourceManifest::parse("[]"));
    EXPECT_TRUE(ResourceManifest::parse(R"({"path": [], "decode": 1, "bnk": {}})"));
}

}  // namespace
