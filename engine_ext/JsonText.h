#pragma once

#include <string>
#include <string_view>

#include <nlohmann/json_fwd.hpp>

/// Replaces `*value` with the parsed text and returns true. Returns false, and sets `*value` to null, if the
/// text is not valid JSON, is nested too deeply to be written again, or has more than 500,000 values. Never
/// throws.
bool parseJsonText(std::string_view text, nlohmann::json* value);
bool parseJsonText(std::string_view text, nlohmann::ordered_json* value);

/// Returns why parseJsonText() refuses a text, with the line and column of a mistake, for the log. Returns ""
/// if it accepts the text.
std::string findJsonFault(std::string_view text);

/// Serializes `value` on one line with a space after each comma and colon, which is the format of the game's
/// stored JSON: {"a": 1, "b": [true, null]}. Object members are sorted by name, fractions have 17 significant
/// digits, whole numbers have no decimal point, and a number that is not finite becomes null. Malformed UTF-8
/// becomes U+FFFD.
std::string spacedJsonText(const nlohmann::json& value);

/// Does the same without any blanks, which is the format that servers are sent: {"a":1,"b":[true,null]}. The
/// members of an ordered_json keep their order.
std::string compactJsonText(const nlohmann::json& value);
std::string compactJsonText(const nlohmann::ordered_json& value);
