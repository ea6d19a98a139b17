// Removes an effect when its last particle has died: returns the effect's object to its pool, and destroys this
// component. The object's name must be the path of the pool. Looping particles are stopped after two seconds, unless
// they belong to a buff.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class BallView;
class ParticleSystem;
class SkillEffect;

class UEffectSelfDestroy : public Component {
public:
    // Takes an effect from its pool, and shows it at a position. Returns `nullptr` if the XML template is missing.
    static UEffectSelfDestroy* Show(const std::string& path, const Vector3& position, bool isOfBuff = false);
    // Adds this component to an effect that was already taken from the pool of `path`.
    static UEffectSelfDestroy& AddTo(SceneObject& effect, const std::string& path);

    std::function<void(SceneObject&)> onFinish;  // called when the effect has ended
    bool ReleaseToPool = true;                   // false: the object is disabled instead
    bool isApplyToBuff = false;
    // Moves this effect with the ball, even after the skill's action has ended. `nullptr` for an effect without a ball.
    std::shared_ptr<SkillEffect> skillEffect;

    // Stops the effect when a player holds the ball again, when the ball is hidden, or two seconds after the ball has
    // become free.
    void WatchBall(const BallView& ball);
    // Stops emitting new particles after this time.
    void SetDuration(float seconds) { m_lifeTime = seconds; }

    void OnTimer();
    void DoDestory();

protected:
    void OnCreated() override;
    void OnFixedStep(const StageTime& time) override;
    void OnUpdate(const StageTime& time) override;
    void OnLateUpdate(const StageTime& time) override;

private:
    void FollowBallState();

    std::vector<Ref<ParticleSystem>> m_ps;
    std::optional<float> m_lifeTime;  // seconds left
    Ref<const BallView> m_ballDetecting;
    bool m_wasBallHeld = false;
    bool m_targetDetecting = true;  // true until the watched ball becomes free
};

}  // namespace hc
