#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "lumora/bake/OrvBakeSpineIO.h"

namespace google::protobuf {
class MessageLite;
}

/// A bake file that was opened for reading. It knows where the record of each animation lies, and either
/// keeps the whole file in memory or has the Java side read single records from it. An instance belongs to
/// one thread at a time, and to the main thread once it has been asked for a model.
class BakeFile {
public:
    enum class Access { Whole, Ranges };

    /// A file without animations, which stands for a missing one.
    BakeFile() = default;
    /// Opens the file with this full path. If it cannot be read or is damaged, it has no animations.
    BakeFile(std::string path, Access access);
    BakeFile(const BakeFile&) = delete;
    BakeFile& operator=(const BakeFile&) = delete;

    bool hasAnimations() const { return !records_.empty(); }
    /// Appends the name of every animation in the index.
    void fetchAnimations(std::vector<std::string>* names) const;
    /// Returns the model of an animation, which the file owns. It is built when it is first asked for.
    /// Returns null if the file has no such animation, or if that is damaged or cannot be read. The log then
    /// tells it once, and the next call tries again.
    OrvAnimationBakeModel* getAnimation(const std::string& name);

private:
    struct Range {
        int64_t offset = 0;
        int64_t length = 0;
        bool isWithin(int64_t end) const { return offset >= 0 && length >= 0 && length <= end - offset; }
    };

    /// Returns the place of the index, as the last eight bytes of the file give it.
    std::optional<Range> findIndex() const;
    bool parse(Range range, google::protobuf::MessageLite* message) const;
    bool read(const std::string& animation, OrvSpineBakeProto::OrvAnimationBakeModel* record) const;

    std::string path_;
    Access access_ = Access::Whole;
    std::vector<uint8_t> content_;  ///< the whole file; empty with Access::Ranges
    int64_t recordsEnd_ = 0;        ///< where the records end and the index begins
    std::unordered_map<std::string, Range> records_;
    OrvBakeSpineIO::Animations models_;  ///< those that were asked for
};
