#include "stage/draw/Picture.h"

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

Picture Picture::Decode(std::string_view content) {
    // Larger ones than any device can show are broken, or meant to break us.
    constexpr int kMostPixels = 16384 * 4096;

    const auto* const bytes = reinterpret_cast<const uint8_t*>(content.data());
    const auto size = static_cast<int>(content.size());
    Picture picture;
    int channels = 0;
    if (!stbi_info_from_memory(bytes, size, &picture.width, &picture.height, &channels) ||
        picture.width > kMostPixels / picture.height)
        throw FormatError("This is no picture that can be shown.");
    uint8_t* const pixels = stbi_load_from_memory(bytes, size, &picture.width, &picture.height, &channels, 4);
    if (!pixels) throw FormatError(Format("The picture is broken: {0}", std::string_view(stbi_failure_reason())));
    picture.pixels.assign(pixels, pixels + static_cast<size_t>(picture.width) * picture.height * 4);
    stbi_image_free(pixels);
    return picture;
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
