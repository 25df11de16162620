/*
 * Converts a merge area's state to JSON and back. Reading starts from the defaults and checks each
 * value's type, so damaged or incomplete data gives a usable state instead of an error. Both
 * directions spell out the same keys, so a new field has to be added to both.
 */
#include "engine_ext/texmerge/ModAreaDat.h"

#include <cmath>

#include <nlohmann/json.hpp>

#include "engine_ext/texmerge/Json11Utils.h"

using nlohmann::json;

namespace mtp {

namespace {

std::string textOf(const json& value) {
    return value.is_string() ? value.get<std::string>() : std::string();
}

bool isTrue(const json& value) {
    return value.is_boolean() && value.get<bool>();
}

std::set<std::string> namesOf(const json& value) {
    std::set<std::string> names;
    json2SetString(value, &names);
    return names;
}

AreaStatus statusOf(int number) {
    const auto status = static_cast<AreaStatus>(number);
    // Any number other than those of Merged and Merging becomes NotMerged, so the area is merged
    // anew rather than left in an unknown state.
    return status == AreaStatus::Merged || status == AreaStatus::Merging ? status : AreaStatus::NotMerged;
}

/// Calls `read` with the name and the fields of each member of `*document`'s object `key`.
template <typename Read>
void forEachMember(Json11Utils* document, const char* key, Read read) {
    const json& members = document->getJsonForKey(key);
    // items() would also walk through an array and pass its indexes as names, so anything but an
    // object is skipped.
    if (!members.is_object())
        return;
    for (const auto& [name, value] : members.items())
        read(name, value);
}

}  // namespace

void ModAreaDat::initWithJson(const json& json) {
    *this = {};
    Json11Utils document;
    document.initWithJson(json);
    status = statusOf(document.getIntegerForKey("status", 0));
    version = document.getIntegerForKey("version", 0);
    scale = document.getFloatForKey("scale", 1);
    // A number beyond the range of a float would arrive as infinity. The scale is part of the page
    // names, so an unusable one must not get through.
    if (!std::isfinite(scale) || scale <= 0)
        scale = 1;
    plist = namesOf(document.getJsonForKey("plist"));
    sigleFrameNames = namesOf(document.getJsonForKey("sigleFrameNames"));

    forEachMember(&document, "oldFntInfo", [this](const std::string& font, const auto& value) {
        Json11Utils fields;
        fields.initWithJson(value);
        oldFntInfo[font] = {textOf(fields.getJsonForKey("newFntName")),
                            isTrue(fields.getJsonForKey("needPickFnt"))};
    });
    forEachMember(&document, "newFntInfo", [this](const std::string& font, const auto& value) {
        Json11Utils fields;
        fields.initWithJson(value);
        NewFNTData& data = newFntInfo[font];
        data.isMerged = isTrue(fields.getJsonForKey("isMerged"));
        // The characters are stored as one UTF-8 text. If it is missing, the set stays empty and
        // canBeUsed() is false, even if the font is marked as made.
        stringInsertToUtf32CodePoint(textOf(fields.getJsonForKey("charSet")), &data.charSet);
    });
    forEachMember(&document, "rawPlistInfo", [this](const std::string& sheet, const auto& frames) {
        rawPlistInfo[sheet] = namesOf(frames);
    });
    forEachMember(&document, "sources", [this](const std::string& file, const auto& checksum) {
        // A damaged checksum is kept as -1 instead of dropping the file, because
        // ModArea::checkSources() takes an empty list for the state of an earlier build. The word
        // "template" is needed since the type of `checksum` is a template parameter of the lambda.
        sources[file] = checksum.is_number_integer() ? checksum.template get<int64_t>() : -1;
    });
}

json ModAreaDat::dump2Obj() const {
    // Without json::object(), an area without fonts would store null here.
    json oldFonts = json::object();
    for (const auto& [name, font] : oldFntInfo)
        oldFonts[name] = {{"newFntName", font.newFntName}, {"needPickFnt", font.needPickFnt}};
    json newFonts = json::object();
    for (const auto& [name, font] : newFntInfo)
        newFonts[name] = {{"isMerged", font.isMerged}, {"charSet", codePointSetToUtf8String(font.charSet)}};
    // The library turns a braced list into an object only if each element is a pair that starts
    // with a string, so new entries must keep this form.
    return {{"status", static_cast<int>(status)},
            {"version", version},
            {"scale", scale},
            {"plist", plist},
            {"oldFntInfo", oldFonts},
            {"newFntInfo", newFonts},
            {"rawPlistInfo", rawPlistInfo},
            {"sigleFrameNames", sigleFrameNames},
            {"sources", sources}};
}

}  // namespace mtp
