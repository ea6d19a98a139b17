// Curves as described members: include it where a component has one.
#pragma once

#include "base/TypeText.h"
#include "stage/play/Curve.h"

namespace hc {

template <>
struct TypeText<Curve> {
    static std::string Write(const Curve& curve) { return curve.Write(); }
    static Curve Read(std::string_view text) { return Curve::Read(text); }
};

}  // namespace hc
