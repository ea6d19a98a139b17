// Look-up tables for the trigonometric functions of IM::Math. Both the index and the value are raw Numbers.
#pragma once

#include <cstdint>

namespace IM {

struct TriTable {
    static const int16_t cosTable[3217];   // floor of the cosine for angles from 0 up to PI
    static const int16_t asinTable[1025];  // floor of the arc sine for 0 to 1
    static const int16_t atanTable[1025];  // nearest arc tangent for 0 to 1
};

}  // namespace IM
