/*
 * Converts a JSON skeleton into the binary format on the command line. The skeleton is first
 * loaded completely, with dummy pictures, so that nothing is written for one that parses but
 * cannot be built. The exit code is 2 for wrong usage, 1 for a failure and 0 for success.
 */
#include <cstdio>
#include <fstream>
#include <iterator>

#include "skeleton/AttachmentLoader.h"
#include "skeleton/JsonReader.h"
#include "skeleton/SkeletonData.h"
#include "skeleton/tools/BinaryWriter.h"

// Returns a dummy region for every image name, so that a skeleton can be validated without its atlas.
class AnyPicture : public skeleton::AttachmentLoader {
public:
    AnyPicture() {
        page_.size = {1, 1};
        region_.width = region_.height = 1;
        region_.originalSize = {1, 1};
    }
    Picture findPicture(const std::string& /*name*/) override { return {&page_, &region_}; }

private:
    skeleton::AtlasPage page_;
    skeleton::AtlasRegion region_;
};

int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "usage: skeleton_convert INPUT.json OUTPUT.skel\n");
        return 2;
    }
    std::ifstream input(arguments[1], std::ios::binary);
    // A file that cannot be opened gives an empty text, which read() rejects.
    const std::string text((std::istreambuf_iterator<char>(input)), std::istreambuf_iterator<char>());

    AnyPicture pictures;
    skeleton::JsonReader reader(pictures);
    skeleton::SkeletonDescription description;
    // read() does not hand out its description, so the text is parsed again to get one.
    if (!reader.read(text) || !reader.parse(text, &description)) {
        std::fprintf(stderr, "%s: %s\n", arguments[1], reader.getError().c_str());
        return 1;
    }
    std::ofstream output(arguments[2], std::ios::binary);
    output << skeleton::toBinary(description);
    // Flushes the buffer first, so that the check below also notices a failure of the last write.
    output.close();
    if (!output) {
        std::fprintf(stderr, "%s cannot be written\n", arguments[2]);
        return 1;
    }
    return 0;
}
