/*
 * Converts vectors and colours to text and back. The vector types pass a pointer to their first
 * component and a count to ReadFloats and WriteFloats, while colours go through the 8-bit
 * Colour32. Text that doesn't fit ends in a FormatError.
 */
#include "stage/maths/TypeTexts.h"

#include <charconv>

#include "base/Text.h"

namespace hc {

void ReadFloats(std::string_view text, float* numbers, size_t count) {
    const std::string spaced = ReplaceAll(text, ",", " ");
    size_t found = 0;
    for (const std::string_view number : Split(spaced, ' ')) {
        // "1, 2.5" has two spaces once its comma is replaced, and the empty part between them is
        // no number.
        if (number.empty()) continue;
        if (found == count) throw FormatError(Format("\"{0}\" holds more than {1} numbers", text, count));
        numbers[found++] = ParseStrict<float>(number);
    }
    if (found == 1) {
        std::fill(numbers + 1, numbers + count, numbers[0]);
    } else if (found != count) {
        throw FormatError(Format("\"{0}\" does not hold {1} numbers", text, count));
    }
}

std::string WriteFloats(const float* numbers, size_t count) {
    std::string text;
    for (size_t i = 0; i < count; ++i) {
        if (i > 0) text += ' ';
        text += NumberText(numbers[i]);
    }
    return text;
}

std::string TypeText<Colour>::Write(const Colour& value) {
    const Colour32 c = value;
    std::string text = Format("#{0:X2}{1:X2}{2:X2}", c.r, c.g, c.b);
    // Read fills in 255 for the short form, so an opaque colour loses nothing here.
    if (c.a != 255) text += Format("{0:X2}", c.a);
    return text;
}

Colour TypeText<Colour>::Read(std::string_view text) {
    uint32_t value = 0;
    const bool hasAlpha = text.size() == 9;
    const char* const end = text.data() + text.size();
    // The size is tested first, so text[0] is not read from an empty text. from_chars must reach
    // the end, which rejects "#FFAEXX".
    if ((text.size() != 7 && !hasAlpha) || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, value, 16).ptr != end) {
        throw FormatError(Format("\"{0}\" isn't a colour, such as #FFAE00", text));
    }
    // Puts red in the top byte for both forms: "#FFAE00" is read as 0xFFAE00 and becomes
    // 0xFFAE00FF.
    if (!hasAlpha) value = value << 8 | 0xFF;
    const auto part = [value](int shift) { return static_cast<uint8_t>(value >> shift); };
    return Colour32(part(24), part(16), part(8), part(0));
}

}  // namespace hc
