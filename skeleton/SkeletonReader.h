#pragma once

#include <string>
#include <string_view>

namespace skeleton {

class AttachmentLoader;
class SkeletonData;
struct SkeletonDescription;

/// Loads SkeletonData from files. There is one subclass per file format; FORMAT.md describes both formats.
class SkeletonReader {
public:
    /// `loader` must outlive the reader.
    explicit SkeletonReader(AttachmentLoader& loader) : loader_(loader) {}
    virtual ~SkeletonReader() = default;

    /// Sets the factor that all lengths are multiplied by. The default is 1.
    void setScale(float scale) { scale_ = scale; }

    /// Loads a skeleton file. The release pool owns the result. Logs an error and returns null if the file is
    /// missing or malformed.
    SkeletonData* readFile(const std::string& file);
    /// Works like readFile(), but takes the file's content. Returns null if it is malformed; getError() then
    /// returns the reason.
    SkeletonData* read(std::string_view content);
    const std::string& getError() const { return error_; }

    /// Returns true unless this reader has rejected a file because of its version.
    bool isVersionAccepted() const { return versionAccepted_; }

    /// Parses `content` into `description` without validating the result. Returns false if the content is not
    /// in this reader's format; getError() then returns the reason.
    virtual bool parse(std::string_view content, SkeletonDescription* description) = 0;

protected:
    /// Returns whether this reader supports `version`, and records an error if it does not.
    bool acceptVersion(int version);

    std::string error_;

private:
    AttachmentLoader& loader_;
    float scale_ = 1;
    bool versionAccepted_ = true;
};

}  // namespace skeleton
