/*
 * Keeps the tree of scene objects and tells components when their object's activity or place
 * changes. Adopt and TakeFromParent hand over ownership, and RefreshActivity then brings the flags
 * below the object in line with its new parent. Changes to the tree's order clear a flag in World,
 * so that treeOrder() numbers the objects again when it is next asked. Callbacks can change the
 * tree, so the loops that run them go over copied lists. Destroy and DestroyAfter only queue the
 * object, while DestroyNow disables it, ends it and hands it to World's list of dead objects.
 */
#include "stage/objects/SceneObject.h"

#include <algorithm>

#include "base/ClassInfo.h"
#include "base/Debug.h"
#include "base/Errors.h"
#include "stage/objects/World.h"

namespace hc {

SceneObject::SceneObject(std::string_view objectName) : name(objectName), transform(*this) {}

SceneObject& SceneObject::Create(std::string_view name, SceneObject* parent) {
    std::unique_ptr<SceneObject> made(new SceneObject(name));
    SceneObject& object = *made;
    (parent ? *parent : *World::Instance().m_scene).Adopt(std::move(made));
    // Adopt only links the object, whose m_isActive is still false. This call switches it on if
    // its parent is active.
    object.RefreshActivity();
    return object;
}

std::string SceneObject::path() const {
    const SceneObject* const above = parent();
    return above ? above->path() + "/" + name : name;
}

// --- active and inactive objects

void SceneObject::SetActive(bool active) {
    // Below an inactive parent, this only records the switch: SpreadActivity finds m_isActive
    // unchanged and stops. The object becomes active later, together with its parent.
    m_isActiveSelf = active;
    RefreshActivity();
}

// Sets all flags before the first callback, so that each callback sees the new state of all objects. A callback may
// change the activity again, so each component checks the current flags when its turn comes.
void SceneObject::RefreshActivity() {
    std::vector<Component*> changed;
    SpreadActivity(changed);
    for (Component* component : changed) component->CreateIfActive();
    for (Component* component : changed) {
        component->RefreshIsOn();
        // Tests the object, not the component: a component that is merely off keeps its routines
        // here.
        if (!component->object().m_isActive) component->StopAllRoutines();
    }
}

void SceneObject::SpreadActivity(std::vector<Component*>& changed) {
    // m_isEnding counts as inactive, so DestroyNow can switch off the whole tree and leave
    // m_isActiveSelf as it is.
    const bool active = m_isActiveSelf && !m_isEnding && m_parent && m_parent->m_isActive;
    // Children depend on this object only through m_isActive. If it stays the same, nothing below
    // can change either.
    if (active == m_isActive) return;
    m_isActive = active;
    for (const auto& component : m_components) changed.push_back(component.get());
    for (const auto& child : m_children) child->SpreadActivity(changed);
}

// --- parents and children

SceneObject* SceneObject::parent() const {
    // Objects at the top have a hidden root as their parent: the scene, the template root or the system root. This
    // returns nullptr for them.
    return m_parent && m_parent->m_parent ? m_parent : nullptr;
}

void SceneObject::SetParent(SceneObject* newParent, Keep keep) {
    World& world = World::Instance();
    SceneObject& target = newParent ? *newParent : *world.m_scene;
    if (&target == m_parent) return;
    if (m_isDead) throw MissingError(Format("{0} can't be moved: it is being destroyed.", *this));
    // Otherwise the object would end up owning its own parent, in a loop cut off from the scene.
    if (target.IsBelow(*this)) throw ArgumentError(Format("{0} can't be moved below itself.", *this));

    if (keep == Keep::World) {
        // These have to be read before the move, because they depend on the old parent.
        const Vector3 position = transform.position();
        const Quaternion rotation = transform.rotation();
        const Vector3 scale = transform.scale();
        target.Adopt(TakeFromParent());
        const Vector3 outer = newParent ? newParent->transform.scale() : Vector3::one;
        // A world scale of 6 below a parent of scale 2 gives a local scale of 3. Below a parent of
        // scale 0, no local scale could keep the world scale, so it is taken over undivided.
        const auto inner = [](float whole, float part) { return part != 0 ? whole / part : whole; };
        transform.set_localScale({inner(scale.x, outer.x), inner(scale.y, outer.y), inner(scale.z, outer.z)});
        transform.set_position(position);
        transform.set_rotation(rotation);
    } else {
        target.Adopt(TakeFromParent());
    }
    // Runs before RefreshActivity, so it goes by the activity from before the move. Components
    // that the move switches on aren't told that they moved, but those that it switches off still
    // are.
    TellMoved();
    RefreshActivity();
}

void SceneObject::Adopt(std::unique_ptr<SceneObject> child) {
    if (m_isDead) throw MissingError(Format("{0} is being destroyed, so it can't get children.", *this));
    child->m_parent = this;
    child->transform.MarkChanged();
    m_children.push_back(std::move(child));
    World::Instance().m_isTreeNumbered = false;
}

// The caller must keep the result, or the object is deleted. m_parent still points to the old
// parent afterwards, which SetSiblingIndex relies on, and clearing World's numbering flag is left
// to the callers.
std::unique_ptr<SceneObject> SceneObject::TakeFromParent() {
    auto& siblings = m_parent->m_children;
    const auto place = siblings.begin() + static_cast<std::ptrdiff_t>(siblingIndex());
    std::unique_ptr<SceneObject> taken = std::move(*place);
    siblings.erase(place);
    return taken;
}

std::vector<SceneObject*> SceneObject::children() const {
    std::vector<SceneObject*> list;
    list.reserve(m_children.size());
    for (const auto& child : m_children) list.push_back(child.get());
    return list;
}

// Searches the parent's list, so the time grows with the number of siblings. Objects at the top
// are counted among the children of their hidden root.
size_t SceneObject::siblingIndex() const {
    const auto& siblings = m_parent->m_children;
    const auto isThis = [this](const auto& sibling) { return sibling.get() == this; };
    return static_cast<size_t>(std::find_if(siblings.begin(), siblings.end(), isThis) - siblings.begin());
}

// The index counts the siblings without this object. In A, B, C, moving A to 1 gives B, A, C, and
// any index from 2 up puts it last.
void SceneObject::SetSiblingIndex(size_t index) {
    std::unique_ptr<SceneObject> taken = TakeFromParent();
    auto& siblings = m_parent->m_children;
    siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(std::min(index, siblings.size())), std::move(taken));
    World::Instance().m_isTreeNumbered = false;
    TellMoved();
}

