// A node of the view tree, which shows a running match and plays its sounds. It has a fixed number of slots for
// children. When a node is enabled, disabled, updated or destroyed, or when loading is complete, its children are
// notified after it, in the order of their slots.
//
// A view is a listener of the match engine, from when it is first enabled until it is destroyed. Derive it from
// Onlooker<...>, so that an exception in the view can't interrupt the engine's simulation step. Code that may outlive a
// view should keep a Ref to it, not a pointer.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Routine.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Ref.h"

namespace hc {

class SceneObject;

class ViewBase : public Referable {
public:
    // Paths of XML templates, and how many copies of each the object pools should contain.
    using PreloadList = OrderedMap<std::string, int>;

    explicit ViewBase(int childCount = 0);
    ~ViewBase() override;

    virtual std::string name() const = 0;
    std::string ToString() const { return name(); }

    bool enabled() const { return _enabled; }
    void set_enabled(bool enabled);

    // ---- children
    // Puts a child into a slot, and enables or disables it like this node; `nullptr` clears the slot. Returns the child
    // that was removed, or the new one if it was refused because the slot is taken or doesn't exist.
    std::unique_ptr<ViewBase> SetChild(int index, std::unique_ptr<ViewBase> child);
    // Returns `nullptr` for an empty slot. Throws std::bad_cast for a child of another type.
    template <class T>
    T* GetChild(int index) const {
        return HasChild(index) ? &dynamic_cast<T&>(*_children[static_cast<size_t>(index)]) : nullptr;
    }
    bool HasChild(int index) const { return IsSlot(index) && _children[static_cast<size_t>(index)]; }

    // ---- functions that also call the children
    void Update(float deltaTime);
    void LateUpdate(float deltaTime);
    void DrawGizmos();
    void OnLoadingComplete();
    void _InitPreloadList(PreloadList& list);
    // Creates the objects in the preload lists of this node and its children, and puts them into the object pools.
    // Handles one path per frame.
    Routine Preload();
    // Ends this node and its children, so they can't be used afterwards. The children stay in memory until this node's
    // destructor runs.
    void Destroy();

    // ---- object pools
    static SceneObject* TryGetObject(const std::string& path);  // nullptr if the XML template is missing
    static void ReleaseObject(SceneObject* obj, const std::string& path);
    // Takes an object from the pool, and sets its parent, local position and scale. Without a parent, an object of the
    // layer "GUI" becomes a child of the UI's base panel, and any other has no parent. The object is still inactive.
    static SceneObject* TakeFromPool(const std::string& path, SceneObject* parent, const Vector3& position = {},
                                     float scale = 1);
    // Gives the object in `held` back to its pool, and clears `held`. Does nothing if `held` is empty.
    static void ReturnToPool(Ref<SceneObject>& held, const std::string& path);

protected:
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    virtual void RegisterListeners() {}
    virtual void UnregisterListeners() {}
    virtual void OnDrawGizmos() {}
    virtual void OnUpdate(float deltaTime) {}
    virtual void OnLateUpdate(float deltaTime) {}
    virtual void OnLoadingCompleteImpl() {}
    // Called to fill `list`, which is empty, with the XML templates that this node needs from the object pools. Adds
    // nothing by default.
    virtual void InitPreloadList(PreloadList& list) {}

    virtual void OnDestroy() {}

private:
    bool IsSlot(int index) const { return index >= 0 && static_cast<size_t>(index) < _children.size(); }
    template <class Visit>
    void ForEachChild(Visit visit);

    bool _enabled = false;
    bool _listenersRegistered = false;
    std::vector<std::unique_ptr<ViewBase>> _children;
    PreloadList _preloadList;
    // Destroyed children stay in memory, because a function of one of them may have ended the match and still be
    // running.
    std::vector<std::unique_ptr<ViewBase>> m_destroyedChildren;
};

}  // namespace hc
