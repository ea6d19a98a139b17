// Pixels in memory, as PNG files hold them and screens give them back.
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

    // From the content of a PNG or JPEG file. Throws FormatError when it is none.
    static Picture Decode(std::string_view content);
    // The same without pixels: only its size is read.
    static Picture Measure(std::string_view content);
    std::string ToPng() const;
    // Cut out of it; what would lie outside is left away.
    Picture Part(int left, int top, int partWidth, int partHeight) const;
};

}  // namespace hc
