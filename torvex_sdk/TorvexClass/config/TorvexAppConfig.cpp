/*
 * Loads settings from an INI text and answers typed lookups from the parsed document. The raw
 * lines are first checked for what the parser would drop, then the text is parsed, its version
 * compared and its values searched for mistakes. The constructor raises fatal assertions when
 * reading fails, while reload() fills a second document and swaps it in only if that one passes.
 * Lookups of numbers and flags share one template, which tells a real value from a default.
 */
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"

#include <cstdlib>
#include <optional>
#include <sstream>
#include <string_view>
#include <utility>

// Its conversions are for files that are not UTF-8.
#define SI_NO_CONVERSION
#include <SimpleIni.h>

#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/ProtectedServer.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

constexpr const char* fileName = "app.txt";
constexpr long fileVersion = 3;

/// Keeps the install's answer to getAdSourceStartAppVersion().
constexpr const char* adSourceVersionKey = "TorvexAppConfig_adSourceFirstSaveVersion_no1";
constexpr int undecided = -1;

/// Some editors put this in front of a text.
constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";

constexpr const char* commentMistake = "has a comment behind its value, which needs a line of its own";

/// Logs what is wrong with a key. The value is not shown, since some are secrets.
void reportMistake(const std::string& section, const char* key, const char* mistake) {
    torvex::logErrorOnce("\"{}\": {}\"{}\" {}.", fileName, section.empty() ? "" : "[" + section + "] ", key,
                         mistake);
}

/// An address may rightly hold the characters that start a comment, but no space before them.
bool hasComment(std::string_view value) {
    // Starts at 1 because each step looks at the character before. "5 ; five" is caught at index
    // 2, while "a#b" passes, since no blank stands before the sign.
    for (size_t i = 1; i < value.size(); i++) {
        if ((value[i] == ';' || value[i] == '#') && (value[i - 1] == ' ' || value[i - 1] == '\t'))
            return true;
    }
    return false;
}

/// Logs which lines the INI library skips. They are not shown, since a part of a secret may be among them.
void reportSkippedLines(const std::string& text) {
    // With the mark left in place, a first line "[app]" would not begin with "[" and would be
    // reported as lacking "=".
    std::istringstream lines(text.substr(text.starts_with(byteOrderMark) ? byteOrderMark.size() : 0));
    std::optional<std::string> end;  // the last line of a value of several lines, while there is one
    std::string line;
    for (int number = 1; std::getline(lines, line); number++) {
        const std::string_view content = engine::trim(line);
        const size_t equals = content.find('=');
        if (end) {
            if (content == *end)
                end.reset();
        } else if (content.empty() || content[0] == ';' || content[0] == '#') {
            continue;
        } else if (content[0] == '[') {
            if (content.find(']') == std::string_view::npos)
                torvex::logErrorOnce("\"{}\": Line {} is skipped, because it has no \"]\".", fileName,
                                     number);
        } else if (equals == std::string_view::npos) {
            torvex::logErrorOnce("\"{}\": Line {} is skipped, because it has no \"=\".", fileName, number);
        } else if (const std::string_view value = engine::trim(content.substr(equals + 1));
                   value.starts_with("<<<")) {
            // "key = <<<END" makes "END" the closing line. It is copied into a string because the
            // view points into `line`, which the next getline() overwrites.
            end = value.substr(3);
        }
    }
}

}  // namespace

struct TorvexAppConfig::Document {
    /// Returns false if the text is not in the form of an INI file.
    bool read(const std::string& text) {
        // The event log's private key has several lines.
        ini.SetMultiLine();
        reportSkippedLines(text);
        // The library's error codes are negative. SetMultiLine() has to come before this call, or
        // "<<<" would be read as an ordinary value.
        return ini.LoadData(text) >= SI_OK;
    }
    bool hasRightVersion() const { return ini.GetLongValue("", "version") == fileVersion; }

    /// Logs the mistakes that no getter can see. Returns false if a text of several lines has swallowed the
    /// sections below it.
    bool hasAllSections() const {
        bool hasAll = true;
        CSimpleIniA::TNamesDepend sections;
        ini.GetAllSections(sections);
        for (const CSimpleIniA::Entry& section : sections) {
            for (const auto& [key, value] : *ini.GetSection(section.pItem)) {
                const std::string_view text = value;
                // A text without its closing line runs on over the headers below, so a line in it
                // that begins with "[" gives it away. The loop still goes on, to log the mistakes
                // of the remaining keys.
                if (text.find("\n[") != std::string_view::npos) {
                    hasAll = false;
                    reportMistake(
                        section.pItem, key.pItem,
                        "has no end that stands alone in its line, so the sections below it are lost");
                } else if (hasComment(text)) {
                    reportMistake(section.pItem, key.pItem, commentMistake);
                }
            }
        }
        return hasAll;
    }

