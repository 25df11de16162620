#include "torvex_sdk/TorvexClass/tools/RequestProof.h"

#include "engine/base/Md5.h"

std::string makeRequestProof(std::string letters, const std::string& userId, const std::string& time) {
    letters.resize(3);
    const std::string text = letters[0] + userId + letters[1] + time + letters[2];
    return engine::md5(text.data(), text.size());
}
