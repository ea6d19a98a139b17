// Positions and rotations of a posed skeleton, in metres and degrees: x points right, y up, z forward. The clips that
// are made with them must be the same bytes on every machine. So this code calls only those functions of the platform's
// maths library whose result is exact everywhere, such as the square root.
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
// Returns `fallback` for a vector whose length is almost 0.
Vec Normalized(Vec v, Vec fallback);
// Returns the part of `v` that is at right angles to the unit vector `axis`, as a unit vector.
Vec Beside(Vec v, Vec axis, Vec fallback);

double Sin(double degrees);
double Cos(double degrees);

// A rotation, given by the directions into which it turns the three axes.
struct Rotation {
    Vec right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};

    friend constexpr Vec operator*(const Rotation& t, Vec v) { return t.right * v.x + t.up * v.y + t.forward * v.z; }
    friend constexpr Rotation operator*(const Rotation& a, const Rotation& b) {
        return {a * b.right, a * b.up, a * b.forward};
    }

    // Tilts to the right by `side`, then leans forward by `lean`, then turns to the right by `turn`.
    static Rotation Angles(double lean, double side, double turn);
    static Rotation Heading(double degrees) { return Angles(0, 0, degrees); }
    // Returns the rotation that turns the y axis to `up`, and the z axis as near to `forward` as possible. `fallback`
    // is used if `forward` is parallel to `up`.
    static Rotation Towards(Vec up, Vec forward, Vec fallback);
};

}  // namespace hc::pose
