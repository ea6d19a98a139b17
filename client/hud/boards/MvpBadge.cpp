/*
 * Runs a chain of callbacks: Show starts the badge's clip, an event in the clip calls Fly, and the
 * end of the flight resets the badge and calls onArrived.
 */
#include "client/hud/boards/MvpBadge.h"

#include "base/Debug.h"
#include "client/hud/HudParts.h"
#include "client/ui/Screens.h"
#include "client/views/effects/AnimationEvents.h"
#include "stage/play/Tweens.h"
#include "stage/render/Camera.h"

namespace hc {

void MvpBadge::Show(const SceneObject* figure, std::function<void()> onArrived) {
    m_figure = figure;
    m_onArrived = std::move(onArrived);
    object().SetActive(true);
    PartOf<AnimationResp>(object(), ".").SetResp([this] { Fly(); }, &object());
    PlayOnlyClip(object());
}

void MvpBadge::Fly() {
    const Vector3 start = transform().localPosition();
    const std::optional<Vector3> feet =
        m_figure ? PointToUi(m_figure->transform.position(), object().parent()->transform) : std::nullopt;
    // Aims 100 units above the figure's position. Without a figure or a screen point for it, the
    // badge rises 100 units from where it is.
    const Vector3 target = feet.value_or(start) + Vector3{0, 100, 0};
    Debug::LogFormat("pos set1:({0}, {1}, {2})", target.x, target.y, target.z);
    TweenScale::Begin(object(), 1, Vector3::zero);
    m_arrival = TweenPosition::Begin(object(), 1, target).onFinished.Add([this, start] {
        object().SetActive(false);
        // Stops the shrinking before the scale is restored, so that the next Show starts at full
        // size.
        object().GetComponent<TweenScale>()->set_enabled(false);
        transform().set_local(start, Quaternion::identity, Vector3::one);
        if (m_onArrived) m_onArrived();
    });
}

}  // namespace hc
