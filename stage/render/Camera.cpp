#include "stage/render/Camera.h"

#include "stage/draw/DrawList.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

// A list of the enabled cameras, since a search through the scene would be too slow: each widget that follows a point
// of the world calls Main() and Of() in every frame.
struct CamerasThatAreOn : Singleton<CamerasThatAreOn> {
    std::vector<Camera*> all;  // in the order in which they were switched on
};

}  // namespace

void Camera::OnEnabled() {
    CamerasThatAreOn::Instance().all.push_back(this);
}

void Camera::OnDisabled() {
    if (CamerasThatAreOn* const cameras = CamerasThatAreOn::Existing()) std::erase(cameras->all, this);
}

Camera* Camera::Main() {
    static const Tag main("MainCamera");
    for (Camera* camera : CamerasThatAreOn::Instance().all) {
        if (camera->object().tag == main) return camera;
    }
    return nullptr;
}

Camera* Camera::Of(Layer layer) {
    Camera* last = nullptr;
    for (Camera* camera : CamerasThatAreOn::Instance().all) {
        if (camera->target || !camera->layers.Contains(layer)) continue;
        if (!last || camera->depth >= last->depth) last = camera;
    }
    return last;
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    const Vector3 seen = view().Point(point);
    const Vector4 clip = projection() * Vector4{seen.x, seen.y, seen.z, 1};
    // A point in the camera's own plane has no position in the image. This places it far outside.
    const float w = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const {
    const Matrix4 lens = projection();
    // Both kinds of projection scale x and y independently. Perspective also divides by the distance.
    const float reach = isOrthographic ? 1 : point.z;
    const Vector3 seen = {(point.x * 2 - 1) * reach / lens.At(0, 0), (point.y * 2 - 1) * reach / lens.At(1, 1),
                          point.z};
    return transform().position() + transform().rotation() * seen;
}

Vector3 Camera::WorldToScreen(const Vector3& point) const {
    const Vector3 seen = WorldToViewport(point);
    const Vector2 whole = targetSize();
    return {(area.x + seen.x * area.z) * whole.x, (area.y + seen.y * area.w) * whole.y, seen.z};
}

Vector3 Camera::ScreenToWorld(const Vector3& point) const {
    const Vector2 whole = targetSize();
    return ViewportToWorld({(point.x / whole.x - area.x) / area.z, (point.y / whole.y - area.y) / area.w, point.z});
}

Vector2 Camera::targetSize() const {
    if (!target) return World::Instance().screenSize;
    return {static_cast<float>(target->width), static_cast<float>(target->height)};
}

Vector2 Camera::pixelSize() const {
    const Vector2 whole = targetSize();
    return {whole.x * area.z, whole.y * area.w};
}

// The scale of the camera's object doesn't change the view.
Matrix4 Camera::view() const {
    return Matrix4::Compose(transform().position(), transform().rotation(), Vector3::one).Inverse();
}

Matrix4 Camera::projection() const {
    const Vector2 pixels = pixelSize();
    const float aspect = pixels.y > 0 ? pixels.x / pixels.y : 1;
    return isOrthographic ? Matrix4::Orthographic(size, aspect, nearZ, farZ)
                          : Matrix4::Perspective(fieldOfView, aspect, nearZ, farZ);
}

CameraView Camera::Look() const {
    CameraView seen;
    seen.object = &object();
    seen.depth = depth;
    seen.layers = layers.bits;
    seen.view = view();
    seen.projection = projection();
    seen.area = area;
    seen.rows = pixelSize().y;
    seen.target = target.get();
    seen.clearsColour = clearsColour;
    seen.clearsDepth = clearsDepth;
    seen.background = background;
    return seen;
}

void Camera::OnDraw(DrawList& list) {
    list.AddCamera(Look());
}

Picture Camera::TakePicture(int width, int height) {
    World& world = World::Instance();
    if (!world.drawBackend || width < 1 || height < 1) return {};
    DrawList list;
    world.CollectDrawCalls(list);
    const auto usual = std::exchange(target, std::make_shared<Texture>("Photograph", width, height));
    list.SetOnlyCamera(Look());
    const auto photograph = std::exchange(target, usual);
    list.Finish();
    world.drawBackend->Show(list);
    return world.drawBackend->Read(photograph.get());
}

std::optional<Vector3> PointToUi(const Vector3& worldPoint, const Transform& parent) {
    static const Layer gui("GUI");
    const Camera* const main = Camera::Main();
    const Camera* const widgets = Camera::Of(gui);
    if (!main || !widgets) return std::nullopt;
    const Vector3 seen = main->WorldToViewport(worldPoint);
    if (seen.z <= 0) return std::nullopt;
    const Vector3 local = parent.ToLocal(widgets->ViewportToWorld(seen));
    return Vector3{local.x, local.y, 0};
}

}  // namespace hc
