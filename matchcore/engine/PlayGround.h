// The half court. It finds the shooting area of a point and its distance from the three-point line, and keeps players
// and balls within bounds. x runs across the court, z along it, towards the baseline and the basket. A Vector2 here is
// a point (x, z) on the floor.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "matchcore/fixmath/Vector3.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class GameScene;
class Player;

// Keeps positions within bounds. Game modes may add their own constraints.
class ZoneConstrain {
public:
    virtual ~ZoneConstrain() = default;
    virtual std::string name() const = 0;
    virtual void Constraint(IM::Vector3& pos) const = 0;
    bool enabled = true;
};

class PlayGround {
public:
    explicit PlayGround(GameScene& scene) : mScene(scene) {}
    // Call this after the dimensions below have been set, and before AddZoneConstrain().
    void Build();

    void AddZoneConstrain(std::unique_ptr<ZoneConstrain> constrain) { mZoneConstrain.push_back(std::move(constrain)); }
    const std::vector<std::unique_ptr<ZoneConstrain>>& zoneConstrains() const { return mZoneConstrain; }
    void BoundInZone(IM::Vector3& pos) const;

    core::Area GetArea(const Player& player) const;
    // Whether a point is inside the three-point line, after moving the line outwards by `offset` metres.
    bool In3PointRange(IM::Vector2 pos, IM::Number offset = {}) const {
        return GetDistTo3PTLine(pos) + offset > IM::Number::zero;
    }
    IM::Number GetDistTo3PTLine(IM::Vector2 pos) const;  // positive inside the line
    bool InSpecialArea(IM::Vector2 pos) const;
    bool InSpecialPassArea(IM::Vector2 pos) const;
    bool InFreeThrowLane(IM::Vector2 pos) const;
    bool InBaseLine3PointArea(IM::Vector2 pos) const;

    IM::Vector2 mHalfSize;
    IM::Vector3 mCenter;  // middle of the centre line
    IM::Vector3 mBasketPos;
    IM::Vector3 mSpecialHalfSize;
    IM::Number m3PointRadius;
    IM::Number m3PointBaseLine;  // distance of the three-point line's straight ends from x = 0
    IM::Vector2 v3PtCenter;
    IM::Number mFreeThrowLane;
    IM::Number m2PointRadius;
    IM::Number mLineWidth;
    IM::Number mDist3PtOutside = IM::Number::Parts(1, 800);
    IM::Number m3PointMaxAngle;  // half the angle of the three-point arc, in degrees
    IM::Vector3 mBoardSize;
    GameScene& mScene;

private:
    std::vector<std::unique_ptr<ZoneConstrain>> mZoneConstrain;
};

}  // namespace hc
