// Small calculations that the ball, the players and the tables share.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "matchcore/fixmath/Vector3.h"

namespace hc {

struct RangeValue {
    IM::Number min, max;
};

struct MatchUtils {
    // Finds the real roots of a*t^2 + b*t + c = 0, the smaller one first. Returns false, and sets both to 0, if there
    // are none.
    static bool CalcSolutionQuadraticFunc(IM::Number& x1, IM::Number& x2, IM::Number a, IM::Number b, IM::Number c);

    // Returns the horizontal distance. If it is too long to be computed, as for a ball that leaves the court, a tenth
    // of the vector is measured instead, and the result multiplied by ten.
    static IM::Number HorizonalDistance(const IM::Vector3& lhs, const IM::Vector3& rhs) {
        const IM::Vector3 way = Horizontal(lhs - rhs);
        return IsMeasurable(way) ? way.magnitude() : (way / kDownscale).magnitude() * kDownscale;
    }
    // Returns the horizontal direction from rhs to lhs, as a vector of length 1.
    static IM::Vector3 HorizonalNormalized(const IM::Vector3& lhs, const IM::Vector3& rhs) {
        const IM::Vector3 way = Horizontal(lhs - rhs);
        return (IsMeasurable(way) ? way : way / kDownscale).normalized();
    }
    static constexpr IM::Vector3 Horizontal(const IM::Vector3& v) { return {v.x, IM::Number::zero, v.z}; }

    // Returns the index in Player::moveDirections for an angle in degrees: 0 to 23, but 24 for a full circle.
    static constexpr int32_t AngleToDir(IM::Number angle) {
        angle = IM::Math::Abs(angle);
        if (angle > IM::Math::CIRCLE) angle -= IM::Math::CIRCLE;
        return (angle / IM::Number::FromInt(15)).floor();
    }

    // Returns the index of the first element of an ascending list that isn't below `item`, or the list's length.
    static int32_t SectorSearchIndex(const std::vector<IM::Number>& list, IM::Number item) {
        return static_cast<int32_t>(std::find_if(list.begin(), list.end(), [&](IM::Number n) { return n >= item; }) -
                                    list.begin());
    }

private:
    static constexpr IM::Number kDownscale = IM::Number::FromInt(10);

    static constexpr bool IsMeasurable(const IM::Vector3& way) {
        return IM::Math::Max(IM::Math::Abs(way.x), IM::Math::Abs(way.z)) <= IM::Math::MAX_LENGTH;
    }
};

}  // namespace hc
