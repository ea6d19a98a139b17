/*
 * Finds the pool for a life time and a path, creates it on first use, and leaves the choice of a
 * copy to that pool. Released copies come back through PutAway(), which switches them off and
 * hangs them below one of two holders, chosen by layer. Pools end through EndPools(), called by
 * Clear(), by the routine of ClearAll() and after a scene change. Callbacks of copies may call the
 * manager again, so a pool in use is held by its own shared_ptr.
 */
#include "client/resources/pools/ObjectPoolManager.h"

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "client/common/TagDef.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/pools/ObjectPool.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

// The order in which AsynClear() ends the pools.
constexpr PoolLifeTime kLifeTimes[] = {PoolLifeTime::GameTime, PoolLifeTime::OneScene, PoolLifeTime::Free};

// Holds a reference only. Once the manager is destroyed it reads as null, and Existing() returns
// nullptr instead of a dead object.
struct LivingPoolManager : Singleton<LivingPoolManager> {
    Ref<ObjectPoolManager> manager;
};

SceneObject& CreateHolder(std::string_view name) {
    SceneObject& holder = SceneObject::Create(name);
    holder.tag = Tag(TagDef::CrossScene);
    return holder;
}

void UnloadPoolTags() {
    for (const ResourceTag tag : {ResourceTag::etPoolCache, ResourceTag::etPoolOnScene, ResourceTag::etPoolGameTime}) {
        ResourceLoadManager::Instance().UnLoadResource(tag, false, false);
    }
}

}  // namespace

ObjectPoolManager::ObjectPoolManager() = default;
ObjectPoolManager::~ObjectPoolManager() = default;

ObjectPoolManager* ObjectPoolManager::Existing() {
    const LivingPoolManager* const living = LivingPoolManager::Existing();
    return living ? living->manager.get() : nullptr;
}

ObjectPoolManager& ObjectPoolManager::Instance() {
    // Also creates a new manager if the earlier one was destroyed, so code that runs while the
    // program ends should call Existing().
    if (ObjectPoolManager* const living = Existing()) return *living;
    auto& manager = CreateHolder("ObjectPoolManagerUI").AddComponent<ObjectPoolManager>();
    LivingPoolManager::Instance().manager = manager;
    return manager;
}

void ObjectPoolManager::OnCreated() {
    object().SetParent(nullptr);
    object().staysAcrossScenes = _DoNotDestroy;
    // The handler captures `this`, so OnDestroyed() must drop the subscription before the manager
    // is gone.
    m_sceneLoaded =
        Scenes::Instance().loaded.Add([this](const std::string&, SceneMode mode) { OnSceneLoadOver(mode); });
    guiLayer = Layer("GUI");
    uiLayer = Layer("UI");
    MakeGUIHolder();
}

// The copies needn't be destroyed here: this manager stays across scenes, so it is only destroyed together with all
// other objects.
void ObjectPoolManager::OnDestroyed() {
    m_sceneLoaded = {};
}

void ObjectPoolManager::set_DoNotDestroy(bool doNotDestroy) {
    if (!doNotDestroy) Debug::LogError("DoNotDestroy for PoolManager is not permitted to reverse state!\r\n");
}

bool ObjectPoolManager::isLoadingScene() {
    return ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading;
}

// --- parents of the free copies

void ObjectPoolManager::MakeGUIHolder() {
    subObjectGUI = CreateHolder("ObjectPoolManagerGUI");
    subObjectGUI->staysAcrossScenes = true;
    PlaceGUIHolder();
}

void ObjectPoolManager::PlaceGUIHolder() {
    SceneObject* const root = UIRoots::Instance().uiRoot.get();
    // Without a UI root the holder stays where it is. OnSceneLoadOver() calls this function again
    // after a scene change.
    if (!root || !subObjectGUI) return;
    subObjectGUI->SetParent(root);
    subObjectGUI->layer = root->layer;
    // Set after SetParent(), because position and scale are relative to the new parent.
    subObjectGUI->transform.set_localPosition({});
    subObjectGUI->transform.set_localScale({1, 1, 1});
}

SceneObject& ObjectPoolManager::GUITransform() const {
    // Falls back to the manager's own object while the holder is missing, so that callers have a
    // parent in any case.
    return subObjectGUI ? *subObjectGUI : object();
}

void ObjectPoolManager::PutAway(SceneObject& instance) const {
    instance.SetActive(false);
    // Goes by the layer that the copy has now, not the one of its template. A copy that
    // ResetParent() has moved to another layer may therefore end up below the other holder.
    instance.SetParent(instance.layer == guiLayer ? &GUITransform() : &UITransform());
}

// --- getting and releasing copies

ObjectPoolManager::Pools& ObjectPoolManager::PoolsOf(PoolLifeTime time) {
    const auto index = static_cast<size_t>(time);
    // A value outside the enum falls back to the first group, GameTime: 3 isn't below the array
    // size of 3, so index 0 is used.
    return m_pools[index < m_pools.size() ? index : 0];
}

SceneObject* ObjectPoolManager::TryGetObject(std::string_view vPath, PoolLifeTime time, int count, bool isCreate) {
    std::shared_ptr<ObjectPool>& place = PoolsOf(time).GetOrAdd(vPath);
    const bool isNew = !place;
    if (isNew) place = std::make_shared<ObjectPool>(*this, vPath);
    // Keeps the pool alive, because callbacks of a new copy may clear the pools.
    const std::shared_ptr<ObjectPool> pool = place;
    // Only a new pool is filled. With a count of 3, Fill() adds three free copies and Get() then
    // takes one, which leaves two. With a count of 0, Get() finds an empty list and creates the
    // first copy from the template.
    if (isNew) pool->Fill(count, isCreate);
    return pool->Get(isCreate);
}

