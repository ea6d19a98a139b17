// Tests the conventions for coordinates and rotations: left-handed, y up, z forward, Euler angles about z, x, y.
#include "StageTest.h"
#include "stage/maths/Matrix4.h"

namespace hc {
namespace {

// Compares by distance, so one tolerance covers all three coordinates. A failure prints both
// vectors.
void ExpectNear(const Vector3& a, const Vector3& b) {
    EXPECT_NEAR(Distance(a, b), 0, 1e-4f)
        << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
}

TEST(MathsTest, RotationsWorkAsInMatchEngine) {
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::forward, Vector3::right);
    // In this left-handed system, a positive angle about x turns the view down.
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::forward, -Vector3::up);
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::right, Vector3::up);
    ExpectNear(Quaternion::Euler(90, 90, 0) * Vector3::forward, -Vector3::up);  // rotates about x before y
    // The direction has length 2, so it needn't be normalized. Looking back is half a turn about
    // y, which swaps left and right.
    ExpectNear(Quaternion::LookRotation({0, 0, -2}) * Vector3::right, -Vector3::right);

    // The last two cases look straight down and straight up. There, turns about y and z have the
    // same axis, so many angles describe one rotation, and the expected reading is the one with z
    // = 0.
    for (const Vector3& angles : {Vector3{10, 20, 30}, {350, 200, 100}, {90, 45, 0}, {270, 300, 0}}) {
        const Quaternion q = Quaternion::Euler(angles);
        ExpectNear(q.eulerAngles(), angles);
        EXPECT_NEAR(Angle(Quaternion::LookRotation(q * Vector3::forward, q * Vector3::up), q), 0, 0.2f);
    }
    EXPECT_NEAR(Angle(RotateTowards({}, Quaternion::Euler(0, 90, 0), 30), {}), 30, 0.01f);
}

TEST(MathsTest, MatricesInvertAndProjectPoints) {
    // The scale differs per axis and is combined with a rotation, so the inverse has to undo the
    // two in the right order.
    const Matrix4 place = Matrix4::Compose({1, 2, 3}, Quaternion::Euler(30, 40, 50), {2, 3, 4});
    ExpectNear((place.Inverse() * place).Point({7, 8, 9}), {7, 8, 9});

    // A field of view of 90 degrees reaches as far up as it looks ahead, and twice as far sideways
    // with an aspect of 2. So 0, 1, 1 lies on the upper edge of the near plane, and 22, 0, 11 on
    // the right edge of the far plane. Depth runs from -1 to 1.
    const Matrix4 lens = Matrix4::Perspective(90, 2, 1, 11);
    const auto seen = [&](const Vector3& p) {
        const Vector4 v = lens * Vector4{p.x, p.y, p.z, 1};
        return Vector3{v.x, v.y, v.z} / v.w;
    };
    ExpectNear(seen({0, 1, 1}), {0, 1, -1});
    ExpectNear(seen({22, 0, 11}), {1, 0, 1});
    // Half the height is 1, so half the width is 2, and z = 3 is the far plane: the point is a
    // corner of the visible box.
    ExpectNear(Matrix4::Orthographic(1, 2, -1, 3).Point({2, 1, 3}), {1, 1, 1});
}

TEST(MathsTest, SmoothDampArrivesAtAnyFrameRate) {
    // About 100, 20 and 4 steps for the same second. From 350 to 10 degrees the short way leads
    // up, so the angle ends at 370 and isn't wrapped to 10.
    for (const float step : {0.01f, 0.05f, 0.25f}) {
        float at = 350;
        float velocity = 0;
        for (float time = 0; time < 1; time += step) {
            at = SmoothDampAngle(at, 10, velocity, 0.25f, step);
            EXPECT_LE(at, 370.001f);  // the short way, without overshooting
        }
        EXPECT_NEAR(at, 370, 0.1f);
    }
}

}  // namespace
}  // namespace hc
