/*
 * Copies an object with everything below it, in two passes. CopyTree builds the objects and
 * components and records the copy of each original in a map. CopyComponents then walks both trees
 * side by side and fills in the members. It needs the complete map, because a member may refer to
 * an object that comes later in the tree.
 */
#include "stage/objects/Instantiate.h"

#include "base/ClassInfo.h"
#include "base/Debug.h"
#include "stage/objects/References.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

SceneObject& CopyTree(const SceneObject& original, std::string_view name, SceneObject& parent, CopyMap& copies) {
    SceneObject& copy = SceneObject::Create(name, &parent);
    copies[&original] = &copy;
    copy.layer = original.layer;
    copy.tag = original.tag;
    copy.staysAcrossScenes = original.staysAcrossScenes;
    copy.SetActive(original.activeSelf());
    const Transform& place = original.transform;
    copy.transform.set_local(place.localPosition(), place.localRotation(), place.localScale());
    for (size_t i = 0; i < original.componentCount(); ++i) {
        const Component& component = original.component(i);
        // Added in the original's order, because CopyComponents pairs the components of both
        // objects by index.
        Component& made = copy.AddComponent(component.componentClass());
        made.set_enabled(component.enabled());
        copies[&component] = &made;
    }
    for (size_t i = 0; i < original.childCount(); ++i) {
        CopyTree(original.child(i), original.child(i).name, copy, copies);
    }
    return copy;
}

void CopyMember(const MemberInfo& member, void* from, void* to, const CopyMap& copies) {
    // The cast gives nullptr for a type without `extra` as well as for one whose `extra` is no
    // ReferenceType. Such members are copied directly.
    const auto* const reference = dynamic_cast<const ReferenceType*>(member.type->extra);
    if (!reference) {
        member.copy(from, to);
        return;
    }
    // Repoints a temporary value, so the original's references stay unchanged, and the copy's
    // setter receives only the final value.
    ValueStorage storage;
    void* const place = storage.Make(*member.type);
    member.get(from, place);
    reference->Repoint(place, copies);
    member.set(to, place);
}

// Copies a component's members in the order in which they were registered, those of its base classes first.
void CopyMembers(const ClassInfo* info, void* from, void* to, const Component& copy, const CopyMap& copies) {
    // A class that isn't registered has no known members, so its copy keeps the values from its
    // constructor.
    if (!info) return;
    // The base part may lie at another address within the component, so both pointers are
    // converted before its members are used.
    if (info->base()) CopyMembers(info->base(), info->ToBase(from), info->ToBase(to), copy, copies);
    for (const MemberInfo& member : info->members()) {
        if (!member.canBeSet || member.isForScripts) continue;
        // Each member has its own try, so one that fails is logged and the rest are still copied.
        try {
            CopyMember(member, from, to, copies);
        } catch (const std::exception& exception) {
            Debug::LogErrorFormat("{0}, copying {1}: {2}", copy, member.name, exception.what());
        }
    }
}

void CopyComponents(const SceneObject& original, SceneObject& copy, const CopyMap& copies) {
    for (size_t i = 0; i < original.componentCount(); ++i) {
        Component& from = original.component(i);
        Component& to = copy.component(i);
        CopyMembers(from.classInfo(), from.self(), to.self(), to, copies);
    }
    for (size_t i = 0; i < original.childCount(); ++i) CopyComponents(original.child(i), copy.child(i), copies);
}

}  // namespace

SceneObject& InstantiateAs(std::string_view name, const SceneObject& original, SceneObject* parent) {
    // Nothing is active below the template root, so no callback runs before the copy is complete.
    CopyMap copies;
    SceneObject& copy = CopyTree(original, name, World::Instance().templateRoot(), copies);
    CopyComponents(original, copy, copies);
    // Comes last, because the copy can become active here, and its callbacks then find all members
    // set.
    copy.SetParent(parent);
    return copy;
}

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent) {
    // Only the top object gets the suffix: "Lamp" becomes "Lamp(Clone)", and its children keep
    // their names.
    return InstantiateAs(original.name + "(Clone)", original, parent);
}

SceneObject* Instantiate(std::string_view templateName, SceneObject* parent) {
    const SceneObject* const original = Templates::Instance().Find(templateName);
    return original ? &Instantiate(*original, parent) : nullptr;
}

}  // namespace hc
