/*
 * Ties the bundle loader to the stage: the living component reads the manifest when created,
 * drives CLoaderHelper in each frame, and tells it when the program quits. Instance() finds that
 * component through LivingManager or creates it. ForgetOldBundles() also works without one, since
 * a component created later reads the manifest itself.
 */
#include "client/resources/loader/CloaderManager.h"

#include "base/Debug.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/resources/loader/CResource.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/render/Assets.h"

namespace Loader {

namespace {

struct LivingManager : Singleton<LivingManager> {
    Ref<CloaderManager> manager;
};

// Returns an empty manifest if the program has no bundles.
BundleManifest ReadManifest() {
    const std::string file = CCommonPath::GetBundlePath(CCommonPath::AB_MANIFEST_NAME);
    const auto bundle = AssetBundle::LoadFromFile(file);
    const auto text = bundle ? bundle->LoadText(BundleManifest::kAssetName) : nullptr;
    if (bundle && !text) Debug::LogErrorFormat("加载资源失败: {0}", file);
    return text ? BundleManifest::Read(text->text) : BundleManifest();
}

}  // namespace

CloaderManager& CloaderManager::Instance() {
    if (CloaderManager* const living = LivingManager::Instance().manager.get()) return *living;
    return SceneObject::Create("CloaderManager", &World::Instance().systemRoot()).AddComponent<CloaderManager>();
}

void CloaderManager::ForgetOldBundles() {
    // No separate sweep of unused assets is requested here, since Assets::ForgetAll() follows
    // below.
    CLoaderHelper::Instance().ClearConfigCache(false, false);
    CLoaderHelper::Instance().ClearLuaAndProtoCache(false, false);
    CResource::Destroy();
    Templates::Instance().ForgetFiles();
    Assets::Instance().ForgetAll();
    // Looks up the manager directly, because Instance() would create one just for this. The
    // manifest is read after the old cache is gone, so new loads start from matching data.
    if (CloaderManager* const living = LivingManager::Instance().manager.get()) living->Manifes = ReadManifest();
}

void CloaderManager::OnCreated() {
    // Disables a second component of this type, which would advance every timer twice.
    if (LivingManager::Instance().manager) {
        set_enabled(false);
        // Returning here also keeps the quit handler from being added twice.
        return;
    }
    LivingManager::Instance().manager = this;
    Manifes = ReadManifest();
    m_quitting = World::Instance().quitting.Add([] { CLoaderHelper::Instance().OnApplicationQuit(); });
}

void CloaderManager::OnUpdate(const StageTime& time) {
    CLoaderHelper::Instance().OnUpdate();
}

}  // namespace Loader
