/*
 * Evaluates smooth curves through lists of points, and moves and turns an object along them. Show
 * places the object and remembers how far it is; Turn uses that to look ahead, unless there is a
 * target to look at. The text form of point lists is here too, so that nodes can be written as
 * text.
 */
#include "stage/effects/Path.h"

#include <algorithm>

#include "base/Text.h"
#include "stage/maths/TypeTexts.h"
#include "stage/objects/World.h"

namespace hc {

// Nodes are relative to the object's position only: its rotation and scale don't affect them.
std::vector<Vector3> Path::worldNodes() const {
    std::vector<Vector3> points = nodes;
    for (Vector3& point : points) point += transform().position();
    return points;
}

Path* Path::Find(std::string_view objectName) {
    const SceneObject* const object = World::Instance().Find(objectName);
    return object ? object->GetComponent<Path>() : nullptr;
}

// Each section between two nodes takes an equal part of `share`, whatever its length, so widely
// spaced nodes mean faster movement.
Vector3 PointOnPath(std::span<const Vector3> nodes, float share, float tension) {
    if (nodes.empty()) return {};
    const auto last = static_cast<int>(nodes.size()) - 1;
    const float place = Clamp01(share) * static_cast<float>(last);
    // With 4 nodes, a share of 0.5 is place 1.5: section 1, halfway. A share of 1 stays in section
    // 2 with t = 1, which is exactly the last node.
    const int index = std::min(static_cast<int>(place), std::max(last - 1, 0));
    const float t = place - static_cast<float>(index);
    // Beyond the ends the outermost node is repeated, so the first and last sections need no
    // special case.
    const auto node = [&](int i) { return nodes[std::clamp(i, 0, last)]; };
    // At each node, the curve has the direction from the previous node to the next one.
    const Vector3 a = node(index), b = node(index + 1);
    const Vector3 leaving = (b - node(index - 1)) * tension;
    const Vector3 arriving = (node(index + 2) - a) * tension;
    const float t2 = t * t, t3 = t2 * t;
    return a * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) + arriving * (t3 - t2);
}

TweenPath& TweenPath::Begin(SceneObject& object, float seconds, std::span<const Vector3> nodes) {
    TweenPath& tween = object.GetOrAdd<TweenPath>();
    tween.nodes.assign(nodes.begin(), nodes.end());
    const Vector3 here = object.transform.position();
    // Starts the path where the object is, so that it doesn't jump to the first node.
    if (!nodes.empty() && Distance(here, nodes.front()) > 0.01f) tween.nodes.insert(tween.nodes.begin(), here);
    tween.duration = seconds;
    tween.m_elapsedLookTime = 0;
    tween.PlayForward();
    tween.ResetToBeginning();
    return tween;
}

void TweenPath::OnEnabled() {
    m_elapsedLookTime = 0;
    Tween::OnEnabled();
}

void TweenPath::OnUpdate(const StageTime& time) {
    Tween::OnUpdate(time);
    // Comes after the base class's update, so that turning uses the position of this frame.
    Turn(static_cast<float>(ignoresTimeScale ? time.realDelta : time.delta));
}

void TweenPath::Show(float part) {
    m_part = part;
    if (!nodes.empty()) transform().set_position(PointOnPath(nodes, part));
}

void TweenPath::Turn(float seconds) {
    Vector3 wanted;
    if (const SceneObject* const target = lookAt.get()) {
        wanted = target->transform.position() - transform().position();
    } else if (looksAhead && !nodes.empty()) {
        constexpr float kStep = 0.01f;
        // PointOnPath limits the share to 0 to 1, so at the ends this is the direction over half
        // the distance.
        wanted = PointOnPath(nodes, m_part + kStep) - PointOnPath(nodes, m_part - kStep);
    }
    // Too short to give a direction. The rotation stays, and the look time doesn't advance.
    if (Length(wanted) < 1e-4f) return;
    const float left = lookTime - m_elapsedLookTime;
    // With a lookTime of 1 and frames of 0.25 seconds, the parts are 1/4, 1/3, 1/2 and 1: equal
    // turns towards a target at rest. Afterwards the part stays 1, and the object follows without
    // delay.
    const float part = left > seconds ? seconds / left : 1;
    m_elapsedLookTime += seconds;
    transform().set_rotation(Slerp(transform().rotation(), Quaternion::LookRotation(wanted), part));
}

std::string TypeText<std::vector<Vector3>>::Write(const std::vector<Vector3>& points) {
    std::string text;
    for (const Vector3& point : points) text += (text.empty() ? "" : "; ") + TypeText<Vector3>::Write(point);
    return text;
}

std::vector<Vector3> TypeText<std::vector<Vector3>>::Read(std::string_view text) {
    std::vector<Vector3> points;
    // Blank text means no points, not one point read from nothing.
    if (Trim(text).empty()) return points;
    for (const std::string_view point : Split(text, ';')) points.push_back(TypeText<Vector3>::Read(Trim(point)));
    return points;
}

}  // namespace hc
