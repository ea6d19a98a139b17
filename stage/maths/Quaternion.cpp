/*
 * Builds rotations from angles, axes and directions, combines and applies them, and blends between
 * them. A product applies its right factor first. Turning a vector, Inverse and Angle expect unit
 * length, so Slerp normalizes what it blends. Since q and -q are the same rotation, Angle and
 * Slerp allow for a negative dot product.
 */
#include "stage/maths/Quaternion.h"

namespace hc {

// Turns about z first, then x, then y. eulerAngles assumes the same order.
Quaternion Quaternion::Euler(const Vector3& degrees) {
    return AngleAxis(degrees.y, Vector3::up) * AngleAxis(degrees.x, Vector3::right) *
           AngleAxis(degrees.z, Vector3::forward);
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    // A quaternion holds half the angle: 90 degrees about y gives y = w = 0.707. The hc:: below is
    // needed because the member Normalized hides the free function.
    const float half = degrees * kDegToRad / 2;
    const Vector3 v = hc::Normalized(axis) * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
    const Vector3 f = hc::Normalized(forward);
    if (f == Vector3::zero) return identity;
    Vector3 r = hc::Normalized(Cross(up, f));
    // If `forward` is parallel to `up`, many rotations would do: take the smallest.
    if (r == Vector3::zero) return FromToRotation(Vector3::forward, f);
    const Vector3 u = Cross(f, r);
    Quaternion q;
    // r, u and f are the columns of a rotation matrix. The branches pick a large part of the
    // quaternion to divide by, so the root never gets close to 0. Facing +x with up +y, trace is 1
    // and s is 0.354, so y and w become 0.707.
    if (const float trace = r.x + u.y + f.z; trace > 0) {
        const float s = 0.5f / std::sqrt(trace + 1);
        q = {(u.z - f.y) * s, (f.x - r.z) * s, (r.y - u.x) * s, 0.25f / s};
    } else if (r.x >= u.y && r.x >= f.z) {
        const float s = 0.5f / std::sqrt(1 + r.x - u.y - f.z);
        q = {0.25f / s, (r.y + u.x) * s, (r.z + f.x) * s, (u.z - f.y) * s};
    } else if (u.y > f.z) {
        const float s = 0.5f / std::sqrt(1 + u.y - r.x - f.z);
        q = {(u.x + r.y) * s, 0.25f / s, (f.y + u.z) * s, (f.x - r.z) * s};
    } else {
        const float s = 0.5f / std::sqrt(1 + f.z - r.x - u.y);
        q = {(f.x + r.z) * s, (f.y + u.z) * s, 0.25f / s, (r.y - u.x) * s};
    }
    return q.Normalized();
}

Quaternion Quaternion::FromToRotation(const Vector3& from, const Vector3& to) {
    const Vector3 a = hc::Normalized(from);
    const Vector3 b = hc::Normalized(to);
    const float cosine = Dot(a, b);
    if (cosine < -0.99999f) {  // opposite directions: half a turn about any perpendicular axis
        // The helper axis must not be parallel to a, or the cross product would be zero.
        const Vector3 across = Cross(std::abs(a.y) < 0.9f ? Vector3::up : Vector3::right, a);
        return AngleAxis(180, across);
    }
    const Vector3 axis = Cross(a, b);
    // Adding 1 to the cosine halves the angle without trigonometry: at 90 degrees the axis has
    // length 1 and w is 1, which normalizes to 0.707 each. Near opposite directions both shrink to
    // 0, hence the branch above.
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

// The result can differ from what Euler was given, because x is never between 90 and 270: (100, 0,
// 0) comes back as (80, 180, 180), the same rotation.
Vector3 Quaternion::eulerAngles() const {
    const auto degrees = [](float radians) {
        const float angle = radians * kRadToDeg;
        return angle < 0 ? angle + 360 : angle;
    };
    const Quaternion q = Normalized();
    const float sinX = 2 * (q.w * q.x - q.y * q.z);
    if (std::abs(sinX) > 0.99999f) {  // straight up or down: y and z turn about the same axis, so y gets both angles
        return {sinX > 0 ? 90.0f : 270.0f,
                degrees(std::atan2(2 * (q.w * q.y - q.x * q.z), 1 - 2 * (q.y * q.y + q.z * q.z))), 0};
    }
    return {degrees(std::asin(sinX)), degrees(std::atan2(2 * (q.x * q.z + q.w * q.y), 1 - 2 * (q.x * q.x + q.y * q.y))),
            degrees(std::atan2(2 * (q.x * q.y + q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

// This is the conjugate, which undoes the rotation only at unit length.
Quaternion Quaternion::Inverse() const {
    return {-x, -y, -z, w};
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    if (length < 1e-12f) return identity;
    return {x / length, y / length, z / length, w / length};
}

Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vector3 operator*(const Quaternion& rotation, const Vector3& v) {
    const Vector3 axis = {rotation.x, rotation.y, rotation.z};
    const Vector3 turn = Cross(axis, v) * 2;
    return v + turn * rotation.w + Cross(axis, turn);
}

float Dot(const Quaternion& a, const Quaternion& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

float Angle(const Quaternion& a, const Quaternion& b) {
    // Rounding can push the dot product above 1, where acos gives NaN. Angles below about 0.16
    // degrees count as 0.
    const float cosine = std::min(std::abs(Dot(a, b)), 1.0f);
    return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * kRadToDeg;
}

Quaternion Slerp(const Quaternion& from, const Quaternion& to, float t) {
    float cosine = Dot(from, to);
    const float side = cosine < 0 ? -1.0f : 1.0f;  // q and -q are the same rotation: take the shorter way
    cosine *= side;
    t = Clamp01(t);
    float a = 1 - t;
    float b = t;
    // For nearly equal rotations sin(angle) is close to 0, so the linear weights stay, and
    // Normalized corrects the length.
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine);
        a = std::sin(a * angle) / std::sin(angle);
        b = std::sin(b * angle) / std::sin(angle);
    }
    b *= side;
    return Quaternion{from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b}
        .Normalized();
}

Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees) {
    const float angle = Angle(from, to);
    // With 90 degrees to go and a maxDegrees of 30, t is 1/3. An angle of 0 gives `to` without a
    // division, if maxDegrees isn't negative.
    return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

}  // namespace hc