    /// Reads a value with one of the library's getters, which answer the default also for a text of the wrong
    /// form. That is logged.
    template <typename T>
    T get(T (CSimpleIniA::*getter)(const char*, const char*, T, bool*) const, const char* section,
          const char* key, T fallback, const char* mistake) const {
        if (!section || !key)
            return fallback;
        // Asking with two defaults shows whether the file decides: a real value comes back the
        // same both times. For a long, "12" gives 12 and 12, while "12x" gives 0 and 1 and so ends
        // at the fallback. A single call could not tell a stored 0 from a default 0.
        const T value = (ini.*getter)(section, key, T(0), nullptr);
        if (value == (ini.*getter)(section, key, T(1), nullptr))
            return value;
        // A missing key gives "" here and is not logged, since leaving a key out is allowed.
        const std::string_view text = ini.GetValue(section, key, "");
        if (!text.empty())
            reportMistake(section, key, hasComment(text) ? commentMistake : mistake);
        return fallback;
    }

    CSimpleIniA ini;
};

TorvexAppConfig* TorvexAppConfig::getInstance() {
    static TorvexAppConfig* const instance = new TorvexAppConfig();
    return instance;
}

TorvexAppConfig::TorvexAppConfig() : document_(std::make_unique<Document>()) {
    const std::string text = engine::FileUtils::getInstance()->getStringFromFile(fileName);
    TXASSERT(!text.empty(), "未能读取app.txt配置文件", AssertLevel::Fatal);
    TXASSERT(document_->read(text), "解析app.txt有误", AssertLevel::Fatal);
    TXASSERT(document_->hasRightVersion(), "当前SDK需要版本号为3的配置文件，请查看文档", AssertLevel::Fatal);
    // The result is not used: lost sections are logged here, but the document stays in use,
    // whereas reload() refuses such a file.
    document_->hasAllSections();
}

TorvexAppConfig::~TorvexAppConfig() = default;

void TorvexAppConfig::reload() {
    auto document = std::make_unique<Document>();
    // The version is looked up only after the text was parsed, and an empty text fails there, as
    // its version reads as 0. The move frees the earlier document, so no getter may be running at
    // that moment.
    if (document->read(engine::FileUtils::getInstance()->getStringFromFile(fileName)) &&
        document->hasRightVersion() && document->hasAllSections())
        document_ = std::move(document);
    else
        torvex::sdkLog().error("{} is not usable any more, so the earlier settings stay.", fileName);
}

std::string TorvexAppConfig::getConfigStringValue(const char* section, const char* key,
                                                  const std::string& fallback) const {
    // A key that is present with an empty value gives "", not the fallback. The returned string is
    // a copy, so it outlives a reload().
    return section && key ? document_->ini.GetValue(section, key, fallback.c_str()) : fallback;
}

bool TorvexAppConfig::getConfigBoolValue(const char* section, const char* key, bool fallback) const {
    return document_->get(&CSimpleIniA::GetBoolValue, section, key, fallback, "is neither true nor false");
}

long TorvexAppConfig::getConfigLongValue(const char* section, const char* key, long fallback) const {
    return document_->get(&CSimpleIniA::GetLongValue, section, key, fallback, "is no whole number");
}

double TorvexAppConfig::getConfigDoubleValue(const char* section, const char* key, double fallback) const {
    return document_->get(&CSimpleIniA::GetDoubleValue, section, key, fallback, "is no number");
}

int TorvexAppConfig::getInt(const char* section, const char* key, int fallback) const {
    return static_cast<int>(getConfigLongValue(section, key, fallback));
}

std::string TorvexAppConfig::getServerUrl(const std::string& server, const std::string& path) const {
    const std::string address = getServerAddress(server);
    return !address.empty() && isProtectedServer(address) ? address + path : std::string();
}

std::string TorvexAppConfig::getLoggingUploadUrl() const {
    const std::string address = getConfigStringValue(eventLog, "upload_url");
    return !address.empty() && isProtectedServer(address) ? address : std::string();
}

std::set<int> TorvexAppConfig::getAdTestGroup() const {
    std::set<int> groups;
    std::istringstream text(getConfigStringValue("ab_test", "group"));
    // "3, 1,3" gives {1, 3}: atoi() skips the blank, and the set drops the repetition. A missing
    // key leaves the set empty.
    for (std::string group; std::getline(text, group, ',');)
        groups.insert(std::atoi(group.c_str()));
    return groups;
}

std::string TorvexAppConfig::getGoogleS2SDeviceToken() const {
    const std::string token = getConfigStringValue("gs2s", "googleS2SToken");
    TXASSERT(!token.empty(), "请在app.ini中配置google s2s的token", AssertLevel::Fatal);
    return token;
}

std::string TorvexAppConfig::getGoogleS2SLinkId() const {
    const std::string linkId = getConfigStringValue("gs2s", "googleS2SLinkId");
    TXASSERT(!linkId.empty(), "请在app.ini中配置google s2s的link id", AssertLevel::Fatal);
    return linkId;
}

int TorvexAppConfig::getAdSourceStartAppVersion() const {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    int version = settings->getIntegerForKey(adSourceVersionKey, undecided);
    // Asks the store first, then the file, then the running version. If the file names none and
    // version 120 runs, 120 is stored, and after an update to 130 the answer is still 120. Later
    // changes of the file do not reach this install.
    if (version == undecided) {
        version = getInt("", "adSourceStartAppVersion", undecided);
        if (version == undecided)
            version = TorvexPlatform::getAppVersion();
        settings->setIntegerForKey(adSourceVersionKey, version);
        settings->flush();
    }
    return version;
}
