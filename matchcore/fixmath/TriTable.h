// Look-up tables for the trigonometric functions of IM::Math. Both the index and the value are raw Numbers, in steps of
// 1/1024.
#pragma once

#include <cstdint>

namespace IM {

struct TriTable {
    static const int16_t cosTable[3217];   // cosine of 0 to PI, rounded down; four of the values are 1/1024 higher
    static const int16_t asinTable[1025];  // arc sine of 0 to 1, rounded down
    static const int16_t atanTable[1025];  // arc tangent of 0 to 1, rounded to the nearest 1/1024
};

}  // namespace IM
