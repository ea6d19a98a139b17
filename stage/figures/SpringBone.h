// Lets a chain of objects swing when its parent moves: hair, ribbons, necklaces. Add it to the first object of the
// chain; each further link is the first child of the one before. After the clips have posed the figure, every link is
// pulled back to its rest pose, slowed down by drag, and kept out of the colliders.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "stage/maths/Quaternion.h"
#include "stage/objects/Component.h"

namespace hc {

// A sphere that spring bones stay out of, such as a head or a neck.
class SpringBoneCollider : public Component {
public:
    float radius = 0.1f;
    Vector3 offset;  // in its object's space
};

class SpringBone : public Component {
public:
    // How far a link returns towards its rest pose in 1/60 second: 0 not at all, 1 completely, so that it never swings.
    float stiffness = 0.12f;
    float drag = 0.12f;  // share of its speed that a link loses in 1/60 second
    Vector3 gravity = {0, -4, 0};
    float radius = 0.02f;  // of the links
    std::vector<Ref<SpringBoneCollider>> colliders;

protected:
    void OnEnabled() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    struct Link {
        Ref<SceneObject> object;
        Vector3 toEnd;  // end of the link in its object's own space, in the rest pose
        Quaternion rest;
        Vector3 end;  // in the world
        Vector3 endBefore;
    };
    void FindLinks();
    void Step(Link& link) const;
    void Turn(const Link& link) const;

    std::vector<Link> m_links;
    float m_accumulator = 0;  // seconds that haven't been simulated yet
};

}  // namespace hc