void SceneObject::TellMoved() {
    if (!m_isActive) return;
    for (Component* component : GetComponents<Component>()) {
        // Checked at each turn, since the callback of an earlier component may have switched this
        // one off.
        if (component->isOn()) component->Call("OnMovedInTree", &Component::OnMovedInTree);
    }
    for (SceneObject* child : children()) child->TellMoved();
}

// Follows m_parent rather than parent(), so it also works for the hidden roots.
bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* at = this; at; at = at->m_parent) {
        if (at == &other) return true;
    }
    return false;
}

uint32_t SceneObject::treeOrder() const {
    World& world = World::Instance();
    if (!world.m_isTreeNumbered) world.NumberObjects();
    return m_treeOrder;
}

// --- searches below the object

SceneObject* SceneObject::Find(std::string_view childPath) const {
    // Resolves one part per call and passes on the rest: "../Door/Lock" goes to the parent, which
    // then looks for "Door/Lock". Without a slash, substr takes the whole text. If several
    // children have the name, the first one is found.
    const size_t slash = childPath.find('/');
    const std::string_view first = childPath.substr(0, slash);
    SceneObject* found = nullptr;
    if (first == ".") {
        found = const_cast<SceneObject*>(this);
    } else if (first == "..") {
        found = parent();
    } else {
        const auto isNamed = [first](const auto& child) { return child->name == first; };
        const auto place = std::find_if(m_children.begin(), m_children.end(), isNamed);
        if (place != m_children.end()) found = place->get();
    }
    return found && slash != childPath.npos ? found->Find(childPath.substr(slash + 1)) : found;
}

