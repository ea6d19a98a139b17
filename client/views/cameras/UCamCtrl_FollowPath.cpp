/*
 * Runs a flight as a TweenPath on the camera's own object. Move copies the settings into the tween
 * and starts it, and on arrival the function named in `onComplete` is called. The functions for
 * winning and losing stop the tween and notify the listeners, while OnComplete only stops it.
 */
#include "client/views/cameras/UCamCtrl_FollowPath.h"

#include <algorithm>

#include "stage/effects/Path.h"
#include "stage/objects/SceneObject.h"

namespace hc {

void UCamCtrl_FollowPath::Move() {
    if (!_path || _path->nodes.empty()) return;
    const std::vector<Vector3> nodes = _path->worldNodes();
    transform().set_position(nodes.front());
    // If there is no time to turn, the camera looks at its target immediately.
    if (lookAt && lookTime <= 0) transform().set_forward(lookAt->transform.position() - nodes.front());

    TweenPath& flight = object().GetOrAdd<TweenPath>();
    flight.set_enabled(false);
    flight.delay = delay;
    flight.ease = easeType;
    flight.style = loopType;
    flight.lookAt = lookAt;
    flight.lookTime = lookTime;
    // The name is read on arrival, not here, so a change of `onComplete` during the flight still
    // takes effect.
    m_onArrival = flight.onFinished.Add([this] { object().CallAll(onComplete); });
    TweenPath::Begin(object(), time, nodes);
}

void UCamCtrl_FollowPath::Stop() {
    if (auto* const flight = object().GetComponent<TweenPath>()) flight->set_enabled(false);
}

void UCamCtrl_FollowPath::OnDisabled() {
    Stop();
}

void UCamCtrl_FollowPath::OnComplete() {
    Stop();
}

void UCamCtrl_FollowPath::OnWinCamMoveComplete() {
    Stop();
    NotifyAllListeners(PathType::eWinPath);
}

void UCamCtrl_FollowPath::OnLoseCamMoveComplete() {
    Stop();
    NotifyAllListeners(PathType::eLosePath);
}

void UCamCtrl_FollowPath::AddListeners(Listener* listener) {
    // Dead listeners go first. A new listener may have the address of a destroyed one, and the
    // search below would take it for already known.
    std::erase_if(listeners, [](const Known& known) { return known.life.expired(); });
    if (std::ranges::count(listeners, listener, &Known::listener) == 0)
        listeners.push_back({listener, listener->life()});
}

void UCamCtrl_FollowPath::RemoveAllListeners() {
    listeners.clear();
}

void UCamCtrl_FollowPath::NotifyAllListeners(PathType type) {
    // Loops over a copy because a listener may add or remove listeners while it is called. `life`
    // is checked just before each call, since an earlier listener may have destroyed a later one.
    for (const Known& known : std::vector(listeners)) {
        if (!known.life.expired()) known.listener->OnComplete(type);
    }
}

}  // namespace hc
