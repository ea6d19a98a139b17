/*
 * Describes the basic types of the stage for reflection, with the names that templates use for
 * their members.
 */
#include "stage/objects/Describe.h"

namespace hc {

void DescribeObjects() {
    // The initialiser of a local static runs once, which makes repeated calls harmless.
    static const bool once = [] {
        ClassInfo::Describe<SceneObject>("SceneObject")
            .Member<&SceneObject::name>("name")
            .Member<&SceneObject::layer>("layer")
            .Member<&SceneObject::tag>("tag")
            .Member<&SceneObject::staysAcrossScenes>("staysAcrossScenes")
            .Property<&SceneObject::activeSelf, &SceneObject::SetActive>("active");
        // The short names stand for local values, relative to the parent, and are written through
        // the setters.
        ClassInfo::Describe<Transform>("Transform")
            .Property<&Transform::localPosition, &Transform::set_localPosition>("position")
            .Property<&Transform::localEulerAngles, &Transform::set_localEulerAngles>("rotation")
            .Property<&Transform::localScale, &Transform::set_localScale>("scale");
        ClassInfo::Describe<Component>("Component").HC_PROPERTIES(Component, enabled);
        return true;
    }();
    static_cast<void>(once);
}

}  // namespace hc
