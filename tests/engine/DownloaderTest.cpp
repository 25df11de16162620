/*
 * Runs the downloader against a server of its own and checks what is left on disk and which
 * handler hears of it. A test sets the server's answer, adds a download and steps frames until
 * enough ends have been recorded. The data is collected in a file with the temporary suffix, which
 * takes the target's place only on success. Failures come from the server, the size limit, the
 * target path or a disk that is made to look full.
 */
#include "engine/net/Downloader.h"

#include <cstring>
#include <filesystem>
#include <memory>

#include "tests/engine/EngineTest.h"
#include "tests/tools/FullDisk.h"
#include "tests/tools/Gzip.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/NearlyFullDisk.h"
#include "tests/tools/TemporaryFolder.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace engine {
namespace {

class DownloaderTest : public EngineTest {
protected:
    DownloaderTest() {
        downloader->onSuccess = [this](const DownloadTask& task) { ended.push_back(task.identifier); };
        // A failure becomes one string of identifier, code and internal code, such as "404 -2
        // 404", while a success is the bare identifier. One comparison with ended thus checks the
        // outcome, the codes and the order.
        downloader->onError = [this](const DownloadTask& task, int code, int internalCode,
                                     const std::string& text) {
            EXPECT_NE(text, "");
            ended.push_back(task.identifier + " " + std::to_string(code) + " " +
                            std::to_string(internalCode));
        };
    }

    std::vector<std::string> filesInFolder() const {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::directory_iterator(folder.path()))
            names.push_back(entry.path().filename());
        return names;
    }

    void waitFor(size_t downloads) {
        // Counts all entries since ended was last cleared, so a second wait in the same test asks
        // for 2. If the assertion fails it leaves only this helper, and the test goes on.
        ASSERT_TRUE(stage.stepUntil([&] { return ended.size() == downloads; }));
    }

    // Members are destroyed in reverse order, so the downloader goes before the folder and the
    // server that it uses.
    HttpServer server;
    TemporaryFolder folder;
    // Tests rely on these numbers: two parallel tasks leave one place free beside a hanging
    // download, and the answers of 4,000,001 bytes are one byte over the largest file.
    std::unique_ptr<Downloader> downloader = std::make_unique<Downloader>(Downloader::Options{
        .parallelTasks = 2, .timeout = 5s, .temporarySuffix = ".tmp", .largestFile = 4'000'000});
    /// The identifiers of the downloads that have ended, with their error codes.
    std::vector<std::string> ended;
};

TEST_F(DownloaderTest, AFileReplacesItsTargetWhenItIsComplete) {
    // The tail has its length given, since it begins with a zero byte that would otherwise end the
    // string. It shows that binary data arrives whole, 3,000,002 bytes in all.
    const std::string content = std::string(3'000'000, 'x') + std::string("\0\xff", 2);
    server.answer({.body = content});
    const std::string target = folder.write("file", "old");
    int64_t last = 0;
    downloader->onProgress = [&](const DownloadTask& task, int64_t received, int64_t expected) {
        EXPECT_EQ(task.identifier, "id");
        EXPECT_GE(received, last);
        EXPECT_EQ(expected, static_cast<int64_t>(content.size()));
        last = received;
    };
    downloader->add({server.url("/a b?\"c\""), target, "id"});
    // add only starts the work; handlers are called in the frames that follow.
    EXPECT_THAT(ended, IsEmpty());
    waitFor(1);
    EXPECT_THAT(ended, ElementsAre("id"));
    EXPECT_EQ(last, static_cast<int64_t>(content.size()));
    // Compared outside the matcher, so that a failure does not print megabytes of text.
    EXPECT_TRUE(folder.read("file") == content);
    EXPECT_THAT(filesInFolder(), ElementsAre("file"));
}

