/*
 * Computes sines with plain arithmetic and builds rotations from them. Sin folds an angle into the
 * range of the series, Cos and Rotation::Angles rely on Sin, and Towards gets its right angles
 * from Beside.
 */
#include "tools/dataforge/pose/PoseMath.h"

#include <cmath>

namespace hc::pose {

namespace {

constexpr double RADIANS = 3.14159265358979323846 / 180;

// Returns the sine of -90 to 90 degrees by its Taylor series. Twelve terms are more exact than a double.
double SinOfQuarter(double degrees) {
    const double x = degrees * RADIANS;
    double term = x;
    double sum = x;
    for (int n = 1; n <= 11; ++n) {
        // Each term comes from the one before: the factor is -x * x / 6 for n = 1 and -x * x / 20
        // for n = 2.
        term = -term * x * x / ((2 * n) * (2 * n + 1));
        sum += term;
    }
    return sum;
}

}  // namespace

double Length(Vec v) {
    return std::sqrt(Dot(v, v));
}

Vec Normalized(Vec v, Vec fallback) {
    const double length = Length(v);
    return length < 1e-6 ? fallback : v * (1 / length);
}

// `axis` must have length 1, or a part along it remains.
Vec Beside(Vec v, Vec axis, Vec fallback) {
    return Normalized(v - axis * Dot(v, axis), fallback);
}

double Sin(double degrees) {
    // floor also brings negative angles into the range from 0: -30 becomes 330, then -30 again
    // below. 200 becomes 180 - 200 = -20, which has the same sine.
    double angle = degrees - 360 * std::floor(degrees / 360);
    if (angle > 270) {
        angle -= 360;
    } else if (angle > 90) {
        angle = 180 - angle;
    }
    return SinOfQuarter(angle);
}

double Cos(double degrees) {
    return Sin(degrees + 90);
}

Rotation Rotation::Angles(double lean, double side, double turn) {
    const Rotation leaning{{1, 0, 0}, {0, Cos(lean), Sin(lean)}, {0, -Sin(lean), Cos(lean)}};
    const Rotation tilting{{Cos(side), -Sin(side), 0}, {Sin(side), Cos(side), 0}, {0, 0, 1}};
    const Rotation turning{{Cos(turn), 0, -Sin(turn)}, {0, 1, 0}, {Sin(turn), 0, Cos(turn)}};
    return turning * leaning * tilting;
}

Rotation Rotation::Towards(Vec up, Vec forward, Vec fallback) {
    // If `fallback` is parallel to `up` too, the x axis replaces it.
    const Vec front = Beside(forward, up, Beside(fallback, up, {1, 0, 0}));
    return {Cross(up, front), up, front};
}

}  // namespace hc::pose
