// A number over time, given by keys: for clips, and for the course of a jump or a fade. Between two keys it is a
// monotone cubic, so it never overshoots them. Before the first key and after the last it is constant.
//
// In XML templates: "0 1; 0.2 1.3; 0.5 1 Linear; 0.7 0". Each key has a time and a value. It may also have a CurveForm,
// which applies from this key to the next.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/TypeText.h"

namespace hc {

enum class CurveForm { Smooth, Linear, Step };
HC_ENUM_NAMES(CurveForm, Smooth, Linear, Step)

class Curve {
public:
    struct Key {
        float time = 0;
        float value = 0;
        CurveForm form = CurveForm::Smooth;  // shape of the curve from this key to the next
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);
    static Curve Read(std::string_view text);
    std::string Write() const;

    float At(float time) const;
    // Returns the time of the last key.
    float length() const { return m_keys.empty() ? 0 : m_keys.back().time; }
    const std::vector<Key>& keys() const { return m_keys; }

private:
    float SlopeAt(size_t index) const;

    std::vector<Key> m_keys;  // in order of time
};

template <>
struct TypeText<Curve> {
    static std::string Write(const Curve& curve) { return curve.Write(); }
    static Curve Read(std::string_view text) { return Curve::Read(text); }
};

}  // namespace hc