TEST_F(DownloaderTest, TheSizeMayBeUnknown) {
    downloader->onProgress = [](const DownloadTask&, int64_t received, int64_t expected) {
        EXPECT_EQ(received, 5);
        EXPECT_EQ(expected, 0);
    };
    server.answer({.raw = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nhello\r\n0\r\n\r\n"});
    downloader->add({server.url(), folder.path("chunks"), "chunks"});
    waitFor(1);
    EXPECT_EQ(folder.read("chunks"), "hello");
    // With neither a length nor chunks, the body ends where the server closes the connection, and
    // that must count as success.
    server.answer({.raw = "HTTP/1.1 200 OK\r\n\r\nhello"});
    downloader->add({server.url(), folder.path("rest"), "rest"});
    waitFor(2);
    EXPECT_EQ(folder.read("rest"), "hello");
}

TEST_F(DownloaderTest, ACompressedFileIsDecompressed) {
    server.answer({.body = gzip("hello"), .headers = {"Content-Encoding: gzip"}});
    downloader->add({server.url(), folder.path("file"), "file"});
    waitFor(1);
    EXPECT_EQ(folder.read("file"), "hello");
}

TEST_F(DownloaderTest, AFailedDownloadLeavesTheTargetAsItWas) {
    const std::string target = folder.write("file", "old");
    folder.makeFolder("folder");
    // The first field serves as trace, expected outcome and, up to its first space, identifier.
    // "cut" ends after half of its bytes. "bomb" is small on the wire and too large only once it
    // is decompressed, so the limit has to apply to the decompressed size. The last two have
    // targets that cannot be written: one lies in a folder that does not exist, the other is
    // itself a folder.
    const struct {
        const char* result;
        HttpServer::Answer answer;
        std::string target;
    } cases[] = {
        {"404 -2 404", {.status = 404, .body = "not found"}, target},
        {"cut -1 0", {.body = std::string(1000, 'a'), .cutAfter = 500}, target},
        {"large -1 27", {.body = std::string(4'000'001, 'a')}, target},
        {"bomb -1 27",
         {.body = gzip(std::string(4'000'001, 'a')), .headers = {"Content-Encoding: gzip"}},
         target},
        {"nowhere -3 2", {}, folder.path("missing/file")},
        {"folder -3 21", {}, folder.path("folder")},
    };
    for (const auto& [result, answer, path] : cases) {
        SCOPED_TRACE(result);
        server.answer(answer);
        // Each case then waits for one entry. The last case leaves its entry behind, which is why
        // the blocks below wait for 2, 3 and 4.
        ended.clear();
        downloader->add({server.url(), path, std::string(result, std::strchr(result, ' '))});
        waitFor(1);
        EXPECT_THAT(ended, ElementsAre(result));
    }
    {
        const FullDisk disk(100);
        server.answer({.body = std::string(1000, 'a')});
        downloader->add({server.url(), target, "full disk"});
        waitFor(2);
        EXPECT_EQ(ended.back(), "full disk -3 27");
    }
    {
        // The server still answers with 1000 bytes. With 999 bytes free beyond 50 MiB, storing
        // them would leave one byte less than 50 MiB, and that is refused.
        const NearlyFullDisk disk((50 << 20) + 999);
        downloader->add({server.url(), target, "nearly full disk"});
        waitFor(3);
        EXPECT_EQ(ended.back(), "nearly full disk -3 28") << "the player's progress needs the rest";
    }
    {
        // With exactly 50 MiB free there is no room for even one byte, so the download must fail
        // without a request to the server.
        const NearlyFullDisk disk(50 << 20);
        const size_t requests = server.requests().size();
        downloader->add({server.url(), target, "no room"});
        waitFor(4);
        EXPECT_EQ(ended.back(), "no room -3 28");
        EXPECT_EQ(server.requests().size(), requests);
    }
    EXPECT_EQ(folder.read("file"), "old");
    // The old file and the folder made above: no temporary file is left by any of the failures.
    EXPECT_EQ(filesInFolder().size(), 2u);
}

TEST_F(DownloaderTest, FurtherTasksWaitForTheirTurn) {
    // The hanging request holds one of the two places for the whole test, so a, b and c pass
    // through the other one after another, in the order they were added.
    server.answerBy([](const HttpServer::Request& request) {
        return HttpServer::Answer{.delay = request.path == "/hang" ? HttpServer::forever : 0h};
    });
    downloader->add({server.url("/hang"), folder.path("hanging"), "hanging"});
    for (const char* const name : {"a", "b", "c"})
        downloader->add({server.url(), folder.path(name), name});
    waitFor(3);
    EXPECT_THAT(ended, ElementsAre("a", "b", "c"));
}

TEST_F(DownloaderTest, AHandlerMayDestroyIt) {
    downloader->onSuccess = [this](const DownloadTask& task) {
        // Destroys the downloader from inside its own handler. The next line still uses the
        // captured pointer, so the handler has to stay alive until it returns.
        downloader.reset();
        ended.push_back(task.identifier);
    };
    downloader->add({server.url(), folder.path("a"), "a"});
    downloader->add({server.url(), folder.path("b"), "b"});
    waitFor(1);
    // The other one is cancelled: it removes its file, and no handler hears of it.
    EXPECT_TRUE(stage.stepUntil([this] { return !std::filesystem::exists(folder.path("b.tmp")); }));
    // Gives a late call of a handler some frames in which to show up.
    stage.step(10);
    EXPECT_EQ(ended.size(), 1u);
}

}  // namespace
}  // namespace engine
