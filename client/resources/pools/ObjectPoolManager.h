// Object pools. Copies of XML templates that are needed again and again (effects, markers, parts of the HUD) are
// switched off and reused instead of being created and destroyed. There is one pool for each life time and path. Paths
// are case-sensitive here.
//
//     SceneObject* ring = pools.TryGetObject(path);  // inactive: set its position, then activate it
//     pools.Release(ring, path);
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"
#include "stage/objects/LayerAndTag.h"

namespace hc {

class ObjectPool;
enum class SceneMode;

// How long a pool exists. GameTime: until ClearAll(). OneScene: until another scene has replaced the current one. Free:
// like OneScene, but Clear() destroys the pool earlier.
enum class PoolLifeTime { GameTime, OneScene, Free };
HC_ENUM_NAMES(PoolLifeTime, GameTime, OneScene, Free)

// The parents of UI objects in the scene. The UI manager keeps both members up to date.
struct UIRoots : Singleton<UIRoots> {
    Ref<SceneObject> uiRoot;
    Ref<SceneObject> basePanel;
};

class ObjectPoolManager : public Component {
public:
    using PoolLifeTime = hc::PoolLifeTime;
    using InstantiateCallBack = std::function<void(const std::string& path, SceneObject* instance)>;

    static ObjectPoolManager& Instance();
    static ObjectPoolManager* Existing();  // for code that releases objects while the program ends
    ObjectPoolManager();
    ~ObjectPoolManager() override;
    // Called at start-up, so that the manager exists before the first scene.
    void init() {}

    // --- getting and releasing copies
    // Returns a free copy or creates one. Returns nullptr if the template is missing. Also returns nullptr if other
    // code has destroyed all copies while they were in use, because new copies are made from old ones. A new pool
    // starts with `count` copies. With `isCreate`, only fills the pool: the returned copy still counts as free.
    SceneObject* TryGetObject(std::string_view vPath, PoolLifeTime time = PoolLifeTime::Free, int count = 1,
                              bool isCreate = false);
    // Returns an object to its pool. Destroys it instead if `vPath` names another pool, or if no pool of this life time
    // has the object. If `obj` is nullptr, releases all objects of the pool.
    void Release(SceneObject* obj, std::string_view vPath, PoolLifeTime time = PoolLifeTime::Free);
    // Fills pools of the life time Free, each with the given number of copies. Handles one path per frame, and waits
    // while a scene loads.
    void Instantiate(OrderedMap<std::string, int> vPaths, InstantiateCallBack action);
    // Returns the paths of the pools with this life time that have a copy in use.
    std::vector<std::string> TakenPaths(PoolLifeTime time = PoolLifeTime::Free);
    // Immediately destroys the pools of the life time Free.
    void Clear();
    // Destroys all pools, over several frames.
    void ClearAll();

    // --- parents of the free copies: GUITransform() for the layer "GUI", UITransform() for all others
    SceneObject& UITransform() const { return object(); }
    SceneObject& GUITransform() const;

    // Always true: the manager stays across scenes. Setting this to false only logs an error.
    bool DoNotDestroy() const { return _DoNotDestroy; }
    void set_DoNotDestroy(bool doNotDestroy);

    // --- moving a copy to another parent, and to that parent's layer
    void ResetParent(SceneObject* child, SceneObject* parent);
    void ResetParent(SceneObject* child, SceneObject* parent, const Vector3& pos, const Vector3& scale);
    static void ResetChild(SceneObject& child, Layer layer);

    static bool isLoadingScene();

    void OnCreated() override;
    void OnDestroyed() override;

private:
    friend class ObjectPool;
    using Pools = OrderedMap<std::string, std::shared_ptr<ObjectPool>>;

    Pools& PoolsOf(PoolLifeTime time);
    void EndPools(PoolLifeTime time);
    void PutAway(SceneObject& instance) const;
    void MakeGUIHolder();
    void PlaceGUIHolder();
    void OnSceneLoadOver(SceneMode mode);
    Routine Fill(OrderedMap<std::string, int> vPaths, InstantiateCallBack action);
    Routine AsynClear();

    bool _DoNotDestroy = true;
    Ref<SceneObject> subObjectGUI;
    Layer guiLayer;
    Layer uiLayer;
    std::array<Pools, 3> m_pools;  // indexed by life time
    RoutineHandle poolCo;
    Subscription m_sceneLoaded;
};

}  // namespace hc
