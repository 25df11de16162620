#pragma once

#include <string>

namespace google::protobuf {
class MessageLite;
}

namespace TXHotUpdate {

/// Replaces the file with a record. After a failure, which is logged, the file is as it was.
void serializeHotUpdateState(const google::protobuf::MessageLite& record, const std::string& path);

/// Fills the record from a file. Returns false if the file cannot be read or is damaged; the record then
/// holds what came before the damage.
bool deserializeHotUpdateState(google::protobuf::MessageLite* record, const std::string& path);

}  // namespace TXHotUpdate
