#include "stage/effects/TriggerBox.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Widget.h"

namespace hc {

bool Overlap(const BoxCollider& a, const BoxCollider& b) {
    const Matrix4& placeA = a.transform().localToWorld();
    const Matrix4& placeB = b.transform().localToWorld();
    // Returns half of each edge vector of a box, in the world.
    const auto sides = [](const Matrix4& place, const Vector3& size) {
        return std::array{place.Column(0) * (size.x / 2), place.Column(1) * (size.y / 2),
                          place.Column(2) * (size.z / 2)};
    };
    const std::array<Vector3, 3> sidesA = sides(placeA, a.size);
    const std::array<Vector3, 3> sidesB = sides(placeB, b.size);
    const Vector3 apart = placeB.Point(b.centre) - placeA.Point(a.centre);

    // The separating axis test. Two boxes are apart if a plane fits between them. In that case there is also such a
    // plane that is parallel to a face of one box, or to one edge of each box. So only these planes are tested.
    const auto fitsBetween = [&](const Vector3& normal) {
        float reach = 0;
        for (const auto& box : {sidesA, sidesB}) {
            for (const Vector3& side : box) reach += std::abs(Dot(side, normal));
        }
        return std::abs(Dot(apart, normal)) > reach;
    };
    for (int i = 0; i < 3; ++i) {
        if (fitsBetween(Cross(sidesA[i], sidesA[(i + 1) % 3])) || fitsBetween(Cross(sidesB[i], sidesB[(i + 1) % 3])))
            return false;
        for (const Vector3& side : sidesB) {
            if (fitsBetween(Cross(sidesA[i], side))) return false;
        }
    }
    return true;
}

void TriggerBox::OnFixedStep(const StageTime& time) {
    const BoxCollider* const own = object().GetComponent<BoxCollider>();
    if (!own || !own->isOn()) return;
    std::vector<Ref<BoxCollider>> inside;
    for (BoxCollider* other : BoxCollider::All()) {
        if (other == own || !Overlap(*own, *other)) continue;
        if (other->object().GetComponent<TriggerBox>() || other->object().GetComponent<Widget>()) continue;
        inside.emplace_back(other);
    }
    // A handler may destroy other colliders, or this box.
    const std::vector<Ref<BoxCollider>> before = std::exchange(m_inside, inside);
    for (const Ref<BoxCollider>& other : inside) {
        if (!isOn()) return;
        if (other && std::find(before.begin(), before.end(), other) == before.end()) onEntered(*other);
    }
}

}  // namespace hc
