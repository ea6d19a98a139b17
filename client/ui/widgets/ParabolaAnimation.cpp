/*
 * Throws a drink can along a curve to the child "Cola", then makes this object wobble. Excecute()
 * creates the can and works out its start speed and gravity, OnUpdate() moves it by the time
 * flown, and on landing ExcecuteScale() starts the chain of Wobble() stages. `m_flight` is set
 * just while a can is on its way, and the last stage reads it to decide whether updates must go
 * on.
 */
#include "client/ui/widgets/ParabolaAnimation.h"

#include <array>

#include "client/common/ClientStatus.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/play/Tweens.h"

namespace hc {

namespace {

constexpr std::string_view UIResPath = "Prefab/GUI/Cola";
// A drink can that starts exactly this many units above its target flies in a straight line. The lower it starts, the
// more its path curves.
constexpr float kHighestThrow = 720;

// Zero means "not given": a delay, duration or vector of zero keeps the value from the can's
// prefab. A turn back to zero therefore has to be set in the prefab itself.
template <class T>
void SetUp(const SceneObject& can, bool isWanted, float delay, float duration, const Vector3& from, const Vector3& to) {
    T* const tween = can.GetComponent<T>();
    if (!tween) return;
    tween->set_enabled(isWanted);
    if (!isWanted) return;
    if (delay > 0) tween->delay = delay;
    if (duration > 0) tween->duration = duration;
    if (from != Vector3::zero) tween->from = from;
    if (to != Vector3::zero) tween->to = to;
    tween->ResetToBeginning();
}

}  // namespace

void ParabolaAnimation::StartAtPosition(const Vector3& position) {
    // The end of a wobble may have disabled this component, and Excecute() doesn't enable it.
    set_enabled(true);
    startPosition = position;
    Excecute();
}

void ParabolaAnimation::Excecute() {
    const SceneObject* const can =
        ResourceLoadManager::Instance().LoadPrefab(UIResPath, true, ResourceTag::etUIShortSave);
    // Leaves an earlier can alone if no new one can be thrown, and keeps the divisions by
    // `translateDuration` below valid.
    if (!can || translateDuration <= 0) return;
    if (target) target->Destroy();
    target = Instantiate(*can, &object());
    SetUp<TweenRotation>(*target, doRotation, rotateStart, rotateDuration, startRotation, endRotation);
    SetUp<TweenScale>(*target, doScale, scaleStart, scaleDuration, startScale, endScale);
    startPosition.z = transform().position().z;
    target->transform.set_position(startPosition);

    const Vector3 way = PartOf(object(), "Cola").transform.position() - startPosition;
    // For a factor of 800, a scale of 1, a duration of 1 and a way of (300, -360), gravity is -800
    // * 360 / 720 = -400 and the velocity is (300, -160). After 1 s the can has moved -160 - 200 =
    // -360 vertically, just as far as the target.
    const float gravity = -factor * (kHighestThrow + way.y / transform().scale().y) / kHighestThrow;
    const Vector3 velocity = {way.x / translateDuration, way.y / translateDuration - gravity * translateDuration / 2,
                              0};
    m_flight = {World::Instance().time().now + translateStart, velocity, gravity};
}

void ParabolaAnimation::OnUpdate(const StageTime& time) {
    if (!m_flight || !target || time.now <= m_flight->begin) return;
    // Capped so that a late frame puts the can on the target and not beyond it.
    const float flown = std::min(static_cast<float>(time.now - m_flight->begin), translateDuration);
    target->transform.set_position(startPosition + m_flight->velocity * flown +
                                   Vector3::up * (m_flight->gravity * flown * flown / 2));
    if (flown < translateDuration) return;
    // Must come before ExcecuteScale(), or the end of the wobble would take this flight for one
    // still in the air.
    m_flight.reset();
    if (!AutoReleaseOnEnd) return;
    target->Destroy();
    ExcecuteScale();
}

void ParabolaAnimation::ExcecuteScale() {
    // An interrupted wobble may have left another scale behind.
    transform().set_localScale(Vector3::one);
    Wobble(0);
}

void ParabolaAnimation::Wobble(int stage) {
    const std::array<std::pair<float, Vector3>, 3> stages = {{{NormalScaleToMaxDuration, TweenMax},
                                                              {MaxScaleToMinDuration, TweenMin},
                                                              {MinScaleToNormalDuration, Vector3::one}}};
    // The wobble has ended. This component stays enabled only if another drink can is already in the air.
    if (stage == std::ssize(stages)) return set_enabled(m_flight.has_value());
    const auto& [seconds, scale] = stages[static_cast<size_t>(stage)];
    // The end of each tween starts the next stage: 0 grows, 1 shrinks, 2 returns to normal, and 3
    // ends the chain.
    m_wobbled = TweenScale::Begin(object(), seconds, scale).onFinished.Add([this, stage] { Wobble(stage + 1); });
}

void ParabolaAnimation::OnDestroyed() {
    if (ClientStatus::Instance().IsApplicationExit) return;
    // This is the tag under which Excecute() loads the prefab, so the two must stay the same.
    ResourceLoadManager::Instance().UnLoadResource(ResourceTag::etUIShortSave, false, false);
    ResourceLoadManager::Instance().UnLoadResource(UIResPath);
}

}  // namespace hc
