/*
 * Applies a scene's table entry to its boards: each board is found, switched on or off and, if
 * shown, given its image. A board or image that is not found is skipped, and the others are still
 * set up.
 */
#include "client/views/court/SceneDynamicAD.h"

#include "client/resources/ResourceLoadManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

void SceneDynamicADLoadManager::LoadAD(const std::string& scene) {
    const SceneObject* const root = GetADRoot();
    const auto* const data = ConfigManager::GetConfig<SceneDynamicADConfig>()->GetSceneDynamicADDataByScene(scene);
    if (!data) return;

    for (const SingleAD& ad : data->ADs) {
        SceneObject* const board = GetADObject(root, ad.node);
        if (!board) continue;
        board->SetActive(ad.flag);
        auto* const renderer = board->GetComponent<MeshRenderer>();
        // A hidden board needs no image, so none is loaded for it.
        if (!ad.flag || !renderer) continue;
        if (const auto picture = ResourceLoadManager::Instance().LoadTextureDefault("ad/" + ad.texture)) {
            renderer->OwnMaterial().SetTexture(Name("_MainTex"), picture);
        }
    }
}

SceneObject* SceneDynamicADLoadManager::GetADRoot() const {
    SceneObject* const root = World::Instance().Find(adRootName);
    if (!root) Debug::LogWarning("No adRoot GameObject");
    return root;
}

SceneObject* SceneDynamicADLoadManager::GetADObject(const SceneObject* root, const std::string& ad) const {
    // A path such as "left/board" is searched below `root`. One that contains "adRoot", such as
    // "adRoot/left/board", is searched in the whole world, as is any path when `root` is nullptr.
    return root && ad.find(adRootName) == ad.npos ? root->Find(ad) : World::Instance().Find(ad);
}

}  // namespace hc
