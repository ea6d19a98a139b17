// The text forms of vectors and colours, for XML templates and tools. A vector is "1 2.5 3" or "1, 2.5, 3", and a
// single number sets all its components. A colour is "#FFAE00" or, with its alpha, "#FFAE0080".
#pragma once

#include "base/TypeText.h"
#include "stage/maths/Colour.h"

namespace hc {

// Reads `count` numbers, or a single one that fills them all. Throws FormatError for any other text.
void ReadFloats(std::string_view text, float* numbers, size_t count);
std::string WriteFloats(const float* numbers, size_t count);

template <FloatVector V>
struct TypeText<V> {
    static constexpr size_t kCount = sizeof(V) / sizeof(float);

    static std::string Write(const V& value) { return WriteFloats(&value.x, kCount); }
    static V Read(std::string_view text) {
        V value;
        ReadFloats(text, &value.x, kCount);
        return value;
    }
};

template <>
struct TypeText<Colour> {
    static std::string Write(const Colour& value);
    static Colour Read(std::string_view text);
};

}  // namespace hc
