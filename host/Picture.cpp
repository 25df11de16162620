#include "host/Picture.h"

#include <cstring>
#include <vector>

#include "engine/app/Platform.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Gl.h"
#include "engine/texture/Image.h"

bool savePicture(const std::string& file) {
    const engine::Size surface = engine::Platform::getSurfaceSize();
    const int width = static_cast<int>(surface.width);
    const int height = static_cast<int>(surface.height);
    const size_t rowLength = static_cast<size_t>(width) * 4;

    // GL's first row is the lowest, a picture's the topmost.
    std::vector<uint8_t> rows(rowLength * height);
    gl::ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    std::vector<uint8_t> picture(rows.size());
    for (int y = 0; y < height; y++)
        std::memcpy(&picture[rowLength * y], &rows[rowLength * (height - 1 - y)], rowLength);
    for (size_t alpha = 3; alpha < picture.size(); alpha += 4)
        picture[alpha] = 255;

    const engine::RefPtr<engine::Image> image = engine::adopt(new engine::Image);
    const bool saved =
        image->initWithRawData(picture.data(), width, height, false) && image->saveToFile(file);
    engine::log(saved ? "Picture: %s" : "Picture: cannot write %s", file.c_str());
    return saved;
}
