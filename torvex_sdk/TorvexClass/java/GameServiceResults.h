#pragma once

#include <cstdint>
#include <string>

// The Java side's answers to requests for a saved game and for the login to the game service. It decides what
// the numbered members mean.
namespace TorvexSDK {

struct SaveSnapshotResult {
    bool success = false;
    std::string text1;
    int64_t number1 = 0;
    bool flag = false;
    /// The saved game. It may hold any bytes.
    std::string data;
    std::string text2;
    int64_t number2 = 0;
    int64_t number3 = 0;
    int64_t number4 = 0;
};

struct LoadSnapshotResult {
    bool success = false;
    std::string text1;
    std::string text2;
    std::string text3;
    int64_t number1 = 0;
    int64_t number2 = 0;
    /// The saved game. It may hold any bytes.
    std::string data;
};

struct ThirdPartyLogInResult {
    bool success = false;
    std::string text;
};

}  // namespace TorvexSDK
