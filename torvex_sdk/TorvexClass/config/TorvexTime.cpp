/*
 * Tells the time by adding what the steady clock has counted to a known starting time. The start
 * is a Base, first taken from the device's clock and later replaced when a time server answers. A
 * timer on the main scheduler runs tick(), which calls calibrateTime(), which passes the blocking
 * NTP query to a worker thread. The worker hands its result back through countFrom(), and since
 * getTimeInfo() may run on any thread, a mutex guards the Base.
 */
#include "torvex_sdk/TorvexClass/config/TorvexTime.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>
#include <memory>

#include "engine/app/MainThread.h"
#include "engine/schedule/Clock.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

constexpr float tickSeconds = 100;
/// Once the server has answered, the timer asks it again at every fifth tick.
constexpr int ticksPerQuery = 5;

// Owns one UDP socket and closes it when the scope ends. Copying is forbidden, as two owners would
// close the same number twice.
class Socket {
public:
    Socket() : number_(::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {}
    Socket(const Socket&) = delete;
    ~Socket() {
        if (isOpen())
            ::close(number_);
    }
    bool isOpen() const { return number_ >= 0; }
    int number() const { return number_; }

private:
    const int number_;
};

/// Makes the socket talk with this server only: datagrams from elsewhere do not reach it.
bool connectTo(const std::string& host, int port, const Socket& socket) {
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_DGRAM;
    addrinfo* found = nullptr;
    // The name lookup may block, and the timeout in waitForReply() does not cover it, so this
    // belongs on the worker thread.
    if (::getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        return false;
    // Frees the address list on return. Only its first address is tried.
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, ::freeaddrinfo);
    return ::connect(socket.number(), found->ai_addr, found->ai_addrlen) == 0;
}

bool waitForReply(const Socket& socket) {
    constexpr int timeoutMilliseconds = 5000;
    pollfd waited{socket.number(), POLLIN, 0};
    const int ready = ::poll(&waited, 1, timeoutMilliseconds);
    if (ready < 0)
        torvex::sdkLog().error("poll 调用失败: {}", std::strerror(errno));
    if (ready == 0)
        torvex::sdkLog().error("接收 NTP 响应超时");
    // A positive result can also mean an error on the socket. The length check on recv() in
    // queryNtpTime() catches that case.
    return ready > 0;
}

}  // namespace

TorvexTime* TorvexTime::getInstance() {
    static auto* const instance = new TorvexTime();
    return instance;
}

TorvexTime::TorvexTime() : base_{getClientTimestamp(), engine::Clock::current().steadyMicroseconds(), false} {
    engine::mainScheduler().schedule([this](float) { tick(); }, this, tickSeconds, false,
                                     "TorvexTimeCalibrateTime");
}

TorvexTimeInfo TorvexTime::getTimeInfo() const {
    const Base base = getBase();
    // The copy keeps the time and its steady reading together. If the base is 1000 s at a steady
    // reading of 5'000'000 and the reading is now 12'900'000, then 7 whole seconds have passed and
    // the result is 1007.
    const int64_t passed = engine::Clock::current().steadyMicroseconds() - base.steadyMicroseconds;
    TorvexTimeInfo info;
    updateTimeInfo(&info, base.timestamp + passed / 1'000'000);
    info.isSynced = base.isSynced;
    return info;
}

int64_t TorvexTime::getClientTimestamp() {
    return engine::wallTime();
}

void TorvexTime::calibrateTime() {
    const TorvexAppConfig* const config = TorvexAppConfig::getInstance();
    const std::string host = config->getNtpHost();
    // The host is tested first, so the flag is not set when there is nothing to ask. exchange()
    // tests and sets in one step, which leaves room for one query at a time.
    if (host.empty() || isQuerying_.exchange(true))
        return;
    worker_.run([this, host, port = config->getNtpPort()] {
        int64_t seconds = 0;
        const bool hasAnswered = queryNtpTime(host, port, &seconds);
        // Cleared before the return for a failure, or one failed query would block all later ones.
        isQuerying_ = false;
        if (!hasAnswered)
            return;
        TorvexTimeInfo info;
        updateTimeInfo(&info, seconds);
        // If the server says 1000 and the device 1002, the clock counts on from 1002; if the
        // device says 1010, from 1000.
        countFrom({info.timestamp, engine::Clock::current().steadyMicroseconds(), true});
    });
}

void TorvexTime::tick() {
    // Until the first answer each tick asks, so every 100 seconds. After that the count goes from
    // 1 to 5 over four ticks and the fifth asks again, so every 500 seconds.
    if (getBase().isSynced && tickCount_ < ticksPerQuery) {
        tickCount_++;
        return;
    }
    calibrateTime();
    tickCount_ = 1;
}

void TorvexTime::countFrom(const Base& base) {
    const std::lock_guard lock(mutex_);
    base_ = base;
}

TorvexTime::Base TorvexTime::getBase() const {
    const std::lock_guard lock(mutex_);
    return base_;
}

bool queryNtpTime(const std::string& host, int port, int64_t* seconds) {
    constexpr size_t packetLength = 48;
    constexpr uint8_t clientRequest = 0x1B;  // Version 3, mode 3.
    constexpr size_t transmitTime = 40;
    constexpr uint32_t secondsFrom1900To1970 = 2'208'988'800;

    const Socket socket;
    if (!socket.isOpen()) {
        torvex::sdkLog().error("NTP socket 创建失败: {}", std::strerror(errno));
        return false;
    }
    // Only the first byte is set; the other 47 are zero.
    std::array<uint8_t, packetLength> packet{clientRequest};
    // The order matters: send() names no address, so the socket must be connected first. A reply
    // shorter than 48 bytes is refused.
    if (!connectTo(host, port, socket) ||
        ::send(socket.number(), packet.data(), packet.size(), 0) != packetLength || !waitForReply(socket) ||
        ::recv(socket.number(), packet.data(), packet.size(), 0) != packetLength)
        return false;

    // A server that does not know the time sends zeros.
    const auto time = packet.begin() + transmitTime;
    if (std::all_of(time, packet.end(), [](uint8_t byte) { return byte == 0; }))
        return false;
    // The bytes arrive with the highest first. A counter of 3'892'314'112 gives 1'683'325'312
    // after the subtraction. After the restart, a counter of 100 wraps around to 2'085'978'596,
    // which is still the right time.
    const uint32_t since1900 = uint32_t(time[0]) << 24 | time[1] << 16 | time[2] << 8 | time[3];
    // Subtracted with 32 bits, as the counter starts again in 2036.
    *seconds = since1900 - secondsFrom1900To1970;
    return true;
}

void updateTimeInfo(TorvexTimeInfo* info, int64_t serverSeconds) {
    constexpr int64_t toleratedSeconds = 3;
    info->clientTimestamp = engine::wallTime();
    // A difference of exactly 3 seconds still counts as agreement. The device's clock is read anew
    // in each call, so a player who moves it by an hour gets the counted time instead.
    info->isCalibrated = std::abs(serverSeconds - info->clientTimestamp) > toleratedSeconds;
    info->timestamp = info->isCalibrated ? serverSeconds : info->clientTimestamp;
    info->chosenTimestamp = info->timestamp;
    const std::time_t time = info->timestamp;
    ::gmtime_r(&time, &info->utc);
    ::localtime_r(&time, &info->local);
}
