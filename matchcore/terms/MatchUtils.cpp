/*
 * Solves a quadratic equation in fixed-point numbers, or the linear equation that remains when a
 * is close to zero.
 */
#include "matchcore/terms/MatchUtils.h"

#include <utility>

namespace hc {

using IM::Number;

bool MatchUtils::CalcSolutionQuadraticFunc(Number& x1, Number& x2, Number a, Number b, Number c) {
    x1 = x2 = Number::zero;
    if (Number::Approximately(a, Number::zero)) {
        if (Number::Approximately(b, Number::zero)) return false;
        x1 = x2 = -c / b;
        return true;
    }
    const Number discriminant = b * b - c * (Number::FromInt(4) * a);
    if (discriminant < Number::zero) return false;
    const Number root = IM::Math::Sqrt(discriminant);
    const Number twiceA = a * Number::two;
    x1 = (-b - root) / twiceA;
    x2 = (root - b) / twiceA;
    // A negative a reverses the order: a = -1, b = 0, c = 4 gives 2 and -2.
    if (x2 < x1) std::swap(x1, x2);
    return true;
}

}  // namespace hc
