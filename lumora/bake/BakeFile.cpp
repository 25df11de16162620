/*
 * Opens a bake file from its end: the last eight bytes give the place of the index, and the index
 * gives the place of each animation's record. The constructor reads only the index; getAnimation()
 * parses a record when it is first asked for and keeps the model. Both go through parse(), which
 * takes the bytes from memory or asks the Java side for them, depending on the access. Each range
 * is checked before it is parsed.
 */
#include "lumora/bake/BakeFile.h"

#include <cstring>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/LogOnce.h"
#include "engine/files/FileUtils.h"
#include "engine/java/JavaCall.h"
#include "lumora/proto/OrvSpineBakeProto.pb.h"

using engine::FileUtils;

namespace {

constexpr const char* binaryFileHelper = "com/brisvale/engine/BinaryFileHelper";
constexpr int debugPriority = 3;

/// The end of the file: two little-endian integers. They are never negative in a sound file.
struct Trailer {
    int32_t indexOffset = 0;
    int32_t indexLength = 0;
};
// The struct is filled by copying raw bytes, so it must have no padding.
static_assert(sizeof(Trailer) == 8);

std::optional<Trailer> readTrailer(const std::vector<uint8_t>& content) {
    if (content.size() < sizeof(Trailer))
        return std::nullopt;
    Trailer trailer;
    // Copied rather than cast, since the end of the content need not be aligned for an int32_t.
    std::memcpy(&trailer, content.data() + content.size() - sizeof trailer, sizeof trailer);
    return trailer;
}

std::optional<Trailer> readTrailerInJava(const std::string& path) {
    const std::vector<int32_t> numbers =
        engine::java::callInts(binaryFileHelper, "getLastTwoIntegers", {path});
    if (numbers.size() < 2)
        return std::nullopt;
    engine::platformLog(debugPriority, "tq test android info", "%d, %d", numbers[0], numbers[1]);
    return Trailer{numbers[0], numbers[1]};
}

}  // namespace

BakeFile::BakeFile(std::string path, Access access) : path_(std::move(path)), access_(access) {
    if (access == Access::Whole)
        content_ = FileUtils::getInstance()->getDataFromFile(path_);
    OrvSpineBakeProto::BakeDataIndex index;
    const std::optional<Range> place = findIndex();
    if (!place || !parse(*place, &index)) {
        engine::logOnce("%s: not a bake file, or damaged, or it cannot be read", path_.c_str());
        // The members keep their defaults, so the file simply has no animations.
        return;
    }
    // The records have to end where the index begins; read() refuses those that reach further.
    recordsEnd_ = place->offset;
    for (const auto& [animation, record] : index.dataindex())
        records_[animation] = {record.offset(), record.length()};
}

std::optional<BakeFile::Range> BakeFile::findIndex() const {
    const bool whole = access_ == Access::Whole;
    const std::optional<Trailer> trailer = whole ? readTrailer(content_) : readTrailerInJava(path_);
    if (!trailer)
        return std::nullopt;
    const int64_t size =
        whole ? static_cast<int64_t>(content_.size()) : FileUtils::getInstance()->getFileSize(path_);
    const Range index{trailer->indexOffset, trailer->indexLength};
    // The index must end before the trailer: in a file of 100 bytes, by byte 92. If the size is
    // below eight, the limit is negative and no range fits.
    return index.isWithin(size - int64_t(sizeof(Trailer))) ? std::optional(index) : std::nullopt;
}

bool BakeFile::parse(Range range, google::protobuf::MessageLite* message) const {
    const int length = static_cast<int>(range.length);
    // Requires a range that was checked, because nothing here compares it with the size of the
    // content.
    if (access_ == Access::Whole)
        return message->ParseFromArray(content_.data() + range.offset, length);
    const engine::java::Bytes bytes = engine::java::callBytes(
        binaryFileHelper, "loadData", {path_, static_cast<int32_t>(range.offset), length});
    // A short answer from Java counts as a failure, even if the part would parse.
    return bytes.size() == static_cast<size_t>(length) && message->ParseFromArray(bytes.data(), length);
}

void BakeFile::fetchAnimations(std::vector<std::string>* names) const {
    for (const auto& [animation, range] : records_)
        names->push_back(animation);
}

OrvAnimationBakeModel* BakeFile::getAnimation(const std::string& name) {
    if (const auto model = models_.find(name); model != models_.end())
        return model->second.get();
    if (!records_.contains(name))
        return nullptr;
    OrvSpineBakeProto::OrvAnimationBakeModel record;
    auto model = engine::adopt(new OrvAnimationBakeModel("", name));
    // A model that could not be filled completely is dropped here and never stored, so a later
    // call starts afresh.
    if (!read(name, &record) || !OrvBakeSpineIO::getInstance()->readAnimationBakeModel(record, model.get()))
        return nullptr;
    return models_.emplace(name, model).first->second.get();
}

bool BakeFile::read(const std::string& animation, OrvSpineBakeProto::OrvAnimationBakeModel* record) const {
    const Range& place = records_.at(animation);
    // The range is checked first, since parse() relies on it.
    if (place.isWithin(recordsEnd_) && parse(place, record))
        return true;
    if (access_ == Access::Ranges)
        engine::logOnce("tq test android getAnimationByName model_pb失败");
    engine::logOnce("%s: the record of \"%s\" is damaged or cannot be read", path_.c_str(),
                    animation.c_str());
    return false;
}
