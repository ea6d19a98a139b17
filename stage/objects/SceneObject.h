// A node of the scene: a name, a transform, components that give it its behaviour, and children that move with it. Its
// parent owns it, and the world owns the roots. Keep a Ref to it, never a pointer.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "stage/objects/Component.h"
#include "stage/objects/ComponentClass.h"
#include "stage/objects/LayerAndTag.h"
#include "stage/objects/Transform.h"

namespace hc {

// What stays the same when an object gets another parent: its transform relative to the parent, or its transform in the
// world.
enum class Keep { Local, World };
// Whether a search also looks at objects that are not active.
enum class Inactive { Skip, Include };

class SceneObject final : public Referable {
public:
    // Creates an active object without components. Without a parent, it is at the top of the scene.
    static SceneObject& Create(std::string_view name, SceneObject* parent = nullptr);

    SceneObject(const SceneObject&) = delete;
    SceneObject& operator=(const SceneObject&) = delete;

    std::string name;
    Layer layer;
    Tag tag;
    bool staysAcrossScenes = false;  // only matters for objects without a parent
    Transform transform;

    // Returns the names from the top of the scene down, for logs: "Hall/Door".
    std::string path() const;
    std::string ToString() const { return path(); }

    // activeSelf() is the object's own switch. activeInHierarchy() also requires that all its parents are active.
    bool activeSelf() const { return m_isActiveSelf; }
    bool activeInHierarchy() const { return m_isActive; }
    void SetActive(bool active);

    // --- parents and children
    SceneObject* parent() const;  // nullptr at the top of the scene
    void SetParent(SceneObject* newParent, Keep keep = Keep::Local);
    size_t childCount() const { return m_children.size(); }
    SceneObject& child(size_t index) const { return *m_children[index]; }
    // Returns a copy of the list, so children can be moved and destroyed while a loop runs over it.
    std::vector<SceneObject*> children() const;
    size_t siblingIndex() const;
    void SetSiblingIndex(size_t index);
    bool IsBelow(const SceneObject& other) const;  // also true for the object itself
    // Returns the object's number in the scene, counted from top to bottom, parents before children.
    uint32_t treeOrder() const;

    // --- searches below the object, which include inactive objects
    // Finds a direct child by name, or an object by a path like "Window/Box". ".." is the parent and "." the object
    // itself.
    SceneObject* Find(std::string_view childPath) const;
    // Finds the first object of that name, depth first, beginning with this object.
    SceneObject* FindDeep(std::string_view wanted) const;

    // --- components, in the order in which they were added. T may also be a base class or an interface.
    template <class T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(ComponentClassOf<T>()));
    }
    Component& AddComponent(const ComponentClass& componentClass);
    Component& AddComponent(std::string_view className);  // throws MissingError for an unknown class
    size_t componentCount() const { return m_components.size(); }
    Component& component(size_t index) const { return *m_components[index]; }

    template <class T>
    T* GetComponent() const {
        for (const auto& component : m_components) {
            if (T* const found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    Component* GetComponent(std::string_view className) const;
    template <class T>
    T& GetOrAdd() {
        T* const known = GetComponent<T>();
        return known ? *known : AddComponent<T>();
    }
    template <class T>
    std::vector<T*> GetComponents() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }
    // Returns the first T on this object or below it, depth first.
    template <class T>
    T* GetComponentBelow(Inactive inactive = Inactive::Skip) const {
        if (!m_isActive && inactive == Inactive::Skip) return nullptr;
        if (T* const found = GetComponent<T>()) return found;
        for (const auto& child : m_children) {
            if (T* const found = child->GetComponentBelow<T>(inactive)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetComponentsBelow(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> found;
        CollectBelow(found, inactive);
        return found;
    }
    // Returns the nearest T on this object or one of its parents.
    template <class T>
    T* GetComponentAbove() const {
        for (const SceneObject* at = this; at; at = at->parent()) {
            if (T* const found = at->GetComponent<T>()) return found;
        }
        return nullptr;
    }

    // Gives access by name to the members of an object, its transform or a component: the description of the class, and
    // the address that the functions of ClassInfo take. Both are nullptr if the object has no such component.
    struct Described {
        const ClassInfo* info = nullptr;
        void* self = nullptr;
    };
    // Returns the object itself for "SceneObject", its transform for "Transform", and otherwise its first component of
    // that class.
    Described GetDescribed(std::string_view className);
    // Calls the function of that name on each component that has registered it for reflection. Returns the number of
    // these components.
    size_t CallAll(std::string_view function, const std::vector<std::string_view>& arguments = {});

    // --- destruction
    // Destroys the object before the frame is drawn or, if that has already happened, at the frame's end. A child that
    // gets another parent before then isn't destroyed.
    void Destroy();
    void DestroyAfter(double seconds);
    // Destroys the object now. Runs all callbacks and empties all handles before it returns.
    void DestroyNow();

private:
    friend class Component;
    friend class World;

    explicit SceneObject(std::string_view objectName);

    template <class T>
    void Collect(std::vector<T*>& found) const {
        for (const auto& component : m_components) {
            if (T* const match = dynamic_cast<T*>(component.get())) found.push_back(match);
        }
    }
    template <class T>
    void CollectBelow(std::vector<T*>& found, Inactive inactive) const {
        if (!m_isActive && inactive == Inactive::Skip) return;
        Collect(found);
        for (const auto& child : m_children) child->CollectBelow(found, inactive);
    }

    std::unique_ptr<SceneObject> TakeFromParent();
    void Adopt(std::unique_ptr<SceneObject> child);
    void TellMoved();
    void RefreshActivity();
    void SpreadActivity(std::vector<Component*>& changed);
    void End();
    void EmptyRefsBelow();

    SceneObject* m_parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> m_children;
    std::vector<std::unique_ptr<Component>> m_components;
    bool m_isActiveSelf = true;
    bool m_isActive = false;
    bool m_isEnding = false;  // being destroyed, and so inactive
    bool m_isDead = false;    // its OnDestroyed callbacks have begun, so it can't get another parent any more
    mutable uint32_t m_treeOrder = 0;
};

}  // namespace hc
