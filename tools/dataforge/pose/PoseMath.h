// Places and rotations of a posed skeleton, in metres and degrees: x to the right, y up, z forward. The clips that
// come out of it must be the same bytes on every machine, so nothing here calls a function of the platform's maths
// library but the square root, which is exact everywhere.
#pragma once

namespace hc::pose {

struct Vec {
    double x = 0, y = 0, z = 0;

    friend constexpr Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vec operator-(Vec a) { return {-a.x, -a.y, -a.z}; }
    friend constexpr Vec operator*(Vec a, double n) { return {a.x * n, a.y * n, a.z * n}; }
};

constexpr double Dot(Vec a, Vec b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vec Cross(Vec a, Vec b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
double Length(Vec v);
// The fallback stands in for a vector without length.
Vec Normalized(Vec v, Vec fallback);
// What is left of v at right angles to the unit vector `axis`, as a unit vector.
Vec Beside(Vec v, Vec axis, Vec fallback);

double Sin(double degrees);
double Cos(double degrees);

// A rotation, given by where it takes the three axes.
struct Rotation {
    Vec right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};

    friend constexpr Vec operator*(const Rotation& t, Vec v) { return t.right * v.x + t.up * v.y + t.forward * v.z; }
    friend constexpr Rotation operator*(const Rotation& a, const Rotation& b) {
        return {a * b.right, a * b.up, a * b.forward};
    }

    // Lean forward, tilt to the right, then turn to the right.
    static Rotation Angles(double lean, double side, double turn);
    static Rotation Heading(double degrees) { return Angles(0, 0, degrees); }
    // The rotation that takes "up" and "forward" to these directions; `forward` need not be at right angles.
    static Rotation Towards(Vec up, Vec forward, Vec fallback);
};

}  // namespace hc::pose
