// A node of the tree that draws and voices a running match. It owns a fixed number of slots for children, and hands
// five things down to them: being switched on and off, the update, the late update, the end of loading, and its end.
// A parent always comes before its children, and children go by their slots.
//
// The engine never calls a view by name: a view listens (derive from Onlooker<...>, so that its errors can't cut a turn
// short) from the first time that it is enabled until it is destroyed. Hold on to one with a Ref.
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
    // Paths of templates, and how many of each are wanted in the pools.
    using PreloadList = OrderedMap<std::string, int>;

    explicit ViewBase(int childCount = 0);
    ~ViewBase() override;

    virtual std::string name() const = 0;
    std::string ToString() const { return name(); }

    bool enabled() const { return _enabled; }
    void set_enabled(bool enabled);

    // ---- children
    // The child takes over this node's `enabled`. None clears the slot. Returns what is not in the tree afterwards: the
    // child that was cleared away, or the one that was refused.
    std::unique_ptr<ViewBase> SetChild(int index, std::unique_ptr<ViewBase> child);
    // None for an empty slot; throws for a child of another kind.
    template <class T>
    T* GetChild(int index) const {
        return HasChild(index) ? &dynamic_cast<T&>(*_children[static_cast<size_t>(index)]) : nullptr;
    }
    bool HasChild(int index) const { return IsSlot(index) && _children[static_cast<size_t>(index)]; }

    // ---- what goes down the tree
    void Update(float deltaTime);
    void LateUpdate(float deltaTime);
    void DrawGizmos();
    void OnLoadingComplete();
    void _InitPreloadList(PreloadList& list);
    // Fills the pools with all that the tree lists, one path a frame.
    Routine Preload();
    // The node is of no use afterwards. Its memory, and its children's, stays until its owner lets go.
    void Destroy();

    // ---- the pools that a match takes from
    static SceneObject* TryGetObject(const std::string& path);  // none without such a template
    static void ReleaseObject(SceneObject* obj, const std::string& path);
    // The same, hung below `parent`, or where its layer belongs, at that place and in that size. It is still off.
    static SceneObject* TakeInto(const std::string& path, SceneObject* parent, const Vector3& position = {},
                                 float scale = 1);
    // Gives it back if there is one, and forgets it.
    static void GiveBack(Ref<SceneObject>& held, const std::string& path);

protected:
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    virtual void RegisterListeners() {}
    virtual void UnregisterListeners() {}
    virtual void OnDrawGizmos() {}
    virtual void OnUpdate(float deltaTime) {}
    virtual void OnLateUpdate(float deltaTime) {}
    virtual void OnLoadingCompleteImpl() {}
    // Adds this node's own paths to an empty list.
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
    // A match may be ended from within one of its views, whose functions are still running then.
    std::vector<std::unique_ptr<ViewBase>> m_destroyedChildren;
};

}  // namespace hc
