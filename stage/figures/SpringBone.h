// Hair, ribbons, chains: lets a row of objects swing behind what moves them. It stands on the first of the row; each
// next one is the first child of the one before. When the clips have posed the figure, every link is drawn back to how
// it hangs in its parent, slowed down by the air, and kept out of the colliders.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "stage/maths/Quaternion.h"
#include "stage/objects/Component.h"

namespace hc {

// A ball that springs stay out of: a head, a neck.
class SpringBoneCollider : public Component {
public:
    float radius = 0.1f;
    Vector3 offset;  // in its object's space
};

class SpringBone : public Component {
public:
    float stiffness = 0.12f;  // how much of the way back it takes with each fixed step; 1 doesn't swing at all
    float drag = 0.12f;       // how much of its speed it loses meanwhile
    Vector3 gravity = {0, -4, 0};
    float radius = 0.02f;  // of the links
    std::vector<Ref<SpringBoneCollider>> colliders;

protected:
    void OnEnabled() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    struct Link {
        Ref<SceneObject> object;
        Vector3 toEnd;  // in its own space, as it was made
        Quaternion rest;
        Vector3 end;  // in the world
        Vector3 endBefore;
    };
    void FindLinks();
    void Step(Link& link) const;
    void Turn(const Link& link) const;

    std::vector<Link> m_links;
    float m_open = 0;  // time that no step has taken up yet
};

}  // namespace hc
