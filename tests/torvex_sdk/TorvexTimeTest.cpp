/*
 * Checks how TorvexTime corrects the device's clock with the time of an NTP server. A small UDP
 * server runs on a thread of its own at the loopback address, and its port reaches the code under
 * test through app.txt, which is written before the TorvexTime instance is first used. The
 * engine's clock moves just when a test moves it, whereas the network answers in real time. Tests
 * therefore poll for an answer before they check the result.
 */
#include "torvex_sdk/TorvexClass/config/TorvexTime.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <thread>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"

using namespace std::chrono_literals;

namespace {

// NTP counts seconds from 1900, Unix time from 1970. Between them lie 70 years with 17 leap days:
// (70 * 365 + 17) * 86,400 = 2,208,988,800.
constexpr uint32_t secondsFrom1900To1970 = 2'208'988'800;
// The engine's clock starts at this time, so results can be compared with it exactly.
constexpr auto now = FakeClock::start.count();

/// A socket at a free port of the loopback address.
class LocalSocket {
public:
    LocalSocket() {
        // The address asks for port 0, which lets the system choose a free one. `getsockname` then
        // writes the chosen port back into `address`, where others read it.
        EXPECT_EQ(::bind(number, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        socklen_t length = sizeof address;
        ::getsockname(number, reinterpret_cast<sockaddr*>(&address), &length);
    }
    ~LocalSocket() { ::close(number); }

    // The socket must be declared before the address and opened here, because the constructor's
    // body binds it.
    const int number = ::socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
};

/// Returns a time server's reply that tells `since1900`.
std::string replyWith(uint32_t since1900) {
    std::string reply(48, '\0');
    // The seconds stand in bytes 40 to 43, highest byte first. 2,208,988,800 is 0x83AA7E80 and
    // gives 83, AA, 7E, 80.
    for (int i = 0; i < 4; i++)
        reply[40 + i] = static_cast<char>(since1900 >> (24 - 8 * i));
    return reply;
}

/// A time server on the loopback address. It answers every request with the same bytes.
class NtpServer {
public:
    explicit NtpServer(std::string reply) : reply_(std::move(reply)) {}
    ~NtpServer() {
        // The thread blocks in `recvfrom`, so an empty datagram wakes it. The flag must be set
        // first, or the thread would take the datagram for a request and block again, and `join`
        // would not return.
        isStopping_ = true;
        const LocalSocket caller;
        ::sendto(caller.number, "", 0, 0, reinterpret_cast<sockaddr*>(&socket_.address),
                 sizeof socket_.address);
        thread_.join();
    }

    // The address holds the port in network byte order, which is turned into the host's order
    // here.
    int port() const { return ntohs(socket_.address.sin_port); }
    int requestCount() const { return requestCount_; }

private:
    void serve() {
        while (true) {
            char request[100];
            sockaddr_in client;
            socklen_t length = sizeof client;
            const ssize_t size = ::recvfrom(socket_.number, request, sizeof request, 0,
                                            reinterpret_cast<sockaddr*>(&client), &length);
            if (isStopping_)
                return;
            // A request has 48 bytes: 0x1b and then 47 zeros.
            EXPECT_EQ(std::string(request, size), '\x1b' + std::string(47, '\0'));
            // Counted before the reply is sent, so a test that has seen the answer's effect also
            // sees its request in the count.
            requestCount_++;
            // Somebody else tries to set the clock first.
            const std::string forged = replyWith(secondsFrom1900To1970 + 1);
            // The stranger has a port of its own and sends first. A client that took a reply from
            // any sender would read the time 1 instead of the server's.
            const LocalSocket stranger;
            ::sendto(stranger.number, forged.data(), forged.size(), 0, reinterpret_cast<sockaddr*>(&client),
                     length);
            ::sendto(socket_.number, reply_.data(), reply_.size(), 0, reinterpret_cast<sockaddr*>(&client),
                     length);
        }
    }

    const std::string reply_;
    LocalSocket socket_;
    std::atomic<bool> isStopping_ = false;
    std::atomic<int> requestCount_ = 0;
    // Declared last, because the thread starts at once and uses the members above, which must
    // exist by then.
    std::thread thread_{[this] { serve(); }};
};

class TorvexTimeTest : public testing::Test {
protected:
    void useServer(const NtpServer& server) {
        assets_.write("app.txt", "version = 3\n[server]\nntp_host = 127.0.0.1\nntp_port = " +
                                     std::to_string(server.port()) + "\n");
    }

    /// Waits for another thread, while the engine stands still. Returns false if that takes too long.
    static bool waitUntil(const std::function<bool()>& isDone) {
        // Sleeps up to 10,000 times for a millisecond, which makes at least ten seconds before it
        // gives up.
        for (int i = 0; i < 10'000 && !isDone(); i++)
            std::this_thread::sleep_for(1ms);
        return isDone();
    }

    TestAssets assets_;
    FakeJavaSide java_;
    SteppedEngine engine_;
};

TEST_F(TorvexTimeTest, TheDevicesClockIsPreferredWhileItIsNearlyRight) {
    // Up to 3 seconds either way the device's time stays, and from 4 on the server's counts. The
    // clock stands at noon, so -4 gives 11:59:56 and thus hour 11, while -3 keeps hour 12.
    for (const int difference : {-4, -3, 0, 3, 4}) {
        TorvexTimeInfo info;
        updateTimeInfo(&info, now + difference);
        const bool isOff = std::abs(difference) == 4;
        EXPECT_EQ(info.isCalibrated, isOff) << difference;
        EXPECT_EQ(info.timestamp, isOff ? now + difference : now) << difference;
        EXPECT_EQ(info.utc.tm_hour, difference == -4 ? 11 : 12);
    }
}

TEST_F(TorvexTimeTest, ReadsTheServersTimeOrFails) {
    struct Case {
        std::string reply;
        bool isValid;
        int64_t seconds;
    };
    // The count since 1900 has 32 bits and wraps around. One second less than the 1970 value
    // therefore reads as 4,294,967,295 and not as -1. A reply of 47 bytes and a time of 0 are
    // refused, and `seconds` then keeps its -1.
    const Case cases[] = {
        {replyWith(secondsFrom1900To1970), true, 0},
        {replyWith(secondsFrom1900To1970 - 1), true, 4'294'967'295},
        {replyWith(uint32_t(now + secondsFrom1900To1970)), true, now},
        {replyWith(uint32_t(now + secondsFrom1900To1970)).substr(0, 47), false, -1},
        {replyWith(0), false, -1},
    };
    for (const Case& expected : cases) {
        const NtpServer server(expected.reply);
        int64_t seconds = -1;
        EXPECT_EQ(queryNtpTime("127.0.0.1", server.port(), &seconds), expected.isValid);
        EXPECT_EQ(seconds, expected.seconds);
    }
}

TEST_F(TorvexTimeTest, CountsOnFromTheServersTimeWhateverTheDeviceSays) {
    const NtpServer server(replyWith(uint32_t(now + 1000 + secondsFrom1900To1970)));
    useServer(server);
    TorvexTime* const time = TorvexTime::getInstance();
    EXPECT_EQ(time->getTimeInfo().timestamp, now);

    time->calibrateTime();
    ASSERT_TRUE(waitUntil([&] { return time->getTimeInfo().isSynced; }));
    // The server was 1000 seconds ahead, and 10 more pass, which makes now + 1010. Setting the
    // wall clock to 5 must change the client's time alone.
    engine_.clock().advance(10s);
    engine_.clock().setWallTime(5s);
    const TorvexTimeInfo info = time->getTimeInfo();
    EXPECT_EQ(info.timestamp, now + 1010);
    EXPECT_EQ(info.clientTimestamp, 5);
    EXPECT_TRUE(info.isCalibrated);
}

TEST_F(TorvexTimeTest, AsksAgainAfterAFailure) {
    // A time of 0 is refused, so the time stays unknown and the requests go on.
    const NtpServer server(replyWith(0));
    useServer(server);
    TorvexTime::getInstance();
    EXPECT_TRUE(waitUntil([&] {
        // The engine has to be stepped while waiting, since no tick comes by itself. Three
        // requests show that it goes on asking after a second failure too.
        engine_.step(1, 100);
        return server.requestCount() >= 3;
    }));
}

TEST_F(TorvexTimeTest, AsksAgainAtEveryFifthTickOnceItKnowsTheTime) {
    const NtpServer server(replyWith(uint32_t(now + secondsFrom1900To1970)));
    useServer(server);
    TorvexTime* const time = TorvexTime::getInstance();
    engine_.step(1, 100);
    ASSERT_TRUE(waitUntil([&] { return time->getTimeInfo().isSynced; }));
    // From now on the server is wrong, which tells when it was asked.
    engine_.clock().advance(50s);
    // The server's fixed answer is now 50 seconds behind the device, but four ticks must pass
    // without a request. The fifth one asks, and the difference then shows as a calibration.
    for (int tick = 0; tick < 4; tick++)
        engine_.step(1, 100);
    EXPECT_EQ(server.requestCount(), 1);
    EXPECT_FALSE(time->getTimeInfo().isCalibrated);
    engine_.step(1, 100);
    EXPECT_TRUE(waitUntil([&] { return time->getTimeInfo().isCalibrated; }));
    EXPECT_EQ(server.requestCount(), 2);
}

}  // namespace
