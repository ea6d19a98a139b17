/*
 * Evaluates splines at fractional indices and thins out the nodes of a path. Both spline classes
 * use one helper, which scales an index to a share of the whole path, but each passes its own
 * tension.
 */
#include "client/views/paths/Spline.h"

#include <algorithm>

#include "stage/effects/Path.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

Vector3 PointAt(const std::vector<Vector3>& points, float position, float tension) {
    // Fewer than two points would make the divisor below useless. With 5 points, position 1.5
    // becomes 0.375.
    return points.size() < 2 ? PointOnPath(points, 0)
                             : PointOnPath(points, position / static_cast<float>(points.size() - 1), tension);
}

}  // namespace

Vector3 Spline::GetPoint(float position) const {
    return PointAt(arPos, position, 0.5f);
}

void SplineDyn::SetPointNumMax(int count) {
    arPos.assign(static_cast<size_t>(std::max(count, 0)), {});
    PointNumCur = 0;
}

void SplineDyn::PushFront(const Vector3& point) {
    ++PointPushHistory;
    if (arPos.empty()) return;
    arPos.pop_back();
    arPos.insert(arPos.begin(), point);
    PointNumCur = std::min(PointNumCur + 1, static_cast<int>(arPos.size()));
}

Vector3 SplineDyn::GetPoint(float position) const {
    return PointAt(arPos, position, 0.8f);
}

void ConstantSpeedPath::OnStarted() {
    Path* const path = object().GetComponent<Path>();
    if (!path || path->nodes.empty()) return;

    std::vector<Vector3> nodes = {path->nodes.front()};
    for (int i = 0; i < amount; ++i) {
        const Vector3 point = PointOnPath(path->nodes, static_cast<float>(i) / static_cast<float>(amount));
        // Measures from the last node that was kept, so closer samples are skipped.
        if (Distance(nodes.back(), point) > distance) nodes.push_back(point);
    }
    // The samples stop short of the end, so it is added here, however near the previous node is.
    nodes.push_back(path->nodes.back());
    path->nodes = std::move(nodes);
}

}  // namespace hc
