/*
 * Picks one property list by the device's language when the object is constructed, and answers
 * every later lookup from the map read then. No lookup touches the file system or asks for the
 * language again.
 */
#include "Classes/DarvCore/QcoreLocalization.h"

#include "engine/app/Application.h"
#include "engine/files/FileUtils.h"

namespace {

// The result is a string literal, so it stays valid for the whole run.
const char* fileOf(engine::LanguageType language) {
    using enum engine::LanguageType;
    switch (language) {
        case Chinese:
            return "lan_chinese.plist";
        case French:
            return "lan_french.plist";
        case Italian:
            return "lan_italian.plist";
        case German:
            return "lan_german.plist";
        case Spanish:
            return "lan_spanish.plist";
        case Russian:
            return "lan_russian.plist";
        case Korean:
            return "lan_korean.plist";
        case Japanese:
            return "lan_japanese.plist";
        case Hungarian:
            return "lan_hungarian.plist";
        case Portuguese:
            return "lan_portuguese.plist";
        case Arabic:
            return "lan_arabic.plist";
        case Polish:
            return "lan_polish.plist";
        case Turkish:
            return "lan_turkish.plist";
        case Ukrainian:
            return "lan_ukrainian.plist";
        case Romanian:
            return "lan_romanian.plist";
        case Bulgarian:
            return "lan_bulgarian.plist";
        case Thai:
            return "lan_thai.plist";
        case Hindi:
            return "lan_hindi.plist";
        case Malay:
            return "lan_malay.plist";
        case Indonesian:
            return "lan_indonesian.plist";
        case Vietnamese:
            return "lan_vietnamese.plist";
        case Tagalog:
            return "lan_filipino.plist";
        // These languages share the English file, as does any value that matches no case. With no
        // default label, a compiler that checks enum switches can report a language that was added
        // without a decision here.
        case English:
        case Dutch:
        case Norwegian:
            break;
    }
    return "lan_english.plist";
}

}  // namespace

QcoreLocalization::QcoreLocalization()
    : texts_(engine::FileUtils::getInstance()->getValueMapFromFile(
          fileOf(engine::Application::getCurrentLanguage()))) {}

std::string QcoreLocalization::getString(const std::string& key) const {
    // Uses find() because operator[] would insert the missing key and is not available on a const
    // map. Callers cannot tell an unknown key from a translation that is itself empty.
    const auto found = texts_.find(key);
    return found == texts_.end() ? "" : found->second.asString();
}
