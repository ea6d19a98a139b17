#include "stage/figures/SpringBone.h"

#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

constexpr float kStep = 1.0f / 60;
// The most seconds that are simulated in a frame. After a longer frame, nobody would notice the difference.
constexpr float kMostTime = 0.1f;

}  // namespace

void SpringBone::OnEnabled() {
    if (m_links.empty()) FindLinks();
    for (Link& link : m_links) {
        if (link.object) link.end = link.endBefore = link.object->transform.ToWorld(link.toEnd);
    }
    m_accumulator = 0;
}

void SpringBone::FindLinks() {
    SceneObject* next = &object();
    Vector3 way;
    while (next) {
        SceneObject* const child = next->childCount() > 0 ? &next->child(0) : nullptr;
        // The last link has no child, so it is as long as the one before.
        if (child) way = child->transform.localPosition();
        if (Length(way) > 0) m_links.push_back({next, way, next->transform.localRotation(), {}, {}});
        next = child;
    }
}

void SpringBone::OnLateUpdate(const StageTime& time) {
    m_accumulator = std::min(m_accumulator + time.seconds(), kMostTime);
    int steps = 0;
    for (; m_accumulator >= kStep; m_accumulator -= kStep) ++steps;
    // Starts with the first link, because each link hangs on the one before it.
    for (Link& link : m_links) {
        if (!link.object) continue;
        link.object->transform.set_localRotation(link.rest);
        for (int i = 0; i < steps; ++i) Step(link);
        Turn(link);
    }
}

void SpringBone::Step(Link& link) const {
    const Transform& transform = link.object->transform;
    const Vector3 start = transform.position();
    const Vector3 hanging = transform.ToWorld(link.toEnd);
    const float length = Distance(start, hanging);

    Vector3 next = link.end + (link.end - link.endBefore) * (1 - drag) + gravity * (kStep * kStep);
    next += (hanging - next) * stiffness;
    for (const Ref<SpringBoneCollider>& ref : colliders) {
        const SpringBoneCollider* const collider = ref.get();
        if (!collider || !collider->isOn()) continue;
        const Vector3 centre = collider->transform().ToWorld(collider->offset);
        const float apart = collider->radius * collider->transform().scale().x + radius;
        if (Distance(next, centre) < apart) next = centre + Normalized(next - centre) * apart;
    }
    link.endBefore = link.end;
    link.end = start + Normalized(next - start) * length;
}

void SpringBone::Turn(const Link& link) const {
    Transform& transform = link.object->transform;
    const Vector3 start = transform.position();
    const Quaternion swing = Quaternion::FromToRotation(transform.ToWorld(link.toEnd) - start, link.end - start);
    transform.set_rotation(swing * transform.rotation());
}

}  // namespace hc
