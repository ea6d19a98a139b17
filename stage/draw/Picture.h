// An image in memory, and its conversion from and to image files.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;  // red, green, blue, alpha; rows from the top

    // Reads the content of a PNG, JPEG or GIF file. Throws FormatError if it is damaged, or if it has another format.
    static Picture Decode(std::string_view content);
    // Reads only the size of an image file, and leaves `pixels` empty.
    static Picture Measure(std::string_view content);
    std::string ToPng() const;
    // Returns a copy of a rectangular part of the image. What lies outside the image is cut off.
    Picture Part(int left, int top, int partWidth, int partHeight) const;
};

}  // namespace hc
