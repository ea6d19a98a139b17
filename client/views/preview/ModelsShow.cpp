/*
 * Moves every model by targetPos and aims the group camera at the same shifted spot, so that both
 * stay aligned. The camera belongs to PreviewStudio and is shared: it is created at screen size if
 * there is none, otherwise it is only moved.
 */
#include "client/views/preview/ModelsShow.h"

#include "client/views/preview/ModelShowItem.h"
#include "client/views/preview/PreviewStudio.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

void ModelsShow::RefreshCamera() {
    for (const Ref<ModelShowItem>& model : models) {
        if (model) ChangeModePos(model->transform());
    }
    Ref<Camera>& camera = PreviewStudio::Instance().groupCamera;
    const Vector2 screen = World::Instance().screenSize;
    if (!camera) {
        camera = PreviewStudio::MakeCamera(object().name + "_renderTexture", static_cast<int>(screen.x),
                                           static_cast<int>(screen.y), 2);
    }
    // Pulling the camera back by this distance puts the shifted position midway between its clip
    // planes, which leaves models equal room in front and behind.
    const float halfDepth = (camera->nearZ + camera->farZ) / 2;
    camera->transform().set_position(transform().position() + targetPos - Vector3::forward * halfDepth);
    if (!widgetTexture) return;
    widgetTexture->set_texture(camera->target);
    widgetTexture->MakePixelPerfect();
}

void ModelsShow::ChangeModePos(Transform& moved) const {
    moved.set_position(moved.position() + targetPos);
}

void ModelsShow::EnableCamera(bool isOn) {
    const PreviewStudio* const studio = PreviewStudio::Existing();
    if (studio && studio->groupCamera) studio->groupCamera->object().SetActive(isOn);
}

}  // namespace hc
