/*
 * Builds transforms and projections, applies them to points and directions, and multiplies and
 * inverts them. The brace lists hold one column after another, so each group of four numbers is a
 * column, not a row. A transform has its three scaled axes in the first columns and its position
 * in the last, and Point and Direction rely on that. The product with a Vector4 also computes w,
 * which perspective needs.
 */
#include "stage/maths/Matrix4.h"

namespace hc {

// Scales first, then rotates, then moves. The rotation must have unit length, or the axes come out
// wrong. A turn of 90 degrees about y has b = w = 0.707, so x becomes (0, 0, -1).
Matrix4 Matrix4::Compose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    // The rotated axes, written out for speed, because this runs for every bone in every frame.
    const auto& [a, b, c, w] = rotation;
    const Vector3 x = Vector3{1 - 2 * (b * b + c * c), 2 * (a * b + w * c), 2 * (a * c - w * b)} * scale.x;
    const Vector3 y = Vector3{2 * (a * b - w * c), 1 - 2 * (a * a + c * c), 2 * (b * c + w * a)} * scale.y;
    const Vector3 z = Vector3{2 * (a * c + w * b), 2 * (b * c - w * a), 1 - 2 * (a * a + b * b)} * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

// The 1 in the third column copies z into w, so that a division by w shrinks distant things. With
// nearZ 1 and farZ 3, z becomes 2z - 3: at 1 that is -1 / 1 = -1, and at 3 it is 3 / 3 = 1.
Matrix4 Matrix4::Perspective(float heightDegrees, float aspect, float nearZ, float farZ) {
    const float zoom = 1 / std::tan(heightDegrees * kDegToRad / 2);
    const float depth = farZ - nearZ;
    return {
        {zoom / aspect, 0, 0, 0, 0, zoom, 0, 0, 0, 0, (farZ + nearZ) / depth, 1, 0, 0, -2 * farZ * nearZ / depth, 0}};
}

// Here w stays 1, so distance doesn't change the size. With nearZ 1 and farZ 3, the depth is z -
// 2, from -1 to 1.
Matrix4 Matrix4::Orthographic(float halfHeight, float aspect, float nearZ, float farZ) {
    const float zoom = 1 / halfHeight;
    const float depth = farZ - nearZ;
    return {{zoom / aspect, 0, 0, 0, 0, zoom, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(farZ + nearZ) / depth, 1}};
}

Vector3 Matrix4::Point(const Vector3& p) const {
    return Direction(p) + Column(3);
}

Vector3 Matrix4::Direction(const Vector3& d) const {
    return Column(0) * d.x + Column(1) * d.y + Column(2) * d.z;
}

Vector4 Matrix4::operator*(const Vector4& v) const {
    const auto row = [&](int r) { return At(r, 0) * v.x + At(r, 1) * v.y + At(r, 2) * v.z + At(r, 3) * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

Matrix4 Matrix4::operator*(const Matrix4& other) const {
    Matrix4 result;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += At(row, i) * other.At(i, column);
            result.m[column * 4 + row] = sum;
        }
    }
    return result;
}

// Uses 2 x 2 minors: s0 to s5 of the two upper rows, c0 to c5 of the two lower ones.
Matrix4 Matrix4::Inverse() const {
    const auto a = [this](int row, int column) { return At(row, column); };
    // Uses `row` and the row below it, so `row` is 0 or 2 here.
    const auto minor = [&](int row, int i, int j) { return a(row, i) * a(row + 1, j) - a(row, j) * a(row + 1, i); };
    const float s0 = minor(0, 0, 1), s1 = minor(0, 0, 2), s2 = minor(0, 0, 3);
    const float s3 = minor(0, 1, 2), s4 = minor(0, 1, 3), s5 = minor(0, 2, 3);
    const float c0 = minor(2, 0, 1), c1 = minor(2, 0, 2), c2 = minor(2, 0, 3);
    const float c3 = minor(2, 1, 2), c4 = minor(2, 1, 3), c5 = minor(2, 2, 3);
    const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    if (determinant == 0) return {};
    // The adjugate, column by column. For a scale of 2 on all axes, its first number is 2 * 2 = 4
    // and the determinant is 8, which gives 0.5.
    Matrix4 result = {{a(1, 1) * c5 - a(1, 2) * c4 + a(1, 3) * c3, -a(1, 0) * c5 + a(1, 2) * c2 - a(1, 3) * c1,
                       a(1, 0) * c4 - a(1, 1) * c2 + a(1, 3) * c0, -a(1, 0) * c3 + a(1, 1) * c1 - a(1, 2) * c0,
                       -a(0, 1) * c5 + a(0, 2) * c4 - a(0, 3) * c3, a(0, 0) * c5 - a(0, 2) * c2 + a(0, 3) * c1,
                       -a(0, 0) * c4 + a(0, 1) * c2 - a(0, 3) * c0, a(0, 0) * c3 - a(0, 1) * c1 + a(0, 2) * c0,
                       a(3, 1) * s5 - a(3, 2) * s4 + a(3, 3) * s3, -a(3, 0) * s5 + a(3, 2) * s2 - a(3, 3) * s1,
                       a(3, 0) * s4 - a(3, 1) * s2 + a(3, 3) * s0, -a(3, 0) * s3 + a(3, 1) * s1 - a(3, 2) * s0,
                       -a(2, 1) * s5 + a(2, 2) * s4 - a(2, 3) * s3, a(2, 0) * s5 - a(2, 2) * s2 + a(2, 3) * s1,
                       -a(2, 0) * s4 + a(2, 1) * s2 - a(2, 3) * s0, a(2, 0) * s3 - a(2, 1) * s1 + a(2, 2) * s0}};
    for (float& part : result.m) part /= determinant;
    return result;
}

}  // namespace hc