SceneObject* SceneObject::FindDeep(std::string_view wanted) const {
    if (name == wanted) return const_cast<SceneObject*>(this);
    for (const auto& child : m_children) {
        if (SceneObject* const found = child->FindDeep(wanted)) return found;
    }
    return nullptr;
}

// --- components

Component& SceneObject::AddComponent(const ComponentClass& componentClass) {
    if (m_isDead) throw MissingError(Format("{0} is being destroyed.", *this));
    Component& component = *m_components.emplace_back(componentClass.make());
    // Both must be set before CreateIfActive, since callbacks may ask for them. If the object is
    // inactive now, RefreshActivity repeats the two calls below once it becomes active.
    component.m_class = &componentClass;
    component.m_object = this;
    component.CreateIfActive();
    component.RefreshIsOn();
    return component;
}

Component& SceneObject::AddComponent(std::string_view className) {
    const ComponentClass* const known = ComponentClass::Find(className);
    if (!known) throw MissingError(Format("There is no component class \"{0}\".", className));
    return AddComponent(*known);
}

Component* SceneObject::GetComponent(std::string_view className) const {
    const ComponentClass* const wanted = ComponentClass::Find(className);
    // Unlike AddComponent, a search treats an unknown class as not found and doesn't throw.
    if (!wanted) return nullptr;
    for (const auto& component : m_components) {
        if (component->classInfo() && component->classInfo()->Is(*wanted->info)) return component.get();
    }
    return nullptr;
}

SceneObject::Described SceneObject::GetDescribed(std::string_view className) {
    if (className == "SceneObject") return {ClassInfoOf<SceneObject>(), this};
    if (className == "Transform") return {ClassInfoOf<Transform>(), &transform};
    Component* const component = GetComponent(className);
    return component ? Described{component->classInfo(), component->self()} : Described();
}

size_t SceneObject::CallAll(std::string_view function, const std::vector<std::string_view>& arguments) {
    size_t count = 0;
    for (Component* component : GetComponents<Component>()) {
        void* self = component->self();
        if (!component->classInfo() || !component->classInfo()->FindFunction(function, self)) continue;
        ++count;
        try {
            component->classInfo()->CallText(component->self(), function, arguments);
        } catch (const std::exception& exception) {
            // The other components are still called, and the one that failed has already been
            // counted.
            component->LogError(function, exception);
        }
    }
    return count;
}

// --- destruction

void SceneObject::Destroy() {
    World::Instance().m_doomedObjects.push_back(this);
}

void SceneObject::DestroyAfter(double seconds) {
    World& world = World::Instance();
    world.m_delayed.push_back({world.time().now + seconds, this});
}

void SceneObject::DestroyNow() {
    // m_isEnding stops a callback that destroys the same object again, and m_isDead stops one that
    // destroys a child which its parent is already ending.
    if (m_isEnding || m_isDead) return;
    World& world = World::Instance();
    // First disables the components on this object and below it. Their OnDisabled callbacks can still save a child by
    // giving it another parent.
    m_isEnding = true;
    RefreshActivity();
    End();
    // Comes after all OnDestroyed callbacks, so these can still use handles into the tree.
    // Children that were saved have left m_children and keep theirs.
    EmptyRefsBelow();
    // Isn't deleted here, because functions that are still running, such as the loops in
    // RefreshActivity, may hold pointers to it or its components.
    world.m_dead.push_back(TakeFromParent());
    world.m_isTreeNumbered = false;
}

// Ends the object before its children. So its OnDestroyed callbacks can still save a child by giving it another parent.
void SceneObject::End() {
    if (m_isDead) return;
    // Set before the callbacks, so that none of them can move this object or give it new children
    // or components.
    m_isDead = true;
    for (Component* component : GetComponents<Component>()) component->End();
    for (SceneObject* child : children()) {
        // The list is a copy, so a callback may have moved this child away since. A child that was
        // destroyed meanwhile still has this m_parent, but its own m_isDead ends the call at once.
        if (child->m_parent == this) child->End();
    }
}

void SceneObject::EmptyRefsBelow() {
    InvalidateRefs();
    for (const auto& component : m_components) component->InvalidateRefs();
    for (const auto& child : m_children) child->EmptyRefsBelow();
}

}  // namespace hc
