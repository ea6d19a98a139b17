// A 4 x 4 matrix for column vectors: a * b applies b first. It is stored in column-major order, as OpenGL expects.
// Projections look along +z, and give depths from -1 (near) to 1 (far).
#pragma once

#include <array>

#include "stage/maths/Quaternion.h"

namespace hc {

struct Matrix4 {
    std::array<float, 16> m = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 Compose(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
    static Matrix4 Perspective(float heightDegrees, float aspect, float nearZ, float farZ);
    // `halfHeight` is half the height of what the camera sees, in the world's units.
    static Matrix4 Orthographic(float halfHeight, float aspect, float nearZ, float farZ);

    float At(int row, int column) const { return m[column * 4 + row]; }
    Vector3 Column(int column) const { return {m[column * 4], m[column * 4 + 1], m[column * 4 + 2]}; }
    Vector3 Point(const Vector3& p) const;      // for matrices without perspective
    Vector3 Direction(const Vector3& d) const;  // without the translation
    // Whether it mirrors what it moves, as a negative scale does.
    bool isMirroring() const { return Dot(Cross(Column(0), Column(1)), Column(2)) < 0; }
    Vector4 operator*(const Vector4& v) const;
    Matrix4 operator*(const Matrix4& other) const;
    // Returns the identity if there is no inverse, as with a scale of 0.
    Matrix4 Inverse() const;

    friend bool operator==(const Matrix4&, const Matrix4&) = default;
};

}  // namespace hc
