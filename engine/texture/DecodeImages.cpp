#include "engine/texture/DecodeImages.h"

#include <deque>
#include <future>

namespace engine {

namespace {

// Most phones have eight cores. It also limits how many decoded images are in memory at a time.
constexpr size_t decoders = 8;

}  // namespace

void decodeImages(const std::vector<std::string>& files, RefPtr<Image> (*decode)(const std::string& file),
                  const std::function<void(size_t index, const Image& image)>& take) {
    std::deque<std::future<RefPtr<Image>>> images;
    size_t next = 0;
    // If the system refuses a thread, get() decodes the image here.
    for (size_t i = 0; i < files.size(); ++i) {
        for (; next < files.size() && images.size() < decoders; ++next)
            images.push_back(std::async(decode, files[next]));
        take(i, *images.front().get());
        images.pop_front();
    }
}

}  // namespace engine
