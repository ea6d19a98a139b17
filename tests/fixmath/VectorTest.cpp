// Tests vectors, rotations and root motion.
#include "matchcore/fixmath/Vector3.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/fixmath/RootMotion.h"
#include "tests/fixmath/Shorthand.h"

namespace IM {

// Prints vectors in the messages of failed tests.
void PrintTo(const Vector3& v, std::ostream* out) {
    *out << v.x.raw << ' ' << v.y.raw << ' ' << v.z.raw;
}
// These overloads sit in namespace IM, outside the unnamed one, because GoogleTest finds PrintTo()
// through the namespace of the printed type. Raw values show differences of a single step, which a
// rounded decimal could hide.
void PrintTo(const Quaternion& q, std::ostream* out) {
    *out << q.x.raw << ' ' << q.y.raw << ' ' << q.z.raw << ' ' << q.w.raw;
}

namespace {

Vector3 V(int x, int y, int z) {
    return {N(x), N(y), N(z)};
}
// Takes raw steps of 1/1024, while V() takes whole units: V(1, 0, 0) equals RawV(1024, 0, 0).
Vector3 RawV(int x, int y, int z) {
    return {Number::Raw(x), Number::Raw(y), Number::Raw(z)};
}

TEST(Vector3, MeasuresLengthsAndAngles) {
    EXPECT_EQ(V(3, 4, 0).magnitude(), N(5));
    // The square root of 3 is 1.73205, and 1.73205 * 1024 = 1773.6. The fraction is cut off, as it
    // is below for 0.6 * 1024 = 614.4 and 0.8 * 1024 = 819.2.
    EXPECT_EQ(Vector3::one.magnitude().raw, 1773);
    EXPECT_EQ(V(3, 4, 0).normalized(), RawV(614, 819, 0));
    EXPECT_EQ(Vector3::zero.normalized(), Vector3::zero);
    EXPECT_EQ(Vector3::Angle(Vector3::right, Vector3::forward).raw, 92131);  // a little less than 90 degrees
    // Unlike Angle(), FromToAngle() tells right from left by measuring on past a half turn: to the
    // left it gives 360 * 1024 - 92131 = 276509.
    EXPECT_EQ(Vector3::FromToAngle(Vector3::forward, Vector3::right).raw, 92131);
    EXPECT_EQ(Vector3::FromToAngle(Vector3::forward, Vector3::left).raw, 276509);
    // A zero vector has no direction. It counts as perpendicular to the other vector, and no error
    // is thrown.
    EXPECT_EQ(Vector3::AngleRad(Vector3::zero, Vector3::up), Math::HALF_PI);
    EXPECT_EQ(Vector2::AngleRad(Vector2::up, Vector2::down).raw, 3216);
    EXPECT_EQ(Vector2::Distance(V(1, 0, 1).xz(), V(4, 0, 5).xz()), N(5));
}

TEST(Vector3, DividesByComponents) {
    EXPECT_EQ(V(2, 4, 8) / V(2, 2, 4), V(1, 2, 2));
    // A component divided by zero becomes zero, so callers get neither an error nor a huge value.
    EXPECT_EQ(Vector3::one / V(0, 1, 1), V(0, 1, 1));
    EXPECT_EQ(Vector3::one / Number::zero, Vector3::zero);
}

TEST(Vector3, SlerpTurnsByAnAngle) {
    // The last argument is an angle in radians, not a share between 0 and 1. Turning by 45 degrees
    // gives 0.7071 * 1024 = 724 for both components.
    const Vector3 diagonal = Vector3::Slerp(Vector3::forward, Vector3::right, Math::Deg2Rad(N(45)));
    EXPECT_TRUE(Vector3::Approximately(diagonal, RawV(724, 0, 724)));
    EXPECT_EQ(Vector3::Slerp(Vector3::forward, Vector3::forward, Number::one), Vector3::forward);
    // Between opposite directions, Slerp rotates in the horizontal plane, so the direction half way points to the side.
    const Vector3 side = Vector3::Slerp(Vector3::forward, Vector3::back, Math::HALF_PI);
    EXPECT_TRUE(Vector3::Approximately(side, Vector3::right)) << side.ToString();
    // Four radians are more than the half turn between the two directions, so Slerp stops at the
    // target and doesn't turn past it.
    EXPECT_EQ(Vector3::Slerp(Vector3::forward, Vector3::back, N(4)), Vector3::back);
}

TEST(Vector3, ThrowsForCoordinatesOutOfRange) {
    // The limit itself is still valid, although the message prints it in round brackets: 22 * 1024
    // = 22528 passes, and the next raw step, 22529, throws. ErrorOf() gives "none" if nothing was
    // thrown.
    EXPECT_EQ(ErrorOf([] { Vector3::Dot(V(0, 22, 0), V(0, -22, 0)); }), "none");
    EXPECT_EQ(ErrorOf([] { Vector3::Dot(Vector3::zero, RawV(0, 0, 22529)); }),
              "Number Vector3.z:22529 out of range:(-22528, 22528)");
    EXPECT_EQ(ErrorOf([] { V(0, 23, 0).xy().magnitude(); }), "Number Vector2.y:23552 out of range:(-22528, 22528)");
    EXPECT_EQ(ErrorOf([] { Quaternion(N(23), N(0), N(0), N(0)); }),
              "Number Quaternion.x:23552 out of range:(-22528, 22528)");
}

TEST(Vector3, ParsesAllItsTextFormats) {
    // Brackets and commas are both optional, but the number of elements must be exact. A lone
    // bracket counts as no elements.
    for (const char* text : {"(1, 2, 3)", "1,2,3", "1 2 3", "(1 2 3)"}) EXPECT_EQ(Vector3::Parse(text), V(1, 2, 3));
    EXPECT_EQ(V(1, -2, 3).ToString(), "(1, -2, 3)");
    EXPECT_EQ(ErrorOf([] { Vector3::Parse("1,2"); }), "The input text must contains 3 elements.");
    EXPECT_EQ(ErrorOf([] { Vector3::Parse("("); }), "The input text must contains 3 elements.");
    EXPECT_EQ(ErrorOf([] { Quaternion::Parse("(1, 2, 3)"); }), "The input text must contains 4 elements.");
    EXPECT_EQ(Quaternion::Parse("(0, 0, 0, 1)"), Quaternion::identity);
    EXPECT_EQ(Quaternion::identity.ToString(), "(0, 0, 0, 1)");
    EXPECT_EQ(V(1, 2, -3).xz().ToString(), "(1, -3)");
}

TEST(Quaternion, TurnsVectors) {
    const Quaternion right = Quaternion::Euler(N(0), N(90), N(0));
    // A turn by 90 degrees stores the sine and cosine of half the angle, and both are 0.7071, or
    // 724 raw. Unchecked() takes the components as they are, without the range check of the
    // constructor.
    EXPECT_EQ(right, Quaternion::Unchecked(Number::Raw(0), Number::Raw(724), Number::Raw(0), Number::Raw(724)));
    const Vector3 turned = right * V(0, 0, 10);
    // The rounded components make the turned vector slightly inexact, so the result may be off by
    // 0.02 for a vector of length 10.
    EXPECT_LT((turned - V(10, 0, 0)).magnitude(), Number::Parts(0, 20)) << turned.ToString();
    EXPECT_EQ(Quaternion::identity * V(1, 2, 3), V(1, 2, 3));
    EXPECT_EQ(Quaternion().normalized(), Quaternion::identity);
    EXPECT_EQ((right * N(2)).y, right.y + right.y);

    // AngleAxis() and LookRotation() are less exact, because their square roots have only five fractional bits.
    for (const Quaternion& q : {Quaternion::AngleAxis(N(90), Vector3::up), Quaternion::LookRotation(Vector3::right)}) {
        EXPECT_LT((q * V(0, 0, 10) - V(10, 0, 0)).magnitude(), Number::Parts(0, 200));
    }
}

TEST(Quaternion, ReturnsPitchYawAndRoll) {
    // 330 degrees is the same turn as -30, so it shows that the angles come back as positive
    // values. Turning about one axis at a time ties each argument of Euler() to its getter.
    for (const int degrees : {0, 30, 60, 330}) {
        const Number angle = N(degrees);
        const Number tolerance = Number::Parts(0, 300);
        EXPECT_TRUE(Number::Approximately(Quaternion::Euler(angle, N(0), N(0)).pitch(), angle, tolerance)) << degrees;
        EXPECT_TRUE(Number::Approximately(Quaternion::Euler(N(0), angle, N(0)).yaw(), angle, tolerance)) << degrees;
        EXPECT_TRUE(Number::Approximately(Quaternion::Euler(N(0), N(0), angle).roll(), angle, tolerance)) << degrees;
    }
}

// Stands in for a player: it keeps the last movement and rotation it was given and counts the
// resets. Its initial rotation is the identity, so movements arrive without being turned.
struct Runner : IRootMotionTarget {
    void ResetRoot() override { ++resets; }
    void Apply(const Vector3& movement, const Quaternion& rotation) override { moved = movement, turned = rotation; }
    Quaternion GetInitialRotation() override { return facing; }
    Vector3 GetInitialPosition() override { return {}; }

