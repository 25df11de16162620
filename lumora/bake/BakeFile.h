#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace google::protobuf {
class MessageLite;
}
namespace OrvSpineBakeProto {
class OrvAnimationBakeModel;
}

/// A bake file that was opened for reading. It knows where the record of each animation lies, and either
/// keeps the whole file in memory or has the Java side read single records from it. An instance belongs to
/// one thread at a time.
class BakeFile {
public:
    enum class Access { Whole, Ranges };

    /// A file without animations.
    BakeFile() = default;
    /// Opens the file with this full path. If it is damaged, it has no animations.
    BakeFile(std::string path, Access access);

    /// Appends the name of every animation in the index.
    void fetchAnimations(std::vector<std::string>* names) const;
    bool contains(const std::string& animation) const { return records_.count(animation) > 0; }
    /// Reads the record of an animation that the file contains. Logs an error and returns false if it is
    /// damaged.
    bool read(const std::string& animation, OrvSpineBakeProto::OrvAnimationBakeModel* record) const;

private:
    struct Range {
        int64_t offset = 0;
        int64_t length = 0;
        bool isWithin(int64_t end) const { return offset >= 0 && length >= 0 && length <= end - offset; }
    };

    /// Returns the place of the index, as the last eight bytes of the file give it.
    std::optional<Range> findIndex() const;
    bool parse(Range range, google::protobuf::MessageLite* message) const;

    std::string path_;
    Access access_ = Access::Whole;
    std::vector<uint8_t> content_;  ///< the whole file; empty with Access::Ranges
    int64_t recordsEnd_ = 0;        ///< where the records end and the index begins
    std::unordered_map<std::string, Range> records_;
};
