/*
 * Obtains the access token that uploads carry and keeps it in memory. updateToken() drops an
 * expired token and calls _sendRequest() if none is left or the time for renewal has come. The
 * answer passes through _decryptData() and readReply(), which sets the token and its times
 * together. initInSingleThread() must come first, because it sets the address and the user before
 * it makes the first request.
 */
#include "torvex_sdk/TorvexClass/eventlog/OrvLogTokenHandle.h"

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Base64.h"
#include "engine/base/Strings.h"
#include "engine/net/HttpClient.h"
#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventLogger.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/RequestProof.h"

namespace orvlog {
namespace {

constexpr int statusOk = 200;

/// The longest reply that is decrypted, because that takes its time. A token has at most 2 KB.
constexpr size_t longestCipher = 16 << 10;

/// Keeps the sum of two times of a reply within range.
constexpr int64_t latestTime = int64_t{1} << 60;

/// Decrypts blocks of the key's size and joins them. `key` is a private key in PEM form. Returns "" if any
/// block fails.
std::string _rsaDecrypt(const std::vector<uint8_t>& cipher, const std::string& key) {
    // The BIO reads the key's text in place without a copy, so `key` must outlive it.
    const std::unique_ptr<BIO, decltype(&BIO_free)> memory(
        BIO_new_mem_buf(key.data(), static_cast<int>(key.size())), BIO_free);
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> rsa(
        PEM_read_bio_PrivateKey(memory.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
    // An unreadable key gives a null `rsa` and so a null context, which ends in the empty result
    // below.
    const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(
        rsa ? EVP_PKEY_CTX_new(rsa.get(), nullptr) : nullptr, EVP_PKEY_CTX_free);

    std::string text;
    bool isValid = context && EVP_PKEY_decrypt_init(context.get()) > 0;
    const size_t blockSize = isValid ? static_cast<size_t>(EVP_PKEY_get_size(rsa.get())) : 0;
    std::vector<uint8_t> plain(blockSize);
    // With a key of 256 bytes, a cipher of 512 is decrypted in two blocks, at 0 and 256.
    // std::min() keeps the last block within the cipher.
    for (size_t start = 0; isValid && start < cipher.size(); start += blockSize) {
        // Goes in as the room in `plain` and comes back as the length of the text, so it must be
        // set anew for each block.
        size_t size = plain.size();
        isValid = EVP_PKEY_decrypt(context.get(), plain.data(), &size, cipher.data() + start,
                                   std::min(blockSize, cipher.size() - start)) > 0;
        if (isValid)
            text.append(plain.begin(), plain.begin() + static_cast<std::ptrdiff_t>(size));
    }
    // OpenSSL keeps errors in a queue per thread. Those left by a failed block could mislead the
    // next user of OpenSSL on this thread.
    ERR_clear_error();
    return isValid ? text : std::string();
}

// A negative time becomes 0, which readReply() refuses.
int64_t timeOf(const Json& reply, const char* name) {
    return std::clamp<int64_t>(jsonInt64(reply, name), 0, latestTime);
}

}  // namespace

std::string OrvLogTokenHandle::_url;
std::string OrvLogTokenHandle::_userId;
std::string OrvLogTokenHandle::_token;
int64_t OrvLogTokenHandle::_prepareTime = 0;
int64_t OrvLogTokenHandle::_expiration = 0;
bool OrvLogTokenHandle::_isRequesting = false;
LogServicePause OrvLogTokenHandle::_pause;

void OrvLogTokenHandle::initInSingleThread() {
    _userId = TorvexFile::getInstance()->getRandomUUID();
    _url = TorvexAppConfig::getInstance()->getLoggingTokenUrl();
    updateToken();
}

// With a renewal time of 3000 and an expiration of 3600, a call at 3100 requests a new token while
// the old one stays in use; a call at 3601 drops the old one first.
void OrvLogTokenHandle::updateToken() {
    const int64_t now = engine::wallTime();
    if (_expiration < now)
        _token.clear();
    // The clock may have been set back since the token was dropped, so the times alone do not tell.
    if (_token.empty() || now >= _prepareTime)
        _sendRequest();
}

void OrvLogTokenHandle::replaceToken() {
    // Makes the renewal due at once. The old token stays until a new one arrives, unless it has
    // expired.
    _prepareTime = 0;
    updateToken();
}

std::string OrvLogTokenHandle::getToken() {
    // May start a request but does not wait for it, so the result is "" as long as there is no
    // token.
    updateToken();
    return _token;
}

void OrvLogTokenHandle::_sendRequest() {
    // A request that is skipped here is not remembered; the next call of updateToken() tries
    // again.
    if (_isRequesting || !_pause.isOver() || !TorvexPlatform::isNetworkAvailable())
        return;
    _isRequesting = true;
    engine::HttpRequest request;
    request.method = engine::HttpRequest::Method::Post;
    request.url = _url;
    request.headers = {"Content-Type: text/plain"};
    request.body = _makePostData();
    request.callback = _onRequestComleted;
    engine::HttpClient::getInstance()->send(std::move(request));
}

std::string OrvLogTokenHandle::_makePostData() {
    // Taken once, so that the timestamp and the proof are made from the same text.
    const std::string time = std::to_string(engine::wallTime());
    const std::string letters = TorvexAppConfig::getInstance()->getLoggingTokenLetters();
    return compactJsonText(Json{
        {"timestamp", time},
        {"user_id", _userId},
        {"validation", makeRequestProof(letters, _userId, time)},
    });
}

std::string OrvLogTokenHandle::_decryptData(const std::string& text) {
    const std::vector<uint8_t> cipher = engine::decodeBase64(text);
    if (cipher.size() > longestCipher)
        return {};
    return _rsaDecrypt(cipher, TorvexAppConfig::getInstance()->getLoggingTokenKey());
}

void OrvLogTokenHandle::_onRequestComleted(const engine::HttpResponse* response) {
    // Must be read before readReply() replaces the token.
    const bool hadToken = !_token.empty();
    if (response->status == statusOk && readReply(_decryptData(response->body))) {
        _pause.onSuccess();
        // Without a token, flushes have stored their records, so they are sent now. A mere renewal
        // held nothing up. _isRequesting is still set, which keeps getToken() from starting
        // another request during this flush.
        if (!hadToken)
            OrvEventLogger::getInstance()->forcedFlush();
    } else {
        _pause.onFailure();
        OrvEventLogger::onServiceFailed(_url, *response);
    }
    _isRequesting = false;
}

bool OrvLogTokenHandle::readReply(const std::string& text) {
    Json reply;
    parseJsonText(text, &reply);
    std::string token(engine::trim(jsonString(reply, "access_token")));
    const int64_t prepareTime = timeOf(reply, "timestamp_expire");
    const int64_t start = timeOf(reply, "timestamp_get");
    const int64_t duration = timeOf(reply, "expires_in");
    // Refused before any member is changed, so a bad reply leaves the current token in use.
    if (token.empty() || prepareTime == 0 || start == 0 || duration == 0)
        return false;
    // A new token is neither expired nor from the future. If it seems so, the device's clock is wrong.
    const int64_t now = engine::wallTime();
    // With a start of 1000, a duration of 3600 and a device clock at 500, the error is -500 and
    // the token expires at 4100, which is 3600 after now. At 1200 the clock lies within 1000 to
    // 4600, so nothing is shifted.
    const int64_t clockError = now < start || now > start + duration ? now - start : 0;
    _token = std::move(token);
    _prepareTime = prepareTime + clockError;
    _expiration = start + duration + clockError;
    return true;
}

}  // namespace orvlog