    Quaternion facing = Quaternion::identity;
    Vector3 moved;
    Quaternion turned;
    int resets = 0;
};

TEST(RootMotion, MovesByWhatTheRootMovedSinceTheLastCall) {
    Runner runner;
    RootMotion motion(runner);
    motion.Apply(V(0, 0, 1), N(0), Number::one);
    EXPECT_EQ(runner.moved, Vector3::zero);  // Reset() hasn't been called yet

    motion.Reset();
    motion.Apply(V(0, 0, 1), N(90), Number::one);
    EXPECT_EQ(runner.moved, V(0, 0, 1));
    EXPECT_EQ(runner.turned, Quaternion::Euler(N(0), N(90), N(0)));
    motion.scale = V(1, 1, 2);
    // The root went from z = 1 to z = 3. This 2 is doubled by the scale and halved by the last
    // argument, which gives 2. The angle is still 90, so nothing is left to turn.
    motion.Apply(V(0, 0, 3), N(90), Number::half);
    EXPECT_EQ(runner.moved, V(0, 0, 2));
    EXPECT_EQ(runner.turned, Quaternion::identity);

    motion.dirMove = Vector3::back;  // used instead of the facing direction
    motion.Apply(V(0, 0, 4), N(90), Number::one);
    // The root moved by 1, doubled by the scale, and dirMove points it backwards: -2.
    EXPECT_LT((runner.moved - V(0, 0, -2)).magnitude(), Number::Parts(0, 20)) << runner.moved.ToString();
    // Four calls of Apply() and one of Reset() lead to four resets, so one of these five calls
    // doesn't reset the target.
    EXPECT_EQ(runner.resets, 4);
}

}  // namespace
}  // namespace IM
