// Splines through a list of points. A position on a spline is a fractional index: 1.5 lies between the second and the
// third point. ConstantSpeedPath spaces the nodes of a camera's path evenly, so that the camera flies at a steady
// speed.
#pragma once

#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Spline {
public:
    void SetSplinePoints(std::vector<Vector3> points) { arPos = std::move(points); }
    int PointNum() const { return static_cast<int>(arPos.size()); }
    bool IsOK() const { return arPos.size() >= 2; }
    Vector3 GetPoint(float position) const;

private:
    std::vector<Vector3> arPos;
};

// A trail with a fixed number of points: a new point is added in front, and the oldest one is dropped. Points that
// haven't been set yet are zero.
class SplineDyn {
public:
    void SetPointNumMax(int count);
    void PushFront(const Vector3& point);
    int PointNum() const { return PointNumCur; }
    int PointNumHistory() const { return PointPushHistory; }
    bool IsOK() const { return !arPos.empty(); }
    Vector3 GetPoint(float position) const;

private:
    std::vector<Vector3> arPos;
    int PointNumCur = 0;
    int PointPushHistory = 0;
};

// Replaces the nodes of a Path by evenly spaced ones. The Path must be on the same object.
class ConstantSpeedPath : public Component {
public:
    int amount = 100;    // number of points at which the path is sampled
    float distance = 2;  // least distance between two nodes

protected:
    void OnStarted() override;
};

}  // namespace hc
