#include "client/views/effects/FlyingScreenshot.h"

#include "client/platform/share/ScreenShotUtil.h"
#include "client/resources/pools/RenderCache.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/play/Tweens.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

FlyingScreenshot* FlyingScreenshot::Take(Camera& camera, SceneObject& screen) {
    constexpr int kBehindTheHud = -30, kEdge = 60;
    constexpr Colour32 kCream = {255, 244, 224, 255};
    std::shared_ptr<Texture> picture = ScreenShotUtil::Screenshot(camera);
    if (!picture) return nullptr;

    SceneObject& node = SceneObject::Create("screenNode", &screen);
    node.layer = screen.layer;
    Panel& panel = node.AddComponent<Panel>();
    panel.depth = kBehindTheHud;
    const Vector2 size = panel.viewSize();

    auto& shot = node.AddComponent<FlyingScreenshot>();
    shot.m_texture = std::move(picture);

    auto& widget = node.AddComponent<TextureWidget>();
    widget.set_texture(shot.m_texture);
    widget.SetSize(static_cast<int>(size.x), static_cast<int>(size.y));

    // The border lies outside the screen at first, and comes into view as the picture shrinks.
    SceneObject& edge = SceneObject::Create("Edge", &node);
    edge.layer = screen.layer;
    auto& paper = edge.AddComponent<TextureWidget>();
    paper.set_colour(kCream);
    paper.set_depth(widget.depth() - 1);
    paper.SetSize(widget.width() + 2 * kEdge, widget.height() + 2 * kEdge);
    return &shot;
}

void FlyingScreenshot::FlyPast(const SceneObject& corner, float side) {
    constexpr float kPause = 0.3f;
    const Vector2 beyond = object().GetComponent<Widget>()->rect().size() * 0.1f;
    const Vector3 place = object().parent()->transform.ToLocal(corner.transform.position());

    TweenPosition& move = object().AddComponent<TweenPosition>();
    move.delay = kPause;
    move.ignoresTimeScale = true;
    move.set_enabled(false);
    TweenPosition::Begin(object(), 0.6f, {place.x + beyond.x * side, place.y + beyond.y, 0});
    TweenScale::Begin(object(), 0.2f, Vector3::one * 0.2f);
    Spin(-360, kPause);
}

// Shrinks the picture in the middle of the screen. It turns only a little, since it is large for most of the time.
void FlyingScreenshot::Vanish() {
    TweenScale::Begin(object(), 0.7f, Vector3::one * 0.01f);
    Spin(-25, 0);
}

// Rotates the picture in the plane of the screen, and then destroys its object.
void FlyingScreenshot::Spin(float degrees, float delay) {
    TweenRotation& spin = object().AddComponent<TweenRotation>();
    spin.delay = delay;
    spin.ignoresTimeScale = true;
    spin.set_enabled(false);
    TweenRotation::Begin(object(), 0.7f, {0, 0, degrees});
    m_spun = spin.onFinished.Add([this] { object().Destroy(); });
}

void FlyingScreenshot::OnDestroyed() {
    if (RenderCache* const cache = RenderCache::Existing()) cache->FreeTexture(std::move(m_texture));
}

}  // namespace hc
