/*
 * Ends an effect in two steps, so that its live particles can fade out. First OnTimer() stops the
 * particle systems, when the countdown in OnFixedStep() runs out or FollowBallState() demands it.
 * Then OnUpdate() notices that none of them is playing any more, and DoDestory() gives the object
 * back. An effect whose particles end by themselves skips the first step.
 */
#include "client/views/effects/UEffectSelfDestroy.h"

#include <algorithm>

#include "client/views/court/BallView.h"
#include "client/views/players/SkillEffectSystem.h"
#include "matchcore/engine/UBasketball.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {
constexpr float kLongest = 2;
}

UEffectSelfDestroy* UEffectSelfDestroy::Show(const std::string& path, const Vector3& position, bool isOfBuff) {
    SceneObject* const effect = ViewBase::TakeFromPool(path, nullptr, position);
    if (!effect) return nullptr;
    effect->transform.set_localRotation(Quaternion::identity);
    UEffectSelfDestroy& life = AddTo(*effect, path);
    // OnCreated() reads this flag to decide on the time limit, so it has to be set before that
    // function runs.
    life.isApplyToBuff = isOfBuff;
    effect->SetActive(true);
    return &life;
}

// If a pool has no free effect, it copies an effect that is in use, including that effect's UEffectSelfDestroy. So this
// function destroys such a copied component before it adds a new one.
UEffectSelfDestroy& UEffectSelfDestroy::AddTo(SceneObject& effect, const std::string& path) {
    if (auto* const old = effect.GetComponent<UEffectSelfDestroy>()) old->DestroyNow();
    // DoDestory() passes this name to ReleaseObject() as the path of the pool.
    effect.name = path;
    return effect.AddComponent<UEffectSelfDestroy>();
}

void UEffectSelfDestroy::OnCreated() {
    for (ParticleSystem* particles : object().GetComponentsBelow<ParticleSystem>(Inactive::Include)) {
        m_ps.emplace_back(particles);
        // One looping system is enough to limit the whole effect. A duration that is already set
        // takes precedence.
        if (particles->loops && !isApplyToBuff && !m_lifeTime) SetDuration(kLongest);
    }
}

void UEffectSelfDestroy::WatchBall(const BallView& ball) {
    m_ballDetecting = &ball;
    // If the ball is already in a player's hands now, FollowBallState() mustn't take this for a
    // new catch and stop the effect at once.
    m_wasBallHeld = ball.ball()->m_ballState() == BallState::eUseBall;
}

void UEffectSelfDestroy::OnFixedStep(const StageTime& time) {
    // Without a time limit nothing is counted. OnTimer() clears the limit, so the countdown fires
    // once.
    if (m_lifeTime && (*m_lifeTime -= time.seconds()) < 0) OnTimer();
}

void UEffectSelfDestroy::OnTimer() {
    m_lifeTime.reset();
    for (const auto& particles : m_ps) {
        if (particles) particles->Stop();
    }
}

void UEffectSelfDestroy::OnUpdate(const StageTime& time) {
    FollowBallState();
    // This also holds for an empty list: an effect without particle systems ends in its first
    // update. Destroyed systems count as finished.
    if (std::ranges::none_of(m_ps, [](const auto& particles) { return particles && particles->isPlaying(); }))
        DoDestory();
}

void UEffectSelfDestroy::OnLateUpdate(const StageTime& time) {
    if (skillEffect) skillEffect->ViewUpdate();
}

// Ignores a disabled ball view, because its ball may no longer exist.
void UEffectSelfDestroy::FollowBallState() {
    if (!m_ballDetecting || !m_ballDetecting->enabled()) return;
    const BallState state = m_ballDetecting->ball()->m_ballState();
    const bool isLoose = state == BallState::eLoseBall || state == BallState::eRebound;
    // The exchange lets the countdown start only once. Otherwise each frame with a loose ball
    // would set it back to the full two seconds.
    if (isLoose && std::exchange(m_targetDetecting, false)) SetDuration(kLongest);
    const SceneObject* const seen = m_ballDetecting->sceneObject();
    if ((state == BallState::eUseBall && !m_wasBallHeld) || !seen || !seen->activeInHierarchy()) OnTimer();
}

void UEffectSelfDestroy::DoDestory() {
    SceneObject& effect = object();
    // Takes the callback out of the component before DestroyNow(), because it is called last, when
    // the object has been released or disabled.
    const auto finish = std::exchange(onFinish, {});
    DestroyNow();
    if (ReleaseToPool) {
        ViewBase::ReleaseObject(&effect, effect.name);
    } else {
        effect.SetActive(false);
    }
    if (finish) finish(effect);
}

}  // namespace hc
