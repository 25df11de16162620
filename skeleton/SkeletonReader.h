#pragma once

#include <string>
#include <string_view>

namespace skeleton {

class AttachmentLoader;
class SkeletonData;
struct SkeletonDescription;

/// Makes skeleton data from files. There is a reader for each form; FORMAT.md tells both layouts.
class SkeletonReader {
public:
    /// `loader` must outlive the reader.
    explicit SkeletonReader(AttachmentLoader& loader) : loader_(loader) {}
    virtual ~SkeletonReader() = default;

    /// What all lengths are multiplied by; 1 at first.
    void setScale(float scale) { scale_ = scale; }

    /// Owned by the release pool; null, with a log line, when the file is missing or broken.
    SkeletonData* readFile(const std::string& file);
    /// The same from the content of a file. Null when it is broken; getError() tells why.
    SkeletonData* read(std::string_view content);
    const std::string& getError() const { return error_; }

    /// True at first; false once a file was refused for being of another version.
    bool isVersionAccepted() const { return versionAccepted_; }

    /// What the content says, as it stands and unchecked. False, with the reason in getError(), when it has
    /// not this reader's form.
    virtual bool parse(std::string_view content, SkeletonDescription* description) = 0;

protected:
    /// Refuses a version that this reader does not know.
    bool acceptVersion(int version);

    std::string error_;

private:
    AttachmentLoader& loader_;
    float scale_ = 1;
    bool versionAccepted_ = true;
};

}  // namespace skeleton
