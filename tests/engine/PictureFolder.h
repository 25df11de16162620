/*
 * Makes a temporary directory and redirects the file lookup of the shared FileUtils to it, so that
 * code under test finds by bare name what write() and paint() put there. The constructor saves the
 * earlier search paths and the destructor puts them back before deleting the directory. As that
 * list is shared, folders whose lifetimes overlap must end in the reverse order of their creation.
 */
#pragma once

#include <stdlib.h>

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/files/FileUtils.h"
#include "engine/math/Color.h"
#include "engine/texture/Image.h"

namespace engine {

/// A folder of its own for pictures and sheets, searched alone until its end.
class PictureFolder {
public:
    PictureFolder() {
        // mkdtemp() replaces the six X in place, so the name has to be a writable array.
        char name[] = "/tmp/brisvale-pictures-XXXXXX";
        path_ = std::string(::mkdtemp(name)) + "/";
        // The old list has to be read first, as the next call replaces it.
        searchPaths_ = files_.getSearchPaths();
        files_.setSearchPaths({path_});
    }
    ~PictureFolder() {
        files_.setSearchPaths(searchPaths_);
        files_.removeDirectory(path_);
    }

    const std::string& path() const { return path_; }

    void write(const std::string& name, std::string_view bytes) const {
        // "sheets/a.png" needs "sheets/"; for a name without a slash, rfind() gives npos, which
        // plus 1 is 0, leaving just path_.
        files_.createDirectory(path_ + name.substr(0, name.rfind('/') + 1));
        files_.writeStringToFile(bytes, path_ + name);
    }

    /// Saves a PNG; `colorAt` gets x and y from the upper left corner.
    void paint(const std::string& name, int width, int height,
               const std::function<Color4B(int, int)>& colorAt) const {
        std::vector<uint8_t> pixels;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                const Color4B c = colorAt(x, y);
                pixels.insert(pixels.end(), {c.r, c.g, c.b, c.a});
            }
        }
        const RefPtr<Image> image = adopt(new Image());
        image->initWithRawData(pixels.data(), width, height, false);
        files_.createDirectory(path_ + name.substr(0, name.rfind('/') + 1));
        image->saveToFile(path_ + name);
    }

private:
    FileUtils& files_ = *FileUtils::getInstance();
    std::string path_;
    std::vector<std::string> searchPaths_;
};

inline constexpr Color4B red{255, 0, 0, 255};
inline constexpr Color4B green{0, 255, 0, 255};
inline constexpr Color4B blue{0, 0, 255, 255};
inline constexpr Color4B white{255, 255, 255, 255};
inline constexpr Color4B nothing{0, 0, 0, 0};

/// Four colours, one a quarter: red and green above blue and white.
inline std::function<Color4B(int, int)> quarters(int width, int height) {
    // The halves are whole numbers: with a width of 5, columns 0 and 1 are on the left and 2 to 4
    // on the right.
    return [=](int x, int y) {
        return y < height / 2 ? (x < width / 2 ? red : green) : (x < width / 2 ? blue : white);
    };
}

}  // namespace engine
