/*
 * Answers geometric questions about the half court from the dimensions stored in PlayGround. Build
 * derives the arc's angle and installs the default bounds, so it must run before the three-point
 * tests and before BoundInZone. GetArea combines the single area tests into one result, and the
 * three-point tests all rest on the signed distance from GetDistTo3PTLine.
 */
#include "matchcore/engine/PlayGround.h"

#include "base/ProfileTool.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Math;
using IM::Number;

namespace {

// Keeps positions inside the half court.
class DefaultZoneConstrain : public ZoneConstrain {
public:
    explicit DefaultZoneConstrain(const PlayGround& ground) : m_ground(ground) {}

    std::string name() const override { return "Default"; }
    // Clamps x to both sides of the centre, but z only to the range from the centre line to the
    // baseline. With a centre z of 0 and half.y of 14, z stays within 0 and 14. The height y is
    // left alone.
    void Constraint(IM::Vector3& pos) const override {
        const IM::Vector3& center = m_ground.mCenter;
        const IM::Vector2& half = m_ground.mHalfSize;
        pos.x = Math::Min(Math::Max(pos.x, center.x - half.x), center.x + half.x);
        pos.z = Math::Min(Math::Max(pos.z, center.z), center.z + half.y);
    }

private:
    const PlayGround& m_ground;
};

}  // namespace

void PlayGround::Build() {
    // Acos gives the angle from the x axis to the point where the arc meets the straight line; the
    // rest of the quarter circle is half the arc. A base line of 3 and a radius of 6 give 90 - 60
    // = 30 degrees. The base line mustn't exceed the radius.
    m3PointMaxAngle = Math::QTR_CIRCLE - Math::Acos(m3PointBaseLine / m3PointRadius) / Math::PI * Math::HALF_CIRCLE;
    // This also drops constraints that were added earlier, which is why AddZoneConstrain() has to
    // come after Build().
    mZoneConstrain.clear();
    AddZoneConstrain(std::make_unique<DefaultZoneConstrain>(*this));
}

void PlayGround::BoundInZone(IM::Vector3& pos) const {
    // Each constraint receives the position left by the one before it, so the last enabled one has
    // the final say.
    for (const auto& constrain : mZoneConstrain) {
        if (constrain->enabled) constrain->Constraint(pos);
    }
}

core::Area PlayGround::GetArea(const Player& player) const {
    const ProfileTool section("PlayGround.GetArea");
    const IM::Vector2 pos = player.position().xz();
    if (!In3PointRange(pos)) return core::Area::eFar;
    // The first matching test wins: a point that lies in both the special area and the free throw
    // lane counts as special.
    if (InSpecialArea(pos)) return InSpecialPassArea(pos) ? core::Area::eSpecialPass : core::Area::eSpecial;
    return InFreeThrowLane(pos) ? core::Area::eNear : core::Area::eMiddle;
}

Number PlayGround::GetDistTo3PTLine(IM::Vector2 pos) const {
    const IM::Vector2 fromCenter = pos - v3PtCenter;
    const Number length = fromCenter.magnitude();
    // The centre has no direction, and dividing by its length of zero must be avoided.
    if (length == Number::zero) return m3PointRadius;
    // Within the arc's angle, measured from the direction towards the centre line, the line is a
    // circle. Elsewhere it runs straight along z, and just x counts: with a base line of 6, a
    // point at x = -5 is 1 inside.
    if (IM::Vector2::Angle(fromCenter / length, IM::Vector2::down) <= m3PointMaxAngle) return m3PointRadius - length;
    return m3PointBaseLine - Math::Abs(pos.x);
}

// The special area lies under the basket. It consists of two trapezoids, one in front of the other. The one at the
// baseline is wider.
bool PlayGround::InSpecialArea(IM::Vector2 pos) const {
    const IM::Vector3& size = mSpecialHalfSize;
    const Number baseLine = mCenter.z + mHalfSize.y;
    const Number depth = Math::Abs(baseLine - pos.y);
    if (depth > Number::two * size.y) return false;
    const bool isFirstBand = depth <= size.y;
    // In the first band, the half width shrinks from size.z at the baseline to mBoardSize.z at
    // depth size.y. With size.y = 1, size.z = 3 and mBoardSize.z = 1, the slope is 1/2, and at
    // depth 0.5 the limit is 3 - 0.5 / 0.5 = 2. size.z, mBoardSize.z and size.x must differ, or a
    // divisor becomes zero.
    const Number slope = isFirstBand ? size.y / (size.z - mBoardSize.z) : size.y / (mBoardSize.z - size.x);
    const Number start = baseLine - slope * (isFirstBand ? size.z : mBoardSize.z);
    return Math::Abs(pos.x) <= (Math::Abs(pos.y) - start) / slope;
}

bool PlayGround::InSpecialPassArea(IM::Vector2 pos) const {
    // Checks x alone, so the answer is meaningful just for points that have passed InSpecialArea.
    return Math::Abs(pos.x) > mBoardSize.z;
}

bool PlayGround::InFreeThrowLane(IM::Vector2 pos) const {
    return IM::Vector2::Distance(pos, mScene.mBasket->m_vShootTarget().xz()) < mFreeThrowLane;
}

bool PlayGround::InBaseLine3PointArea(IM::Vector2 pos) const {
    // Covers the last two units before the baseline: with the baseline at z = 14, z must be
    // greater than 12.
    return !In3PointRange(pos) && pos.y > mHalfSize.y + mCenter.z - Number::two;
}

}  // namespace hc
