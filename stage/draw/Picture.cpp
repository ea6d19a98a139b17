#include "stage/draw/Picture.h"

#include <png.h>
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <memory>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

namespace {

Picture Sized(int64_t width, int64_t height) {
    // An image that is larger than any device can show is damaged, or an attack.
    constexpr int64_t kMostPixels = 16384 * 4096;
    if (width * height > kMostPixels) throw FormatError("The picture is too large.");
    return {static_cast<int>(width), static_cast<int>(height), {}};
}

[[noreturn]] void ThrowBroken(std::string_view reason) {
    throw FormatError(Format("The picture is damaged: {0}", reason));
}

// libpng decodes row by row into the final buffer, in half of stb's time. Decoding images is most of a scene's loading
// time.
Picture ReadPng(std::string_view content, bool withPixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    const std::unique_ptr<png_image, decltype(&png_image_free)> reading(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, content.data(), content.size())) ThrowBroken(image.message);
    Picture picture = Sized(image.width, image.height);
    if (!withPixels) return picture;
    picture.pixels.resize(size_t{image.width} * image.height * 4);
    image.format = PNG_FORMAT_RGBA;
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) ThrowBroken(image.message);
    return picture;
}

Picture ReadOther(std::string_view content, bool withPixels) {
    const auto* const bytes = reinterpret_cast<const uint8_t*>(content.data());
    const auto size = static_cast<int>(content.size());
    int width = 0, height = 0, channels = 0;
    if (!stbi_info_from_memory(bytes, size, &width, &height, &channels))
        throw FormatError("This isn't a picture, or its format is unknown.");
    Picture picture = Sized(width, height);
    if (!withPixels) return picture;
    uint8_t* const pixels = stbi_load_from_memory(bytes, size, &width, &height, &channels, 4);
    if (!pixels) ThrowBroken(stbi_failure_reason());
    picture.pixels.assign(pixels, pixels + static_cast<size_t>(width) * height * 4);
    stbi_image_free(pixels);
    return picture;
}

}  // namespace

Picture Picture::Decode(std::string_view content) {
    return content.starts_with("\x89PNG") ? ReadPng(content, true) : ReadOther(content, true);
}

Picture Picture::Measure(std::string_view content) {
    return content.starts_with("\x89PNG") ? ReadPng(content, false) : ReadOther(content, false);
}

std::string Picture::ToPng() const {
    std::string content;
    const auto append = [](void* to, void* bytes, int size) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), size);
    };
    stbi_write_png_to_func(append, &content, width, height, 4, pixels.data(), width * 4);
    return content;
}

Picture Picture::Part(int left, int top, int partWidth, int partHeight) const {
    const int right = std::clamp(left + partWidth, 0, width);
    const int bottom = std::clamp(top + partHeight, 0, height);
    left = std::clamp(left, 0, right);
    top = std::clamp(top, 0, bottom);
    Picture part;
    part.width = right - left;
    part.height = bottom - top;
    for (int y = top; y < bottom; ++y) {
        const auto row = pixels.begin() + (static_cast<ptrdiff_t>(y) * width + left) * 4;
        part.pixels.insert(part.pixels.end(), row, row + static_cast<ptrdiff_t>(part.width) * 4);
    }
    return part;
}

}  // namespace hc
