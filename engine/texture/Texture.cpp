#include "engine/texture/Texture.h"

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Gl.h"
#include "engine/texture/Image.h"

namespace engine {

namespace {

bool fitsDriver(int width, int height) {
    GLint limit = 0;
    gl::GetIntegerv(GL_MAX_TEXTURE_SIZE, &limit);
    return limit <= 0 || (width <= limit && height <= limit);
}

}  // namespace

Texture::~Texture() {
    if (name_)
        gl::DeleteTextures(1, &name_);
}

bool Texture::initWithImage(const Image* image) {
    if (!image || image->getDataLength() == 0)
        return false;
    const uint32_t format = image->getFormat() == Image::Format::RGBA8888 ? GL_RGBA : GL_RGB;
    if (!create(image->getData(), image->getWidth(), image->getHeight(), format))
        return false;

    contentSize_ = getContentSizeInPixels();
    premultiplied_ = image->hasPremultipliedAlpha();
    path_ = image->getFilePath();
    fromFile_ = image->isFromFile();
    copy_.clear();
    if (!fromFile_)
        copy_.assign(image->getData(), image->getData() + image->getDataLength());
    return true;
}

bool Texture::initWithData(const uint8_t* pixels, int pixelsWide, int pixelsHigh, const Size& contentSize,
                           bool premultiplied) {
    if (pixelsWide <= 0 || pixelsHigh <= 0 || !create(pixels, pixelsWide, pixelsHigh, GL_RGBA))
        return false;
    contentSize_ = contentSize;
    premultiplied_ = premultiplied;
    fromFile_ = false;
    copy_.clear();
    if (pixels)
        copy_.assign(pixels, pixels + size_t(pixelsWide) * size_t(pixelsHigh) * 4);
    return true;
}

bool Texture::create(const void* pixels, int width, int height, uint32_t format) {
    if (!fitsDriver(width, height)) {
        log("Texture: %d x %d is too large for the driver", width, height);
        return false;
    }
    if (!name_)
        gl::GenTextures(1, &name_);
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, name_);
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl::TexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(format), width, height, 0, format, GL_UNSIGNED_BYTE,
                   pixels);
    pixelsWide_ = width;
    pixelsHigh_ = height;
    format_ = format;
    if (mipmaps_)
        gl::GenerateMipmap(GL_TEXTURE_2D);
    setTexParameters(params_);
    return true;
}

void Texture::setTexParameters(const TexParams& params) {
    params_ = params;
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, name_);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, static_cast<GLint>(params.minFilter));
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, static_cast<GLint>(params.magFilter));
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, static_cast<GLint>(params.wrapS));
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, static_cast<GLint>(params.wrapT));
}

void Texture::generateMipmap() {
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, name_);
    gl::GenerateMipmap(GL_TEXTURE_2D);
    mipmaps_ = true;
}

void Texture::setAliasTexParameters() {
    TexParams params = params_;
    params.minFilter = mipmaps_ ? GL_NEAREST_MIPMAP_NEAREST : GL_NEAREST;
    params.magFilter = GL_NEAREST;
    setTexParameters(params);
}

void Texture::recreate() {
    if (!name_)
        return;
    name_ = 0;
    if (!fromFile_) {
        create(copy_.empty() ? nullptr : copy_.data(), pixelsWide_, pixelsHigh_, format_);
        return;
    }
    const RefPtr<Image> image = adopt(new Image());
    if (!image->initWithImageFile(path_) || !initWithImage(image.get()))
        create(nullptr, pixelsWide_, pixelsHigh_, format_);
}

}  // namespace engine
