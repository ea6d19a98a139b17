/*
 * Registers the spring bone and collider types under text names, so that their public settings can
 * be reached by those names.
 */
#include "stage/figures/DescribeFigures.h"

#include "stage/figures/SpringBone.h"
#include "stage/objects/Describe.h"

namespace hc {

void DescribeFigures() {
    static bool isDone = false;
    // The flag is set before the descriptions run, so a repeated call returns here and describes
    // nothing twice.
    if (std::exchange(isDone, true)) return;
    DescribeComponent<SpringBoneCollider>("SpringBoneCollider")
        .Member<&SpringBoneCollider::radius>("radius")
        .Member<&SpringBoneCollider::offset>("offset");
    DescribeComponent<SpringBone>("SpringBone")
        .Member<&SpringBone::stiffness>("stiffness")
        .Member<&SpringBone::drag>("drag")
        .Member<&SpringBone::gravity>("gravity")
        .Member<&SpringBone::radius>("radius")
        .Member<&SpringBone::colliders>("colliders");
}

}  // namespace hc