void ObjectPoolManager::Release(SceneObject* obj, std::string_view vPath, PoolLifeTime time) {
    if (vPath.empty()) Debug::LogWarning("强烈建议不要传入空目录,这样会增加cpu开销!");
    if (const auto* const place = vPath.empty() ? nullptr : PoolsOf(time).Find(vPath)) {
        // Keeps the pool alive while callbacks of the released copies run, since they may clear
        // the pools.
        const std::shared_ptr<ObjectPool> pool = *place;
        if (!obj) return pool->ReleaseAll();
        if (pool->Release(*obj)) return;
        Debug::LogFormat("Destroy Release object {0}", obj->name);
        return obj->Destroy();
    }
    if (!obj) return;
    // Reached if the path is empty or has no pool. It asks the pools of this life time one after
    // the other, which costs more the more copies they hold.
    for (const auto& [path, pool] : PoolsOf(time)) {
        if (pool->Release(*obj)) return;
    }
    Debug::LogFormat("Destroy Release Object {0}", obj->name);
    obj->Destroy();
}

void ObjectPoolManager::Instantiate(OrderedMap<std::string, int> vPaths, InstantiateCallBack action) {
    StartRoutine(Fill(std::move(vPaths), std::move(action)));
}

// Takes its parameters by value, because the routine goes on over several frames, when the
// caller's own objects may be gone.
Routine ObjectPoolManager::Fill(OrderedMap<std::string, int> vPaths, InstantiateCallBack action) {
    for (const auto& [path, count] : vPaths) {
        while (isLoadingScene()) co_await NextFrame();
        // If the pool already exists, `count` has no effect: the call returns a free copy, or adds
        // a single one if none is free.
        SceneObject* const instance = TryGetObject(path, PoolLifeTime::Free, count, true);
        if (!instance) Debug::LogErrorFormat("ObjectPoolManager: Unable to create resource: {0}", path);
        // Called for failed paths too, so `action` must accept a nullptr instance.
        if (action) action(path, instance);
        co_await NextFrame();
    }
}

std::vector<std::string> ObjectPoolManager::TakenPaths(PoolLifeTime time) {
    std::vector<std::string> paths;
    for (const auto& [path, pool] : PoolsOf(time)) {
        if (pool->takenCount() > 0) paths.push_back(path);
    }
    return paths;
}

// --- destroying pools

void ObjectPoolManager::EndPools(PoolLifeTime time) {
    // Also destroys copies that are still in use, so callers mustn't keep plain pointers to them.
    for (const auto& [path, pool] : PoolsOf(time)) pool->Dispose();
    PoolsOf(time).Clear();
}

void ObjectPoolManager::Clear() {
    EndPools(PoolLifeTime::Free);
    ResourceLoadManager::Instance().UnLoadResource(ResourceTag::etPoolCache, false, false);
}

void ObjectPoolManager::ClearAll() {
    UnloadPoolTags();
    // Stops a routine that is still running from an earlier call, so that two of them don't clear
    // the pools side by side.
    poolCo.Stop();
    poolCo = StartRoutine(AsynClear());
}

Routine ObjectPoolManager::AsynClear() {
    for (const PoolLifeTime time : kLifeTimes) {
        while (!PoolsOf(time).empty() && isLoadingScene()) co_await NextFrame();
        EndPools(time);
        if (time != PoolLifeTime::Free) co_await NextFrame();
    }
}

void ObjectPoolManager::OnSceneLoadOver(SceneMode mode) {
    Debug::LogFormat("LoadSceneMode {0}", EnumName(mode));
    // An additive scene leaves the current one in place, so its pools stay valid.
    if (mode == SceneMode::Additive) return;
    EndPools(PoolLifeTime::OneScene);
    EndPools(PoolLifeTime::Free);
    // The parent of the free UI copies may have been destroyed with the old scene's UI root.
    if (!subObjectGUI) MakeGUIHolder();
    PlaceGUIHolder();
}

// --- moving copies to another parent

void ObjectPoolManager::ResetChild(SceneObject& child, Layer layer) {
    // Calls itself for the children, so the whole tree below the object gets the layer.
    child.layer = layer;
    for (SceneObject* const below : child.children()) ResetChild(*below, layer);
}

void ObjectPoolManager::ResetParent(SceneObject* child, SceneObject* parent) {
    if (!child) return;
    // Read before the move, because the branches below need the layer that the child had at first.
    const bool isOfScreen = child->layer == guiLayer;
    // Without a parent, a child of the layer "GUI" goes to the base panel, and any other child
    // gets no parent. Below, a GUI parent changes the layer of the whole tree unless the child is
    // already in that layer; a parent of another layer changes only the child itself.
    child->SetParent(parent || !isOfScreen ? parent : UIRoots::Instance().basePanel.get());
    if (!parent) {
        ResetChild(*child, isOfScreen ? guiLayer : uiLayer);
    } else if (parent->layer != guiLayer) {
        child->layer = parent->layer;
    } else if (!isOfScreen) {
        ResetChild(*child, guiLayer);
    }
}

void ObjectPoolManager::ResetParent(SceneObject* child, SceneObject* parent, const Vector3& pos, const Vector3& scale) {
    if (!child) return;
    ResetParent(child, parent);
    // Scale and position are relative to the parent, so they are set after the move.
    child->transform.set_localScale(scale);
    child->transform.set_localPosition(pos);
}

}  // namespace hc
