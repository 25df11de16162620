/*
 * Uploads pixels to a GL texture and keeps enough to upload them again after a context loss. Every
 * upload of a whole picture goes through create(), which makes the GL name if there is none and
 * then reapplies the stored filter and wrap modes. After a loss, recreate() uploads the pixels
 * kept in copy_ at once, but only marks an image from a file as lost and hands it to LostTextures.
 * Its content returns through restore(), at the latest when getName() is called. Uploads bind to
 * texture unit 0 and leave it active; only getName() puts the caller's state back.
 */
#include "engine/texture/Texture.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Gl.h"
#include "engine/texture/Image.h"
#include "engine/texture/LostTextures.h"

namespace engine {

namespace {

bool fitsDriver(int width, int height) {
    // The limit stays 0 if the query writes nothing, as without a context. It then counts as
    // unknown and every size passes.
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

    // This must follow create(), which sets the pixel size. One point is one pixel here.
    contentSize_ = getContentSizeInPixels();
    premultiplied_ = image->hasPremultipliedAlpha();
    path_ = image->getFilePath();
    fromFile_ = image->isFromFile();
    copy_.clear();
    // A file can be read again after a context loss, so only other images cost memory for a copy.
    if (!fromFile_)
        copy_.assign(image->getData(), image->getData() + image->getDataLength());
    return true;
}

bool Texture::initWithData(const uint8_t* pixels, int pixelsWide, int pixelsHigh, const Size& contentSize,
                           bool premultiplied) {
    std::vector<uint8_t> copy;
    // Rows have four bytes per pixel, so 2 x 3 pixels take 24 bytes. A size that is not positive
    // copies nothing and is rejected by initWithPixels().
    if (pixels && pixelsWide > 0 && pixelsHigh > 0)
        copy.assign(pixels, pixels + size_t(pixelsWide) * size_t(pixelsHigh) * 4);
    return initWithPixels(std::move(copy), pixelsWide, pixelsHigh, contentSize, premultiplied);
}

bool Texture::initWithPixels(std::vector<uint8_t> pixels, int pixelsWide, int pixelsHigh,
                             const Size& contentSize, bool premultiplied) {
    if (pixelsWide <= 0 || pixelsHigh <= 0 ||
        !create(pixels.empty() ? nullptr : pixels.data(), pixelsWide, pixelsHigh, GL_RGBA))
        return false;
    contentSize_ = contentSize;
    premultiplied_ = premultiplied;
    fromFile_ = false;
    copy_ = std::move(pixels);
    return true;
}

void Texture::updateRows(int first, int count, const uint8_t* pixels) {
    const size_t begin = size_t(first) * size_t(pixelsWide_) * 4,
                 size = size_t(count) * size_t(pixelsWide_) * 4;
    // At a width of 4, rows 2 to 4 begin at byte 32 and take 48 bytes, so the copy must have at
    // least 80.
    if (begin + size > copy_.size())
        return;
    // The copy must follow the GPU, or recreate() would bring back the old rows.
    std::copy_n(pixels, size, copy_.begin() + static_cast<std::ptrdiff_t>(begin));
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, name_);
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl::TexSubImage2D(GL_TEXTURE_2D, 0, 0, first, pixelsWide_, count, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    if (mipmaps_)
        gl::GenerateMipmap(GL_TEXTURE_2D);
}

bool Texture::create(const void* pixels, int width, int height, uint32_t format) {
    if (!fitsDriver(width, height)) {
        log("Texture: %d x %d is too large for the driver", width, height);
        return false;
    }
    // This must come before setTexParameters() below, which only stores the modes while the
    // texture is lost.
    lost_ = false;
    if (!name_)
        gl::GenTextures(1, &name_);
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, name_);
    // Rows have no padding. With GL's default alignment of 4, an RGB row of 5 pixels, 15 bytes,
    // would be read as 16 and the picture would be skewed.
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl::TexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(format), width, height, 0, format, GL_UNSIGNED_BYTE,
                   pixels);
    pixelsWide_ = width;
    pixelsHigh_ = height;
    format_ = format;
    if (mipmaps_)
        gl::GenerateMipmap(GL_TEXTURE_2D);
    // A new GL name starts with a minifying filter that needs mipmaps, so without this a texture
    // that has none could not be sampled.
    setTexParameters(params_);
    return true;
}

void Texture::setTexParameters(const TexParams& params) {
    params_ = params;
    if (lost_)
        return;
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, name_);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, static_cast<GLint>(params.minFilter));
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, static_cast<GLint>(params.magFilter));
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, static_cast<GLint>(params.wrapS));
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, static_cast<GLint>(params.wrapT));
}

void Texture::generateMipmap() {
    mipmaps_ = true;
    if (lost_)
        return;
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, name_);
    gl::GenerateMipmap(GL_TEXTURE_2D);
}

void Texture::setAliasTexParameters() {
    TexParams params = params_;
    // A mipmap filter is valid only if the smaller levels exist, so generateMipmap() has to be
    // called before this method for them to be used.
    params.minFilter = mipmaps_ ? GL_NEAREST_MIPMAP_NEAREST : GL_NEAREST;
    params.magFilter = GL_NEAREST;
    setTexParameters(params);
}

// ---- After a context loss

void Texture::recreate() {
    // The old name died with its context, so it is dropped, not deleted. A texture that was never
    // uploaded or is already lost has no name and is left alone.
    if (!std::exchange(name_, 0))
        return;
    if (fromFile_) {
        lost_ = true;
        LostTextures::add(this);
    } else if (copy_.empty()) {
        createTransparent();
    } else {
        create(copy_.data(), pixelsWide_, pixelsHigh_, format_);
    }
}

uint32_t Texture::getName() {
    if (lost_) {
        // The caller may have bound other textures already.
        GLint unit = 0, bound = 0;
        gl::GetIntegerv(GL_ACTIVE_TEXTURE, &unit);
        // The 2D binding belongs to a unit, so unit 0 must be active both when its binding is
        // saved and when it is put back. The caller's unit comes last.
        gl::ActiveTexture(GL_TEXTURE0);
        gl::GetIntegerv(GL_TEXTURE_BINDING_2D, &bound);
        LostTextures::restore({this});
        gl::BindTexture(GL_TEXTURE_2D, static_cast<GLuint>(bound));
        gl::ActiveTexture(static_cast<GLenum>(unit));
    }
    return name_;
}

void Texture::restore(const Image* image) {
    // Cleared even if the image is unusable, so that getName() does not try to reload it on every
    // call.
    lost_ = false;
    if (!initWithImage(image))
        createTransparent();
}

void Texture::createTransparent() {
    // The vector starts as zeros, which is transparent in RGBA. The pixel size stays the same, and
    // RGBA replaces an earlier RGB format, which has no alpha.
    const std::vector<uint8_t> pixels(size_t(pixelsWide_) * size_t(pixelsHigh_) * 4);
    create(pixels.data(), pixelsWide_, pixelsHigh_, GL_RGBA);
}

}  // namespace engine
