// Divides the court into sectors, and rebounds into low, middle and high ones.
#pragma once

#include <array>

#include "matchcore/fixmath/Number.h"

namespace hc {

struct FlightSet {
    // The court is divided into 6 bands by the distance from the rim, and into 6 by the angle. A sector is the area
    // where two bands cross, so there are 36 sectors.
    static constexpr int32_t BANDS = 6;

    // Limits between the bands. Distances are horizontal, in metres. Angles are in degrees: 0 is to the left of the
    // rim as players see it, 90 in front of it, and 180 to its right.
    static constexpr std::array<IM::Number, BANDS - 1> DISTANCES = {IM::Number::Parts(1, 500), IM::Number::FromInt(3),
                                                                    IM::Number::Parts(4, 500), IM::Number::FromInt(6),
                                                                    IM::Number::Parts(7, 500)};
    static constexpr std::array<IM::Number, BANDS - 1> ANGLES = {IM::Number::FromInt(30), IM::Number::FromInt(60),
                                                                 IM::Number::FromInt(90), IM::Number::FromInt(120),
                                                                 IM::Number::FromInt(150)};

    // A rebound that rises above these heights (in metres) is a middle or a high one.
    static constexpr IM::Number MIDDLE = IM::Number::Parts(3, 300);
    static constexpr IM::Number HIGH = IM::Number::Parts(3, 500);

    // These return the distance and the angle of a typical shot from a band.
    static constexpr IM::Number MiddleDistance(int32_t band) {
        return IM::Number::Parts(1, 0) + IM::Number::Parts(1, 450) * IM::Number::FromInt(band);
    }
    static constexpr IM::Number MiddleAngle(int32_t band) { return IM::Number::FromInt(15 + 30 * band); }
};

}  // namespace hc
