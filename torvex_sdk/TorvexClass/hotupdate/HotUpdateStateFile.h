#pragma once

#include <string>

namespace google::protobuf {
class MessageLite;
}

namespace TXHotUpdate {

/// Replaces the file with a record. Returns false after a failure, which is logged and leaves the file as it
/// was.
bool serializeHotUpdateState(const google::protobuf::MessageLite& record, const std::string& path);

/// Fills the record from a file. Returns false if there is none, or if it cannot be read or is damaged, which
/// is logged; the record then holds what came before the damage.
bool deserializeHotUpdateState(google::protobuf::MessageLite* record, const std::string& path);

}  // namespace TXHotUpdate
