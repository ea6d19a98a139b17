// Object pools. Copies of templates that are needed again and again (effects, markers, parts of the HUD) are switched
// off and reused instead of being created and destroyed. There is one pool for each life time and path, in exactly that
// spelling.
//
//     SceneObject* ring = pools.TryGetObject(path);    is switched off: place it, then switch it on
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

// GameTime lasts as long as the manager; the others end with the scene.
enum class PoolLifeTime { GameTime, OneScene, Free };
HC_ENUM_NAMES(PoolLifeTime, GameTime, OneScene, Free)

// Where things of the screen belong. The UI manager keeps both up to date.
struct ScreenPlaces : Singleton<ScreenPlaces> {
    Ref<SceneObject> uiRoot;
    Ref<SceneObject> basePanel;
};

class ObjectPoolManager : public Component {
public:
    using PoolLifeTime = hc::PoolLifeTime;
    using InstantiateCallBack = std::function<void(const std::string& path, SceneObject* instance)>;

    static ObjectPoolManager& Instance();
    static ObjectPoolManager* Existing();  // for those who give back while everything ends
    ObjectPoolManager();
    ~ObjectPoolManager() override;
    // Start-up calls it, so that the manager is there before the first scene.
    void init() {}

    // --- taking and giving back
    // A new pool starts with `count`. With `isCreate` it is only filled: what comes back stays free. None when the
    // template is missing.
    SceneObject* TryGetObject(std::string_view vPath, PoolLifeTime time = PoolLifeTime::Free, int count = 1,
                              bool isCreate = false);
    // Without an object: all of that pool. One that no pool knows is destroyed.
    void Release(SceneObject* obj, std::string_view vPath, PoolLifeTime time = PoolLifeTime::Free);
    // Fills Free pools with so many each: one path a frame, and none while a scene loads.
    void Instantiate(OrderedMap<std::string, int> vPaths, InstantiateCallBack action);
    // The paths of which a living copy hasn't come back.
    std::vector<std::string> TakenPaths(PoolLifeTime time = PoolLifeTime::Free);
    // Ends the Free pools at once; or all, over some frames.
    void Clear();
    void ClearAll();

    // --- where free copies wait: those of the layer "GUI" below the UI root, all others below the manager
    SceneObject& UITransform() const { return object(); }
    SceneObject& GUITransform() const;
    bool DoNotDestroy() const { return _DoNotDestroy; }
    void set_DoNotDestroy(bool doNotDestroy);

    // --- moving a copy, and giving it the layer of its new place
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
    std::array<Pools, 3> m_pools;  // by life time
    RoutineHandle poolCo;
    Subscription m_sceneLoaded;
};

}  // namespace hc
