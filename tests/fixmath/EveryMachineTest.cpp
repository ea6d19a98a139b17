// Two machines play the same match only if they compute the same numbers. So every compiler and optimisation level must
// produce the checksums below. If a checksum differs, the other tests in this folder help to find the function that
// returns a different result.
#include <gtest/gtest.h>

#include <array>

#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/fixmath/Random.h"

namespace IM {
namespace {

// Computes the CRC-32 of 32-bit values, lowest byte first.
class Crc {
public:
    // The lowest byte of m_rest, mixed with the next byte of the value, picks a table entry, which
    // is then combined with the rest shifted down by eight bits. A 16-bit table entry is widened
    // to 32 bits first, so it also counts as four bytes.
    void Add(int32_t value) {
        for (int byte = 0; byte < 4; ++byte) {
            m_rest = kTable[(m_rest ^ static_cast<uint32_t>(value) >> 8 * byte) & 0xFF] ^ m_rest >> 8;
        }
    }
    // Adds the raw integer, so a difference of a single step, which rounded text could hide, still
    // changes the checksum.
    void Add(Number n) { Add(n.raw); }
    void Add(const Vector3& v) { Add(v.x), Add(v.y), Add(v.z); }
    void Add(const Quaternion& q) { Add(q.x), Add(q.y), Add(q.z), Add(q.w); }
    uint32_t value() const { return ~m_rest; }

private:
    // Entry i is what remains of the byte i after eight shifts, each of which mixes in the
    // constant if a 1 drops out. For 128, seven shifts leave 1, and the eighth leaves 0xEDB88320.
    static constexpr std::array<uint32_t, 256> kTable = [] {
        std::array<uint32_t, 256> table{};
        for (uint32_t i = 0; i < 256; ++i) {
            table[i] = i;
            for (int bit = 0; bit < 8; ++bit) table[i] = table[i] >> 1 ^ (table[i] & 1 ? 0xEDB88320 : 0);
        }
        return table;
    }();

    // Starts with all bits set. From 0, leading zero values would leave the rest at 0 and go
    // unnoticed.
    uint32_t m_rest = 0xFFFFFFFF;
};

TEST(EveryMachine, HasSameTrigonometricTablesAndRandomNumbers) {
    Crc crc;
    for (const int16_t value : TriTable::cosTable) crc.Add(value);
    for (const int16_t value : TriTable::asinTable) crc.Add(value);
    for (const int16_t value : TriTable::atanTable) crc.Add(value);
    Random random(1);
    for (int i = 0; i < 1'000'000; ++i) crc.Add(static_cast<int32_t>(random.RandomInt()));
    EXPECT_EQ(crc.value(), 0x0C4A46DCu);
}

TEST(EveryMachine, ComputesTheSame) {
    Crc crc;
    Random random(2);
    // The upper bound of RandomInt is exclusive, hence the + 1: raw values run from -size to size.
    const auto number = [&](int32_t size) { return Number::Raw(random.RandomInt(-size, size + 1)); };
    // Three statements fix the order of the draws. As arguments of one call, they could be drawn
    // in a different order by each compiler.
    const auto vector = [&](int32_t size) {
        Vector3 v;
        v.x = number(size);
        v.y = number(size);
        v.z = number(size);
        return v;
    };

    for (int i = 0; i < 5000; ++i) {
        // Raw sizes run from 2^10 to 2^30 for a, and to 2^26 for b. The periods 21 and 17 have no
        // common factor, so all 357 pairs of sizes occur.
        const Number a = number(1 << (10 + i % 21));
        const Number b = number(1 << (10 + i % 17));
        for (const Number result : {a + b, a - b, a * b, a / b, a % b}) crc.Add(result);
        // The arguments often lie outside the ranges that Cos and Asin accept, so the fast
        // variants are used here. Sqrt throws on negative numbers, hence Abs.
        for (const Number result :
             {Math::Deg2Rad(a), Math::Rad2Deg(a), Math::fastCos(a), Math::fastSin(a), Math::fastAsin(b), Math::Atan(a),
              Math::Atan2(a, b), Math::DeltaAngle(a, b), Math::Lerp(a, b, Number::half), Math::Sqrt(Math::Abs(a))}) {
            crc.Add(result);
        }

        const Vector3 u = vector(Math::MAX_LENGTH.raw);
        const Vector3 v = vector(Math::MAX_LENGTH.raw);
        for (const Number result : {Vector3::Dot(u, v), u.magnitude(), Vector3::Angle(u, v), Vector3::FromToAngle(u, v),
                                    Vector2::Angle(u.xz(), v.xz())}) {
            crc.Add(result);
        }
        const Vector3 from = u.normalized();
        const Vector3 to = v.normalized();
        const Number angle = number(Math::PI.raw);
        for (const Vector3& result : {from, Vector3::Cross(u, v), Vector3::Slerp(from, to, angle)}) crc.Add(result);

        const Vector3 degrees = vector(Math::CIRCLE.raw);
        const Quaternion p = Quaternion::Euler(degrees.x, degrees.y, degrees.z);
        const Quaternion q = Quaternion::LookRotation(u);
        for (const Quaternion& result : {p, q, p * q, p.normalized(), Quaternion::AngleAxis(degrees.x, to)}) {
            crc.Add(result);
        }
        crc.Add(p * from);
        crc.Add(p.eulerAngles());
    }
    EXPECT_EQ(crc.value(), 0x77C20082u);
}

}  // namespace
}  // namespace IM
