// Smooth curves through points, where a position counts them: 1.5 lies between the second and the third. And a
// component that lays the nodes of a camera's path anew, so that it flies at a steady pace.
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

// A trail: new points come in front, and the oldest fall off. Places that none has reached yet are zero.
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

// Beside a Path.
class ConstantSpeedPath : public Component {
public:
    int amount = 100;    // places at which it looks
    float distance = 2;  // at least, between two nodes

protected:
    void OnStarted() override;
};

}  // namespace hc
