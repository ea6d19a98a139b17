/*
 * Carries each call on a view down through its children, running the node's own hook first.
 * Enabling a node registers its listeners once, and they stay registered while it is disabled,
 * until Destroy(). Preloading merges the lists of the tree, while each node keeps its own list so
 * that Destroy() can release the same paths.
 */
#include "client/views/ViewBase.h"

#include "base/Debug.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "stage/objects/SceneObject.h"

namespace hc {

// The number of slots stays fixed until Destroy() empties the vector. After that, SetChild()
// refuses every index.
ViewBase::ViewBase(int childCount) : _children(static_cast<size_t>(childCount)) {}

ViewBase::~ViewBase() = default;

// Iterates by index, because a child may fill a later slot, or destroy the whole tree.
template <class Visit>
void ViewBase::ForEachChild(Visit visit) {
    // The size is read again on each pass. If a child destroys the tree, the vector becomes empty
    // and the loop ends.
    for (size_t i = 0; i < _children.size(); ++i) {
        if (_children[i]) visit(*_children[i]);
    }
}

void ViewBase::set_enabled(bool enabled) {
    if (enabled == _enabled) return;
    // Set before the hooks run, so a child that OnEnable() adds is enabled at once by SetChild().
    // The loop below then finds it unchanged and skips it.
    _enabled = enabled;
    if (enabled) {
        OnEnable();
        if (!std::exchange(_listenersRegistered, true)) RegisterListeners();
    } else {
        OnDisable();
    }
    ForEachChild([enabled](ViewBase& child) { child.set_enabled(enabled); });
}

std::unique_ptr<ViewBase> ViewBase::SetChild(int index, std::unique_ptr<ViewBase> child) {
    if (!IsSlot(index)) {
        Debug::LogErrorFormat("{0} Illegal index:{1}", *this, index);
        return child;
    }
    // An occupied slot must first be cleared with `nullptr` before it can take another child.
    if (child && HasChild(index)) {
        Debug::LogErrorFormat("{0} Child at index {1} already existed.", *this, index);
        return child;
    }
    // The swap leaves the slot's former content in `child`, so the new child needs a pointer of
    // its own. A removed child is neither disabled nor destroyed here; that is up to the caller.
    ViewBase* const added = child.get();
    _children[static_cast<size_t>(index)].swap(child);
    if (added) added->set_enabled(_enabled);
    return child;
}

void ViewBase::Update(float deltaTime) {
    if (!_enabled) return;
    OnUpdate(deltaTime);
    ForEachChild([deltaTime](ViewBase& child) { child.Update(deltaTime); });
}

void ViewBase::LateUpdate(float deltaTime) {
    if (!_enabled) return;
    OnLateUpdate(deltaTime);
    ForEachChild([deltaTime](ViewBase& child) { child.LateUpdate(deltaTime); });
}

void ViewBase::DrawGizmos() {
    if (!_enabled) return;
    OnDrawGizmos();
    ForEachChild([](ViewBase& child) { child.DrawGizmos(); });
}

void ViewBase::OnLoadingComplete() {
    // Unlike the updates, this also reaches disabled nodes.
    OnLoadingCompleteImpl();
    ForEachChild([](ViewBase& child) { child.OnLoadingComplete(); });
}

void ViewBase::_InitPreloadList(PreloadList& list) {
    // Starting from an empty list keeps a second call from doubling this node's counts.
    _preloadList.Clear();
    InitPreloadList(_preloadList);
    // Counts for the same path add up: nodes that want 2 and 3 copies ask for 5 together.
    for (const auto& [path, count] : _preloadList) list.GetOrAdd(path) += count;
    ForEachChild([&list](ViewBase& child) { child._InitPreloadList(list); });
}

Routine ViewBase::Preload() {
    PreloadList list;
    _InitPreloadList(list);
    // The name is copied before the first wait. From there on the coroutine uses only its own
    // locals, so it doesn't touch a view that has been destroyed meanwhile.
    const std::string who = name();
    co_await NextFrame();
    for (const auto& [path, count] : list) {
        if (path.empty()) continue;
        Debug::LogFormat("{0} Preload object:{1} count:{2}", who, path, count);
        ObjectPoolManager::Instance().TryGetObject(path, PoolLifeTime::Free, count, true);
        co_await NextFrame();
    }
}

void ViewBase::Destroy() {
    // Runs while the children are still in their slots, so an override can still reach them.
    OnDestroy();
    ForEachChild([](ViewBase& child) { child.Destroy(); });
    if (std::exchange(_listenersRegistered, false)) UnregisterListeners();
    _enabled = false;
    m_destroyedChildren = std::exchange(_children, {});

    for (const auto& [path, count] : _preloadList) {
        if (path.empty()) continue;
        Debug::LogFormat("{0} Release preloaded object:{1}", *this, path);
        // Releases the path without an object, once for each node that listed it.
        ReleaseObject(nullptr, path);
    }
}

SceneObject* ViewBase::TryGetObject(const std::string& path) {
    return ObjectPoolManager::Instance().TryGetObject(path);
}

SceneObject* ViewBase::TakeFromPool(const std::string& path, SceneObject* parent, const Vector3& position,
                                    float scale) {
    SceneObject* const taken = TryGetObject(path);
    ObjectPoolManager::Instance().ResetParent(taken, parent, position, Vector3::one * scale);
    return taken;
}

void ViewBase::ReleaseObject(SceneObject* obj, const std::string& path) {
    // Existing() may give no pool manager, and then there is nothing to release to.
    if (ObjectPoolManager* const pools = ObjectPoolManager::Existing()) pools->Release(obj, path);
}

void ViewBase::ReturnToPool(Ref<SceneObject>& held, const std::string& path) {
    // `held` is cleared before the release, so it no longer refers to an object that the pool may
    // hand out again.
    if (SceneObject* const object = std::exchange(held, {}).get()) ReleaseObject(object, path);
}

}  // namespace hc
